/**
 * Draws pictures for banners, articles, sites and authors: plain shapes whose colours and positions depend on the
 * picture's name.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';

/**
 * Hashes the picture's name and uses the bytes as repeatable random numbers, so a name gives the
 * same picture every time and nothing has to be stored. The language after the dot isn't hashed,
 * so a banner keeps its colours and circles in all languages. The SVG is joined from strings: a
 * gradient, four circles, then a caption or an initial.
 */
const PALETTES = [
  ['#2B2F77', '#7D3FF1', '#EE3F71'],
  ['#123A5A', '#25B9E3', '#8BE8CB'],
  ['#3B1F5B', '#CB3485', '#FFB36B'],
  ['#14323B', '#1F9E8F', '#D8F36A'],
  ['#2A2145', '#4C6CDF', '#A6C8FF'],
] as const;

/**
 * These texts go into the SVG as they are, so they mustn't contain characters such as `<` or `&`.
 */
const CAPTIONS: Record<string, Record<string, [string, string]>> = {
  'banner-staking': {
    'en-us': ['Earn while you sleep', 'Stake TRX and ZEL'],
    'pt-br': ['Ganhe enquanto dorme', 'Faça staking de TRX e ZEL'],
    'es-es': ['Gana mientras duermes', 'Haz staking de TRX y ZEL'],
  },
  'banner-buy': {
    'en-us': ['Buy crypto by card', 'From 50 dollars, in minutes'],
    'pt-br': ['Cripto com seu cartão', 'A partir de 50 dólares, em minutos'],
    'es-es': ['Cripto con tu tarjeta', 'Desde 50 dólares, en minutos'],
  },
};

/** The font is embedded, because an SVG picture can't load other files when a page shows it. */
const FONT = new URL('../../node_modules/@expo-google-fonts/rubik/600SemiBold/Rubik_600SemiBold.ttf', import.meta.url);
const letters = () =>
  `<style>@font-face{font-family:Rubik;src:url(data:font/ttf;base64,${readFileSync(FONT, 'base64')})}</style>`;

/** The name of a picture with a caption ends with the caption's language, such as "banner-buy.pt-br". */
export function drawPicture(file: string): string {
  const [name = '', language = ''] = file.split('.');
  const bytes = createHash('sha256').update(name).digest();
  // Scales one byte of the hash to 0 up to `range`: byte 51 with a range of 720 gives 144.
  const at = (index: number, range: number) => (bytes.readUInt8(index) / 255) * range;
  // Byte 0 chooses the palette, and the circles use bytes 1 to 12, three for each.
  const [back, middle, front] = PALETTES[bytes.readUInt8() % PALETTES.length] as (typeof PALETTES)[number];
  const square = /^(author|site|category)/.test(name);
  const [width, height] = square ? [240, 240] : [720, 360];
  const circles = [0, 1, 2, 3].map((index) => {
    const x = at(index * 3 + 1, width);
    const y = at(index * 3 + 2, height);
    // Ranges from 60 to 210 in a wide picture and from 40 to 140 in a square one.
    const radius = height / 6 + at(index * 3 + 3, height / 2.4);
    return `<circle cx="${x.toFixed()}" cy="${y.toFixed()}" r="${radius.toFixed()}" fill="${index % 2 ? middle : front}" opacity="${0.28 + index * 0.12}"/>`;
  });
  // "author-Ann" gives "A". Wide pictures without a caption, such as those of news, get an empty
  // text.
  const initial = square ? name.slice(name.indexOf('-') + 1, name.indexOf('-') + 2).toUpperCase() : '';
  const caption = CAPTIONS[name]?.[language];
  const words = caption
    ? `${letters()}<text x="108" y="172" font-size="46">${caption[0]}</text><text x="108" y="226" font-size="28" opacity=".85">${caption[1]}</text>`
    : `<text x="50%" y="54%" font-size="110" font-weight="600" text-anchor="middle" dominant-baseline="middle">${initial.replace(/\W/g, '')}</text>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}"><defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${back}"/><stop offset="1" stop-color="${middle}"/></linearGradient></defs><rect width="100%" height="100%" fill="url(#g)"/>${circles.join('')}<g fill="#fff" font-family="Rubik, Helvetica, Arial, sans-serif">${words}</g></svg>`;
}
