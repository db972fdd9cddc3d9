/**
 * Generates the icon font from Phosphor icons: `node scripts/icons.mjs`.
 *
 * To add an icon, add a line at the end of GLYPHS. The key is the name that the code uses. The value is the name of a
 * Phosphor icon (regular weight; "-bold", "-fill" and so on select another) or a drawing in ui/icons/own/.
 */
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { copyFileSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import subsetFont from 'subset-font';
import svg2ttf from 'svg2ttf';
import svgpath from 'svgpath';

/**
 * Runs from top to bottom as a script. Each entry here is resolved to an SVG file, scaled to a
 * common size and given a code point, which yields the list `glyphs`. From that list come an SVG
 * font, which is converted to TTF and then to WOFF2, and two TypeScript modules with the codes and
 * outlines. Fonts and modules must come from the same run, because the codes in the modules select
 * the characters in the fonts. A missing or unsuitable drawing stops the script before it writes
 * anything.
 */
const GLYPHS = {
  add: 'plus',
  check: 'check-bold',
  favorited: 'star-fill',
  'maximize-window': 'corners-out',
  pay: 'qr-code',
  'unfreeze-fill': 'fire-simple-fill',
  unfreeze: 'fire-simple',
  settings: 'gear-six',
  'market-up': 'trend-up',
  favorite: 'star',
  'close-small': 'x-bold',
  'arrow-left': 'arrow-left',
  'arrow-down': 'arrow-down',
  'close-window': 'x-square',
  filter: 'funnel-simple',
  menu: 'list',
  send: 'paper-plane-tilt',
  user: 'user',
  smartcontract: 'file-code',
  market: 'chart-bar',
  folder: 'folder-simple',
  copy: 'copy',
  'arrow-right': 'arrow-right',
  'arrow-line-down': 'caret-down',
  'arrow-line-left': 'caret-left',
  'arrow-line-right': 'caret-right',
  'gradient-arrow': 'caret-down-bold',
  'gradient-arrow-up': 'caret-up-bold',
  'triangle-up': 'caret-up-fill',
  'triangle-down': 'caret-down-fill',
  transfer: 'arrows-down-up',
  'transfer-angle-up': 'arrow-up-right',
  'transfer-angle-down': 'arrow-down-left',
  'transfer-up': 'arrow-circle-up',
  'transfer-down': 'arrow-circle-down',
  exchange: 'arrows-left-right',
  receive: 'tray-arrow-down',
  request: 'key',
  'request-2': 'invoice',
  buy: 'credit-card',
  staking: 'coins',
  participate: 'plus-circle',
  freeze: 'snowflake',
  vote: 'thumbs-up',
  votes: 'check-square-offset',
  bandwidth: 'cell-signal-full',
  energy: 'lightning',
  speed: 'gauge',
  wallet: 'wallet',
  dapps: 'compass',
  feed: 'newspaper',
  'zel-logo': './zel-logo.svg',
  close: 'x',
  search: 'magnifying-glass',
  more: 'dots-three-vertical',
  refresh: 'arrow-clockwise',
  history: 'clock-counter-clockwise',
  sorting: 'sort-ascending',
  'filter-range': 'sliders-horizontal',
  'grid-list': 'squares-four',
  pie: 'chart-pie-slice',
  'line-chart': 'chart-line-up',
  candle: './candle.svg',
  backspace: 'backspace',
  asterisk: 'asterisk-bold',
  visible: 'eye',
  invisible: 'eye-slash',
  lock: 'lock-simple',
  unlock: 'lock-simple-open',
  fingerprint: 'fingerprint',
  'face-id': 'scan-smiley',
  'info-ballon': 'info',
  error: 'warning-circle',
  sad: 'smiley-sad',
  chat: 'chat-circle-dots',
  share: 'share-network',
  edit: 'pencil-simple',
  delete: 'trash',
  notebook: 'address-book',
  enhancefont: 'magnifying-glass-plus',
  decreasesfont: 'magnifying-glass-minus',
  'checkbox-outline': 'check-square',
  'square-outline': 'square',
  bug: 'bug',
  'menu-notebook': 'address-book',
  'menu-referral': 'gift',
  'menu-currency': 'currency-circle-dollar',
  'menu-theme': 'sun-dim',
  'menu-language': 'translate',
  'menu-backup': 'shield-check',
  'menu-reset': 'arrow-counter-clockwise',
  'menu-pin': 'password',
  'menu-fingerprint': 'fingerprint',
  'menu-face-id': 'scan-smiley',
  'menu-lock': 'lock-simple',
  'menu-helpcenter': 'lifebuoy',
  'menu-about': 'info',
  telegram: 'telegram-logo',
  twitter: 'twitter-logo',
  facebook: 'facebook-logo',
  instagram: 'instagram-logo',
  substack: 'envelope-simple-open',
  youtube: 'youtube-logo',
};

/**
 * Code points of icons that were in earlier releases of the font. These must not change. All other icons are numbered
 * from FIRST_CODE on.
 */
const CODES = {
  add: 0xe816,
  check: 0xe817,
  'close-small': 0xe81a,
  'arrow-left': 0xe81c,
  'arrow-down': 0xe81d,
  'close-window': 0xe81e,
  copy: 0xe81f,
  favorited: 0xe828,
  favorite: 0xe829,
  filter: 0xe82a,
  folder: 0xe82b,
  'maximize-window': 0xe83c,
  'market-up': 0xe83d,
  menu: 0xe83e,
  market: 0xe83f,
  pay: 0xe850,
  settings: 0xe851,
  send: 0xe852,
  smartcontract: 0xe853,
  'unfreeze-fill': 0xe864,
  unfreeze: 0xe865,
  user: 0xe866,
};
/**
 * Lies above the highest code in CODES, 0xe866, so that the two ranges can't collide. Both are in
 * Unicode's private use area, where no ordinary characters are.
 */
const FIRST_CODE = 0xe900;

/**
 * Side of the square that every icon fills, in font units. It is also the width of each glyph.
 */
const EM = 1000;
/**
 * Height of the square's top edge above the baseline. The remaining 150 units lie below it, so a
 * drawing's y of 0 becomes 850 in the font, and 1000 becomes -150.
 */
const ASCENT = 850;

/**
 * Ends with a slash, because the URL ".." names a folder. The paths below are therefore appended
 * without a separator.
 */
const root = fileURLToPath(new URL('..', import.meta.url));
const phosphor = `${root}node_modules/@phosphor-icons/core/`;

/**
 * The suffix selects the folder but stays in the file name: "star-fill" is
 * assets/fill/star-fill.svg, and "plus" is assets/regular/plus.svg. A name that starts with "./"
 * is a drawing of the wallet's own, so "./candle.svg" is ui/icons/own/candle.svg.
 */
function drawingOf(icon) {
  if (icon.startsWith('./')) return `${root}ui/icons/own/${icon.slice(2)}`;
  const weight = /-(thin|light|bold|fill|duotone)$/.exec(icon)?.[1] ?? 'regular';
  return `${phosphor}assets/${weight}/${icon}.svg`;
}

/** Returns the path of an SVG file, scaled to the font's em square. */
function outline(file) {
  const svg = readFileSync(file, 'utf8');
  // The backreference accepts only a square view box that starts at 0 0. "0 0 256 256" gives 256,
  // while "0 0 256 200" gives NaN and leads to the error below.
  const side = Number(/viewBox="0 0 (\d+) \1"/.exec(svg)?.[1]);
  // Only path elements are read. Circles, rectangles, strokes and transforms in a drawing would be
  // lost without an error, so a new drawing has to consist of plain filled paths.
  const paths = [...svg.matchAll(/<path[^>]* d="([^"]+)"/g)].map(([, path]) => path);
  if (!side || !paths.length) throw new Error(`${file} is not a square drawing made of paths`);
  // Joins all paths into one, so every path after the first has to start with an absolute "M". The
  // scale maps the drawing to the em square: in a 256 drawing, 128 becomes 500. Arcs become
  // curves, and coordinates are rounded to one decimal.
  return svgpath(paths.join(''))
    .scale(EM / side)
    .unarc()
    .rel()
    .round(1)
    .toString();
}

/**
 * Counts up only for icons that CODES lacks, in the order of GLYPHS: "arrow-right" gets 0xe900,
 * "arrow-line-down" 0xe901. An entry inserted further up would shift the codes of all unlisted
 * icons after it.
 */
let nextCode = FIRST_CODE;
const glyphs = Object.entries(GLYPHS).map(([name, icon]) => {
  const file = drawingOf(icon);
  if (!existsSync(file)) throw new Error(`${name}: there is no icon "${icon}"`);
  // The uid is derived from the name alone, so it stays the same from run to run, even if the
  // drawing changes.
  return {
    uid: createHash('md5').update(name).digest('hex'),
    css: name,
    code: CODES[name] ?? nextCode++,
    src: 'custom_icons',
    selected: true,
    svg: { path: outline(file), width: EM },
    search: [name],
  };
});

/**
 * Describes the font for the written module. Its outlines keep the y axis of drawings, pointing
 * down; only the SVG font below gets mirrored ones.
 */
const map = {
  name: 'corvane',
  css_prefix_text: 'icon-',
  css_use_suffix: false,
  hinting: true,
  units_per_em: EM,
  ascent: ASCENT,
  glyphs,
};

/**
 * Converts an icon to a glyph of an SVG font. The icon is mirrored vertically, because the y axis points up in a font
 * and down in a drawing.
 */
const fontGlyph = ({ css, code, svg }) =>
  `<glyph glyph-name="${css}" unicode="&#${code};" horiz-adv-x="${EM}" d="${svgpath(svg.path).scale(1, -1).translate(0, ASCENT)}"/>`;

const font = `<svg xmlns="http://www.w3.org/2000/svg"><defs><font id="${map.name}" horiz-adv-x="${EM}">
<font-face font-family="${map.name}" units-per-em="${EM}" ascent="${ASCENT}" descent="${ASCENT - EM}"/>
<missing-glyph horiz-adv-x="${EM}"/>
${glyphs.map(fontGlyph).join('\n')}
</font></defs></svg>`;

/**
 * The fixed timestamp keeps the time of the run out of the file, so unchanged icons don't produce
 * a different font.
 */
const ttf = svg2ttf(font, { ts: 0, copyright: 'Icons by Phosphor Icons, MIT License' });
writeFileSync(`${root}src/assets/fonts/corvane.ttf`, ttf.buffer);

/** Web fonts: the icons, and Rubik's mathematical signs, which are missing from the Rubik files that browsers load. */
const forBrowsers = { targetFormat: 'woff2' };
/**
 * Subsetting keeps only the characters in this string. It lists every icon, so this step serves to
 * convert the font to WOFF2.
 */
const characters = String.fromCharCode(...glyphs.map(({ code }) => code));
const rubik = readFileSync(`${root}node_modules/@expo-google-fonts/rubik/400Regular/Rubik_400Regular.ttf`);
writeFileSync(
  `${root}src/assets/fonts/corvane.woff2`,
  await subsetFont(Buffer.from(ttf.buffer), characters, forBrowsers),
);
// Keeps just these five signs of the whole Rubik font, which makes the file small.
writeFileSync(`${root}src/assets/fonts/rubik-signs.woff2`, await subsetFont(rubik, '≈≃≠≤≥', forBrowsers));

copyFileSync(`${phosphor}LICENSE`, `${root}src/assets/fonts/corvane-LICENSE.txt`);

/**
 * Codes are written as decimal numbers, so "add" is 59414, which is 0xe816.
 */
const codes = Object.fromEntries(glyphs.map(({ css, code }) => [css, code]));
/**
 * The keys are also the names of the files in ui/icons.
 */
const files = {
  glyphCodes: `/** The character of each icon. Written by scripts/icons.mjs. */\nexport const glyphCodes = ${JSON.stringify(codes)} as const;\n`,
  glyphMap: `/** The icon font with the outline of each icon. Written by scripts/icons.mjs. */\nexport const iconGlyphMap = ${JSON.stringify(map)} as const;\n`,
};
for (const [name, text] of Object.entries(files)) {
  const file = `${root}ui/icons/${name}.ts`;
  writeFileSync(file, text);
  // Formats the file in place, so it has to be written first. If Biome reports a failure, this
  // throws and the script stops, with the fonts already replaced.
  execFileSync('npx', ['biome', 'check', '--write', file], { cwd: root, stdio: 'inherit' });
}
console.log(`${glyphs.length} glyphs`);
