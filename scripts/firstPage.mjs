/** Draws into the built page what the wallet begins with. */
import { createRequire } from 'node:module';
import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';

const root = fileURLToPath(new URL('..', import.meta.url));
const FILE = 'file:';

/** The wallet's own screen for Node, where nothing but the phone's frame and the page's address is asked for. */
async function loadScreen() {
  const { outputFiles } = await build({
    absWorkingDir: root,
    entryPoints: ['src/app/firstPage.tsx'],
    outdir: 'unwritten',
    write: false,
    bundle: true,
    format: 'cjs',
    platform: 'node',
    jsx: 'automatic',
    mainFields: ['browser', 'module', 'main'],
    resolveExtensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.web.js', '.js', '.json'],
    alias: { 'react-native': 'react-native-web' },
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"', 'process.env.EXPO_OS': '"web"' },
    loader: { '.js': 'jsx', '.woff2': 'file', '.png': 'file', '.svg': 'file', '.webp': 'file', '.jpg': 'file' },
    assetNames: '[name]',
    publicPath: FILE,
    logLevel: 'error',
  });
  const { text } = outputFiles.find(({ path }) => path.endsWith('.js'));
  const module = { exports: {} };
  const body = { clientWidth: 390, clientHeight: 844 };
  const run = new Function('module', 'exports', 'require', 'document', 'location', text);
  run(module, module.exports, createRequire(import.meta.url), { body }, new URL('http://localhost'));
  return module.exports;
}

/** `addresses` are those of the built files. */
export async function drawFirstPage(page, addresses) {
  const { drawFirstPage: draw } = await loadScreen();
  const addressOf = (file) => {
    const name = basename(file.slice(FILE.length), '.woff2');
    return addresses.find((address) => basename(address).startsWith(`${name}.`));
  };
  const { styles, splashes } = await draw(addressOf);
  const templates = Object.entries(splashes).map(
    ([name, markup]) => `<template data-splash="${name}">${markup}</template>`,
  );
  // Before the wallet's own script: this one hears when that fails.
  const body = `<div id="splash" inert></div>${templates.join('')}<script src="/first.js"></script>`;
  return page.replace('</title>', () => `</title>${styles}`).replace(/(?=<script )/, () => body);
}
