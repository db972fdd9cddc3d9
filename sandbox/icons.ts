/** Serves pictures of coins and tokens: the wallet's own icons, or the asset's letters if there is no icon. */
import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Ticker } from '../wallet-sdk/coins.ts';
import { type Asset, findAsset } from './market/assets.ts';
import { type BackEnd, Reply } from './types.ts';

/**
 * Icon paths resolve against this module's own location, so they don't depend on the directory the
 * process was started in.
 */
const PICTURES = new URL('../src/assets/', import.meta.url);

/**
 * Returns undefined for a missing file instead of throwing, which lets the callers choose between
 * drawn letters and a 404.
 */
function readPicture(name: string): string | undefined {
  const file = fileURLToPath(new URL(name, PICTURES));
  return existsSync(file) ? readFileSync(file, 'utf8') : undefined;
}

function drawLetters(symbol: string): string {
  // Scales the first byte of the hash from 0–255 to a hue of 0–360 degrees, so a symbol keeps its
  // colour across restarts.
  const hue = Math.round((createHash('sha256').update(symbol).digest().readUInt8() / 255) * 360);
  const letters = symbol.slice(0, 4);
  // The index is the number of letters, at most 4 after the cut: "TRX" gets 20 and "USDT" gets 13,
  // so longer text still fits the square.
  const size = [24, 24, 20, 16, 13][letters.length];
  return `<svg xmlns="http://www.w3.org/2000/svg" width="48" height="48" viewBox="0 0 48 48">
  <rect width="48" height="48" rx="8" fill="hsl(${hue} 42% 38%)"/>
  <text x="24" y="25" font-family="Rubik, Helvetica, Arial, sans-serif" font-size="${size}" font-weight="600" fill="#fff" text-anchor="middle" dominant-baseline="middle">${letters}</text>
</svg>`;
}

/** BNB exists on two chains, and each has its own icon. */
const markOf = ({ coin, symbol }: Asset) => (coin === 'BSC' && symbol === 'BNB' ? 'bsc' : symbol.toLowerCase());

const send = (picture: string | undefined) =>
  picture === undefined
    ? new Reply(404, 'No such picture')
    : new Reply(200, picture, { 'content-type': 'image/svg+xml', 'cache-control': 'public, max-age=604800' });

export const createIcons = (): BackEnd => ({
  prefix: '/icons',
  routes: {
    'GET /zel-no-image.png': () => send(readPicture('pictures/zel-no-image.svg')),
    'GET /:coin/:file': ({ params: { coin, file = '' } }) => {
      const asset = findAsset(file.replace(/\.png$/, ''), coin as Ticker);
      // An unknown asset stays undefined and becomes a 404; only a known asset without an icon
      // file gets letters.
      return send(asset && (readPicture(`coins/${markOf(asset)}.svg`) ?? drawLetters(asset.symbol)));
    },
  },
});
