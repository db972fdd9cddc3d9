/** The wallet SDK of this app: its keys lie in the device's secure storage, its nodes are settings. */

import { createWalletSdk, TICKERS, type Ticker } from '@wallet-sdk';
import { COIN_PROFILES } from '@/config/coins';
import { setting } from '@/config/settings';
import { deviceSecret, readSecret, removeSecret, writeSecret } from '@/platform/secureStorage';
import { stretchPin } from '@/platform/stretchPin';

const nodes = Object.fromEntries(TICKERS.map((ticker) => [ticker, COIN_PROFILES[ticker].node])) as Record<
  Ticker,
  string
>;

export const walletSdk = createWalletSdk({
  storage: { get: readSecret, set: writeSecret, remove: removeSecret },
  deviceSecret,
  stretchPin,
  nodes: { ...nodes, services: setting('WALLET_SERVICES_API') },
  fetch: (...request) => fetch(...request),
});
