import { statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';
import units from '../vitest.config.ts';

const sizeOf = ({ moduleId }: TestSpecification) => statSync(moduleId).size;

/** One project's files would follow the other's, and the longest of the phones' run alone at the end. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    return [...files].sort((one, other) => sizeOf(other) - sizeOf(one));
  }
}

export default defineConfig({
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: units.resolve,
  test: {
    // A busy machine is slow, not wrong.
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
