/** URLs of other companies' services and of the wallet maker's web pages. */
import { setting } from './settings';

export const BUY_TRX_URL = setting('BUY_TRX_URL');
export const SWAP_URL = setting('SWAP_URL');
export const BUY_CRYPTO_URL = setting('BUY_CRYPTO_URL');
export const APPLE_STORE_URL = setting('APPLE_STORE_URL');
export const PLAY_STORE_URL = setting('PLAY_STORE_URL');
export const CORVANE_DAPP_STORE = setting('CORVANE_DAPP_STORE');
export const TAVRIN_URL = setting('TAVRIN_URL');
/** Base URL of the status pages of payments. Append "/#/payment/" and the payment's id. */
export const SIMPLEX_SUPPORT = setting('SIMPLEX_SUPPORT');

/** Hosts of pictures: the first for decentralised apps, the second for coins and tokens. */
export const CORVANE_GITHUB = setting('CORVANE_GITHUB');
export const PELORA_AWS = setting('PELORA_AWS');

/** Returns the URL of a file on a host. Adds "https://" unless the host already begins with a scheme. */
export const fileOnHost = (host: string, path: string) => `${host.includes('://') ? host : `https://${host}`}${path}`;

export const DEFAULT_ICON_URL = fileOnHost(PELORA_AWS, '/zel-no-image.png');

export const COINGECKO_API = setting('COINGECKO_API');

export const BTC_BLOCKBOOK = setting('BTC_BLOCKBOOK');
export const ETH_BLOCKBOOK = setting('ETH_BLOCKBOOK');
export const TRON_BLOCKBOOK = setting('TRON_BLOCKBOOK');
export const LTC_BLOCKBOOK = setting('LTC_BLOCKBOOK');
export const DGB_BLOCKBOOK = setting('DGB_BLOCKBOOK');
export const DOGE_BLOCKBOOK = setting('DOGE_BLOCKBOOK');
export const DASH_BLOCKBOOK = setting('DASH_BLOCKBOOK');
export const BCH_BLOCKBOOK = setting('BCH_BLOCKBOOK');
export const BSC_BLOCKBOOK = setting('BSC_BLOCKBOOK');

/** Base URL of the video player. Append the video's id. */
export const VIDEO_PLAYER = setting('VIDEO_PLAYER');

/** Domain of the links that open this wallet app. */
export const WEB_DOMAIN = setting('WEB_DOMAIN');

/** The wallet maker's pages, in the order in which the settings menu lists them. */
export const SOCIAL_URI = {
  helpCenter: setting('HELP_CENTER_URL'),
  telegram: setting('TELEGRAM_URL'),
  twitter: setting('TWITTER_URL'),
  facebook: setting('FACEBOOK_URL'),
  instagram: setting('INSTAGRAM_URL'),
  youtube: setting('YOUTUBE_URL'),
  newsletter: setting('NEWSLETTER_URL'),
} as const;
