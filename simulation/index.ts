/** Runs lives side by side, each in a process that lives many. */
import { fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';

const worker = fileURLToPath(new URL('worker.ts', import.meta.url));

/** Others want to work on this machine, too. */
const WORKERS = Math.ceil(availableParallelism() / 2);

/** Ends when there are no more seeds. `tell` hears what each life brought to light, which mostly is nothing. */
export async function simulate(seeds: Iterator<string, undefined>, tell: (seed: string, findings: string[]) => void) {
  async function work() {
    let seed = seeds.next().value;
    if (seed === undefined) return;
    const child = fork(worker, { execArgv: ['--import', 'tsx'] });
    child.send(seed);
    child.on('message', (findings: string[]) => {
      tell(seed as string, findings);
      seed = seeds.next().value;
      if (seed === undefined) child.disconnect();
      else child.send(seed);
    });
    const code = await new Promise((resolve) => child.once('exit', resolve));
    if (code !== 0) throw new Error('A simulation process crashed');
  }
  await Promise.all(Array.from({ length: WORKERS }, work));
}
