/** Reads the encrypted key store without a PIN, to find out whether the device has one. */
import { createSafeFile, KeyStoreDamaged } from '@wallet-sdk/keystore/file';
import { SecretsLost } from '@/platform/secretsLost';
import { readSecret, removeSecret, writeSecret } from '@/platform/secureStorage';

/** Resolves with the encrypted key store, or with undefined if the device has none. */
export const readKeyStore = () => createSafeFile({ get: readSecret, set: writeSecret, remove: removeSecret }).read();

/** Whether an error means that no PIN can ever open the key store again. Any other error may be temporary. */
export const isLoss = (error: unknown) => error instanceof SecretsLost || error instanceof KeyStoreDamaged;
