import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { writeSettings } from './scripts/settings.mjs';

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url));

// Updates the settings file, because .env.example may have new settings.
writeSettings();

export default defineConfig({
  resolve: {
    // Where a module has a variant for browsers, such as `clipboard.web.ts`, tests use that one.
    extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.js', '.json'],
    alias: [
      { find: /^react-native$/, replacement: 'react-native-web' },
      { find: /^@\/(.*)$/, replacement: at('./src/$1') },
      { find: /^@ui\/(.*)$/, replacement: at('./ui/$1') },
      { find: /^@browser\/(.*)$/, replacement: at('./corvane-browser/$1') },
      { find: /^@wallet-sdk$/, replacement: at('./wallet-sdk/index.ts') },
      { find: /^@wallet-sdk\/(.*)$/, replacement: at('./wallet-sdk/$1') },
      { find: /^@sandbox\/(.*)$/, replacement: at('./sandbox/$1') },
    ],
  },
  test: {
    pool: 'threads',
    setupFiles: [
      './vitest.setup.ts',
      'fake-indexeddb/auto',
      './src/platform/database/testing.ts',
      './src/navigation/testing.ts',
    ],
    include: ['**/*.test.ts', '**/*.test.tsx'],
    exclude: ['**/node_modules/**', '{dist,.expo,e2e}/**'],
    // Timeouts are long because deriving keys is slow by design, and even slower on a busy machine.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
  },
});
