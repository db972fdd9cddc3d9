/** Once for all files: the browser is there, and the wallet is built with the settings of a fresh clone. */
import type { TestProject } from 'vitest/node';
import { buildWallet } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { writeSettings } from '../scripts/settings.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the browser is. */
    chromium: string;
  }
}

export default async function prepare({ provide }: TestProject) {
  provide('chromium', provideChromium());
  writeSettings();
  await buildWallet();
}
