/** Runs once before all test files: provides Chromium, and builds the wallet with the settings of a fresh clone. */
import type { TestProject } from 'vitest/node';
import { buildWallet } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { writeSettings } from '../scripts/settings.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    /** Path of Chromium's executable. */
    chromium: string;
  }
}

export default async function prepare({ provide }: TestProject) {
  provide('chromium', provideChromium());
  writeSettings();
  await buildWallet();
}
