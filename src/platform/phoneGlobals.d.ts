/**
 * What phones know besides what React Native declares: from the engine, from Expo, and from randomness.ts. The browser
 * and Node have declarations of their own, so that this file counts for phones only (see src/tsconfig.json).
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
  /** Only browsers have it. */
  subtle?: undefined;
}
declare var crypto: Crypto;
