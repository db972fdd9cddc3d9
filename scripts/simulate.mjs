/**
 * `npm run simulate`: simulates wallets and their users, with a new random seed for each run, until it is stopped. `npm
 * run simulate -- SEED` repeats the run with that seed.
 */
import { tsImport } from 'tsx/esm/api';
import { writeSettings } from './settings.mjs';

const MINUTE = 60_000;

function* newSeeds() {
  const start = Date.now().toString(36);
  for (let number = 1; ; number++) yield `${start}-${number}`;
}

export async function run(seed) {
  writeSettings();
  const { simulate } = await tsImport('../simulation/index.ts', import.meta.url);
  const found = { runs: 0, bad: 0 };
  const started = Date.now();
  let printedAt = started;
  console.log(seed ? `Simulating seed ${seed}` : 'Simulating wallets with new seeds, until you press Ctrl+C');
  await simulate(seed ? [seed].values() : newSeeds(), (name, findings) => {
    found.runs++;
    if (findings.length) found.bad++;
    for (const finding of findings) console.log(`\n${finding}\n`);
    if (!seed && findings.length === 0 && Date.now() < printedAt + MINUTE) return;
    printedAt = Date.now();
    const minutes = ((printedAt - started) / MINUTE).toFixed(1);
    console.log(`After ${minutes} minutes: runs ${found.runs}, with findings ${found.bad}, latest seed ${name}`);
  });
  process.exitCode = found.bad ? 1 : 0;
}
