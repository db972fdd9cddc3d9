/** A process that runs simulations, one after another: each seed that it receives starts the next. */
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
