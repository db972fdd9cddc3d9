import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import units from '../vitest.config.ts';

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: units.resolve,
  test: {
    // A busy machine is slow, not wrong.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 30_000 } },
    projects: [
      { extends: true, test: { name: 'browser', include: ['e2e/*.test.ts'], globalSetup: ['e2e/prepare.ts'] } },
      {
        extends: true,
        test: { name: 'phones', include: ['e2e/phone/*.test.ts'], globalSetup: ['e2e/phone/prepare.ts'] },
      },
    ],
  },
});
