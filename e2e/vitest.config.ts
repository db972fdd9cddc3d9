import { statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import units from '../vitest.config.ts';

const sizeOf = ({ moduleId }: TestSpecification) => statSync(moduleId).size;

/**
 * Starts the longest test files first, whichever project they belong to. By default, Vitest runs one project after the
 * other, so that the longest files of the phones' project would run alone at the end.
 */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    return [...files].sort((one, other) => sizeOf(other) - sizeOf(one));
  }
}

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: units.resolve,
  test: {
    // Long timeouts, so that tests don't fail only because the machine is busy.
    testTimeout: 180_000,
    hookTimeout: 180_000,
    expect: { poll: { timeout: 30_000 } },
    sequence: { sequencer: LongestFirst },
    projects: [
      { extends: true, test: { name: 'browser', include: ['e2e/*.test.ts'], globalSetup: ['e2e/prepare.ts'] } },
      {
        extends: true,
        test: { name: 'phones', include: ['e2e/phone/*.test.ts'], globalSetup: ['e2e/phone/prepare.ts'] },
      },
    ],
  },
});
