/** Runs once before all test files: provides Chromium, and builds the wallet with the settings of a fresh clone. */
import type { TestProject } from 'vitest/node';
import { buildWallet } from '../scripts/build.mjs';
import { provideChromium } from '../scripts/chromium.mjs';
import { Problem } from '../scripts/problem.mjs';
import { writeSettings } from '../scripts/settings.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    /** Path of Chromium's executable. */
    chromium: string;
  }
}

export default async function prepare({ provide }: TestProject) {
  try {
    provide('chromium', provideChromium());
    writeSettings();
    await buildWallet();
  } catch (error) {
    if (!(error instanceof Problem)) throw error;
    // Vitest would hide the message between a list of its filters and a stack trace.
    console.error(error.message);
    process.exit(1);
  }
}
