import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import units from '../vitest.config.ts';

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: units.resolve,
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: ['e2e/prepare.ts'],
    // Each file has a browser of its own, which keeps two cores busy.
    maxWorkers: Math.max(1, Math.floor(availableParallelism() / 2)),
    testTimeout: 60_000,
    // A page has a moment to follow, on a busy machine too.
    expect: { poll: { timeout: 10_000 } },
    hookTimeout: 60_000,
  },
});
