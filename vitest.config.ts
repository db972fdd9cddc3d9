import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';
import { defineConfig, type Plugin } from 'vitest/config';
import { writeSettings } from './scripts/settings.mjs';

const at = (path: string) => fileURLToPath(new URL(path, import.meta.url));

// Updates the settings file, because .env.example may have new settings.
writeSettings();

/** Babel comes with Expo, which brings no types for it. */
const babel: { transformAsync(code: string, options: object): Promise<{ code: string }> } = createRequire(
  import.meta.url,
)('@babel/core');

/**
 * Compiles components and hooks with React Compiler, as the app's builds do. Otherwise the tests couldn't find a value
 * that a compiled component keeps although it has changed.
 */
const reactCompiler: Plugin = {
  name: 'react-compiler',
  enforce: 'pre',
  transform: {
    filter: { id: { include: /\.tsx?$/, exclude: /node_modules/ }, code: /\buse[A-Z]\w*\(|<\/|\/>/ },
    handler: (code, filename) =>
      babel.transformAsync(code, {
        filename,
        configFile: false,
        sourceMaps: true,
        parserOpts: { plugins: filename.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'] },
        plugins: [['babel-plugin-react-compiler', { target: '19' }]],
      }),
  },
};

export default defineConfig({
  plugins: [reactCompiler],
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
