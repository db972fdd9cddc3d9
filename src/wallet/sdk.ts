/**
 * The app's instance of the wallet SDK. The keys are in the device's secure storage, and the URLs of the nodes are
 * build-time settings.
 */

import { byTicker, createWalletSdk } from '@wallet-sdk';
import { COIN_PROFILES } from '@/config/coins';
import { setting } from '@/config/settings';
import { deviceSecret, readSecret, removeSecret, writeSecret } from '@/platform/secureStorage';
import { stretchPin } from '@/platform/stretchPin';
import { journal } from './journal';

export const walletSdk = createWalletSdk({
  storage: { get: readSecret, set: writeSecret, remove: removeSecret },
  deviceSecret,
  stretchPin,
  nodes: { ...byTicker((ticker) => COIN_PROFILES[ticker].node), services: setting('WALLET_SERVICES_API') },
  fetch: (...request) => fetch(...request),
  journal,
});
