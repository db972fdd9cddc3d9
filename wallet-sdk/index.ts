/**
 * The wallet SDK, a library on its own that needs neither React nor a particular device.
 *
 *     const sdk = createWalletSdk({ storage, deviceSecret, stretchPin, nodes, fetch });
 *     await sdk.generateKeyStore(pin, words);
 *     const { address } = await sdk.addAccount(pin, COIN.BTC, ACCOUNT_TYPE.MNEMONIC, { vaultNumber: 0 });
 *     const jsonOptions = { satsPerBytes: 12 };
 *     const built = await sdk.send({ from: address, to, amount: '5000', coin: COIN.BTC, jsonOptions });
 *     if (built.success) await sdk.broadcast(COIN.BTC, await sdk.signTransaction(pin, built));
 */
export { toChecksumAddress } from './addresses/accounts.ts';
export type { BroadcastOptions, BroadcastResult } from './broadcast.ts';
export * from './coins.ts';
export type * from './journal.ts';
export { KeyStoreDamaged } from './keystore/file.ts';
export { createWalletSdk, type WalletSdk } from './sdk.ts';
export type * from './services.ts';
export type * from './types.ts';
