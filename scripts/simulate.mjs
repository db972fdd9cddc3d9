/**
 * `npm run simulate`: simulates wallets and their users, with a new random seed for each run, until it is stopped. `npm
 * run simulate -- SEED` repeats the run with that seed.
 */
import { tsImport } from 'tsx/esm/api';
import { writeSettings } from './settings.mjs';

function* newSeeds() {
  const start = Date.now().toString(36);
  for (let number = 1; ; number++) yield `${start}-${number}`;
}

export async function run(seed) {
  writeSettings();
  const { simulate } = await tsImport('../simulation/index.ts', import.meta.url);
  const found = { runs: 0, bad: 0 };
  const started = Date.now();
  if (!seed) console.log('Simulating wallets. Findings are printed at once, the number of runs after every hundred.\n');
  await simulate(seed ? [seed].values() : newSeeds(), (name, findings) => {
    found.runs++;
    if (findings.length) found.bad++;
    for (const finding of findings) console.log(`${finding}\n`);
    const minutes = ((Date.now() - started) / 60_000).toFixed(1);
    if (findings.length || found.runs % 100 === 0) {
      console.log(
        `${found.runs} runs in ${minutes} minutes, ${found.bad} of them with findings (latest seed: ${name})\n`,
      );
    }
  });
  process.exitCode = found.bad ? 1 : 0;
}
