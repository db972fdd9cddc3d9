/** A process that runs simulations one after another. Each seed that the process receives starts a simulation. */
import { simulateLife } from './life.ts';
import { buildWallet } from './phone.ts';
import { inTime } from './time.ts';

const code = buildWallet();

process.on('message', async (seed: string) => {
  const wallet = await code;
  const findings = await inTime((time) => simulateLife(seed, wallet, time)).catch((error: Error) => [
    `seed ${seed} crashed: ${error.stack}`,
  ]);
  process.send?.(findings);
});
