/** The wallet SDK of this app: its keys lie in the device's secure storage, its nodes are settings. */

import { createWalletSdk } from '@wallet-sdk';
import * as links from '@/config/links';
import { setting } from '@/config/settings';
import { deviceSecret, readSecret, removeSecret, writeSecret } from '@/platform/secureStorage';
import { stretchPin } from '@/platform/stretchPin';

export const walletSdk = createWalletSdk({
  storage: { get: readSecret, set: writeSecret, remove: removeSecret },
  deviceSecret,
  stretchPin,
  nodes: {
    BTC: links.BTC_BLOCKBOOK,
    LTC: links.LTC_BLOCKBOOK,
    DGB: links.DGB_BLOCKBOOK,
    DOGE: links.DOGE_BLOCKBOOK,
    DASH: links.DASH_BLOCKBOOK,
    BCH: links.BCH_BLOCKBOOK,
    ETH: links.ETH_BLOCKBOOK,
    BSC: links.BSC_BLOCKBOOK,
    TRX: setting('PELORA_GRPC'),
    XRP: setting('XRP_NODE'),
    BNB: setting('BNB_NODE'),
    services: setting('WALLET_SERVICES_API'),
  },
  fetch: (...request) => fetch(...request),
});
