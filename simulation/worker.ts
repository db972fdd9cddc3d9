/** Lives the lives that it is told the seeds of, one after another. */
import { live } from './life.ts';
import { buildWallet } from './phone.ts';
import { inTime } from './time.ts';

const code = buildWallet();

process.on('message', async (seed: string) => {
  const wallet = await code;
  const findings = await inTime((time) => live(seed, wallet, time)).catch((error: Error) => [
    `seed ${seed} crashed: ${error.stack}`,
  ]);
  process.send?.(findings);
});
