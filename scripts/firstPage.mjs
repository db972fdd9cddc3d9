/**
 * Adds the wallet's first screens to the built index.html, as static HTML that is visible before the wallet's script
 * has loaded. Also preloads the fonts that these screens need.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';

const root = fileURLToPath(new URL('..', import.meta.url));
const FILE = 'file:';

/**
 * Bundles the wallet's first screens and loads them in Node. Supplies the only two things that the screens need from a
 * browser: the page's URL, and the size of the page's body, which is the phone-shaped frame around the wallet.
 */
async function loadScreens() {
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

/** Renders the first screens to HTML. `addresses` are the paths of the built files, among them the fonts. */
async function drawSplashes(addresses) {
  const { drawFirstPage } = await loadScreens();
  const addressOf = (file) => {
    const name = basename(file.slice(FILE.length), '.woff2');
    return addresses.find((address) => basename(address).startsWith(`${name}.`));
  };
  const { styles, splashes } = await drawFirstPage(addressOf);
  const templates = Object.entries(splashes).map(
    ([name, markup]) => `<template data-splash="${name}">${markup}</template>`,
  );
  return { styles, body: `<div id="splash" inert></div>${templates.join('')}<script src="/splash.js"></script>` };
}

export async function finishPage(folder) {
  const page = join(folder, 'index.html');
  const addresses = readdirSync(join(folder, 'assets'), { recursive: true }).map(
    (path) => `/assets/${path.replaceAll('\\', '/')}`,
  );
  // Preloads the fonts of the first texts, so that they load in parallel with the wallet's script instead of after it.
  const links = addresses
    .filter((address) => /(corvane|-latin-wght-normal)\.\w+\.woff2$/.test(address))
    .map((address) => `<link rel="preload" as="font" crossorigin href="${address}"/>`);
  const { styles, body } = await drawSplashes(addresses);
  const finished = readFileSync(page, 'utf8')
    .replace('</title>', () => `</title>${styles}`)
    .replace('</head>', `${links.join('')}</head>`)
    // `splash.js` has to run before the wallet's script is loaded, because it reloads the page if that script fails to
    // load.
    .replace(/(?=<script )/, () => body);
  writeFileSync(page, finished);
}
