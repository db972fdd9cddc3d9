/** The key store as it lies on the device, for whoever has no PIN yet. */
import { createSafeFile, KeyStoreDamaged } from '@wallet-sdk/keystore/file';
import { SecretsLost } from '@/platform/secretsLost';
import { readSecret, removeSecret, writeSecret } from '@/platform/secureStorage';

/** None when there is no wallet. */
export const readKeyStore = () => createSafeFile({ get: readSecret, set: writeSecret, remove: removeSecret }).read();

/** No PIN will ever open it; any other failure may pass. */
export const isLoss = (error: unknown) => error instanceof SecretsLost || error instanceof KeyStoreDamaged;
