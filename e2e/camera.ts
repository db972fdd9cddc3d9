/** A fake camera for the browser. Its picture is a file, which Chromium reads whenever a page opens the camera. */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { encodeQR } from 'qr';

// Test files run in parallel, each in a worker with its own browser. So each worker has its own picture.
const picture = resolve(`test-results/camera-${process.env.VITEST_POOL_ID}.y4m`);

export const CAMERA = ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${picture}`];

/** Puts a QR code with this text in front of the fake camera. Takes effect when a page next opens the camera. */
export function holdBeforeCamera(text: string) {
  // The browser crops the picture to the screen's shape. The wide border keeps the whole QR code in the picture.
  const modules = encodeQR(text, 'raw', { border: 20, scale: 6 });
  const side = modules.length;
  const brightness = modules.flat().map((isDark) => (isDark ? 16 : 235));
  const colour = Array(side ** 2 / 2).fill(128);
  const header = `YUV4MPEG2 W${side} H${side} F10:1 Ip A1:1 C420\nFRAME\n`;
  mkdirSync(dirname(picture), { recursive: true });
  writeFileSync(picture, Buffer.concat([Buffer.from(header), Buffer.from(brightness), Buffer.from(colour)]));
}
