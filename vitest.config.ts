import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { writeSettings } from './scripts/settings.mjs';

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url));

// A setting that others have added since is there.
writeSettings();

export default defineConfig({
  resolve: {
    // The device layer runs as in a browser.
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
    // Keys are slow to derive by design, and a busy machine is slower still.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
  },
});
