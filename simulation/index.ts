/** Runs many simulations in parallel, in several processes. */
import { fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';

const worker = fileURLToPath(new URL('worker.ts', import.meta.url));

/** Uses only half of the processors, so that the machine stays usable for other work. */
const WORKERS = Math.ceil(availableParallelism() / 2);

/**
 * Runs one simulation for each seed, and resolves when all are done. Calls `report` after each simulation with
 * descriptions of the problems that it has found, or with an empty list.
 */
export async function simulate(seeds: Iterator<string, undefined>, report: (seed: string, findings: string[]) => void) {
  async function work() {
    const first = seeds.next().value;
    if (first === undefined) return;
    const child = fork(worker, { execArgv: ['--import', 'tsx'] });
    let seed = first;
    child.send(seed);
    child.on('message', (findings: string[]) => {
      report(seed, findings);
      const next = seeds.next().value;
      if (next === undefined) return child.disconnect();
      seed = next;
      child.send(seed);
    });
    const code = await new Promise((resolve) => child.once('exit', resolve));
    if (code !== 0) throw new Error('A simulation process crashed');
  }
  await Promise.all(Array.from({ length: WORKERS }, work));
}
