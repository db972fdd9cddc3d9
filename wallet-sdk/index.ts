/** The wallet SDK, a library on its own: no React, no screen, no device. */
export { toChecksumAddress } from './addresses/accounts.ts';
export type { Departure, HandOver } from './broadcast.ts';
export * from './coins.ts';
export type * from './journal.ts';
export { KeyStoreDamaged } from './keystore/file.ts';
export { createWalletSdk, type WalletSdk } from './sdk.ts';
export type * from './services.ts';
export type * from './types.ts';
