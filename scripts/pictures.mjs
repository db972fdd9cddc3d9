/**
 * Generates pictures from the drawings in src/assets/pictures/: the light theme's variants of drawings for the dark
 * theme, and the icons of the app. Run it with `node scripts/pictures.mjs`.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { provideChromium } from './chromium.mjs';

const assets = fileURLToPath(new URL('../src/assets/', import.meta.url));
const drawing = (name) => readFileSync(`${assets}pictures/${name}.svg`, 'utf8');

/**
 * Colours of the dark drawings, each with the colour that replaces it in the light drawings. Colours that aren't listed
 * stay. Write "white" instead of "#FFFFFF" in a drawing for parts that are white in both themes.
 */
const LIGHT = {
  '#17173A': '#F0F0FA',
  '#27274E': '#FFFFFF',
  '#343560': '#DCDDF2',
  '#484A80': '#C6C7EB',
  '#585A92': '#A1A3D2',
  '#C6C7EB': '#585A92',
  '#0B0B1E': '#7B7DB3',
  '#FFFFFF': '#27284E',
};

const VARIANTS = {
  'no-transactions-dark': 'no-transactions-light',
  'address-book-dark': 'address-book-light',
  'empty-address-book-dark': 'empty-address-book-light',
  'security-dark': 'security-light',
  'multiple-accounts-dark': 'multiple-accounts-light',
  votes: 'votes-light',
  'sirene-security': 'sirene-security-light',
  tavrinsponsor: 'tavrinsponsor-light',
  simplex: 'simplex-light',
  refresh: 'refresh-dark',
  'logo-pelora': 'logo-pelora-black',
};

for (const [dark, light] of Object.entries(VARIANTS)) {
  const svg = drawing(dark).replace(/#[0-9A-F]{6}/g, (colour) => LIGHT[colour] ?? colour);
  writeFileSync(`${assets}pictures/${light}.svg`, svg);
}

/**
 * The app's icon without rounded corners, because the app stores and the phones round them themselves. Android may also
 * crop everything outside the middle 66 %, so its icon is scaled down below.
 */
const square = drawing('pelora-icon').replace(/ rx="\d+"/, '');
const markOnly = drawing('pelora-icon').replace(/<rect[^>]*>/, '');
const faceOnly = square.replace(/<path[^>]*>/, '');
const ICONS = [
  { file: 'icon', svg: square, side: 1024 },
  { file: 'icon-android', svg: markOnly, side: 1024, scale: 0.66 },
  { file: 'icon-android-background', svg: faceOnly, side: 1024 },
  { file: 'splash', svg: drawing('pelora-icon'), side: 1024 },
  { file: 'favicon', svg: drawing('pelora-icon'), side: 64 },
];

const browser = await chromium.launch({
  executablePath: provideChromium(),
  args: ['--no-sandbox'],
});
const page = await browser.newPage();
for (const { file, svg, side, scale = 1 } of ICONS) {
  await page.setViewportSize({ width: side, height: side });
  const data = Buffer.from(svg).toString('base64');
  await page.setContent(
    `<body style="margin:0;height:100vh;display:grid;place-items:center"><img width="${side * scale}" src="data:image/svg+xml;base64,${data}">`,
  );
  await page.screenshot({ path: `${assets}app/${file}.png`, omitBackground: true });
}
await browser.close();
