/**
 * Globals that exist on phones but aren't declared by React Native. They come from the JavaScript engine, from Expo and
 * from randomness.ts. Browsers and Node have their own declarations, so this file applies to phones only (see
 * src/tsconfig.json).
 */
declare function queueMicrotask(task: () => void): void;
declare function atob(text: string): string;
declare function btoa(text: string): string;

declare const performance: { now(): number };

declare class TextEncoder {
  encode(text?: string): Uint8Array<ArrayBuffer>;
  encodeInto(text: string, into: Uint8Array): { read: number; written: number };
}

declare class TextDecoder {
  constructor(encoding?: string, options?: { fatal?: boolean });
  decode(bytes?: ArrayBuffer | ArrayBufferView): string;
}

interface Crypto {
  getRandomValues<Numbers extends ArrayBufferView>(numbers: Numbers): Numbers;
  randomUUID(): string;
  /** Exists in browsers only. */
  subtle?: undefined;
}
declare var crypto: Crypto;
