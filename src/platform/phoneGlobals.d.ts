/**
 * Declares global functions and objects that exist on phones but that React Native's types don't contain. They come
 * from the JavaScript engine, from Expo and from randomness.ts. This file applies only to phones (see
 * src/tsconfig.json), because browsers and Node have their own declarations.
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
  /** Exists only in browsers. */
  subtle?: undefined;
}
declare var crypto: Crypto;
