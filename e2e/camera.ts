/** A camera for the browser: its picture is a file, which Chromium reads whenever a page opens the camera. */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { encodeQR } from 'qr';

// Test files run side by side, each in a worker with a browser of its own.
const picture = resolve(`test-results/camera-${process.env.VITEST_POOL_ID}.y4m`);

export const CAMERA = ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${picture}`];

/** What the camera sees from when it is next opened. */
export function holdBeforeCamera(text: string) {
  // The browser cuts the picture to the screen's shape: the paper is wide enough for that.
  const modules = encodeQR(text, 'raw', { border: 20, scale: 6 });
  const side = modules.length;
  const brightness = modules.flat().map((isDark) => (isDark ? 16 : 235));
  const colour = Array(side ** 2 / 2).fill(128);
  const header = `YUV4MPEG2 W${side} H${side} F10:1 Ip A1:1 C420\nFRAME\n`;
  mkdirSync(dirname(picture), { recursive: true });
  writeFileSync(picture, Buffer.concat([Buffer.from(header), Buffer.from(brightness), Buffer.from(colour)]));
}
