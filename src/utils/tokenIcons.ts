/** URLs of the pictures for coins, tokens and decentralised apps, and links that open the companion app. */

import { type CoinId, isEvm, kindOf, tickerOf } from '@wallet-sdk/coins';
import { requestText } from '@wallet-sdk/http';
import { profileOf } from '@/config/coins';
import { CORVANE_GITHUB, DEFAULT_ICON_URL, fileOnHost, PELORA_AWS } from '@/config/links';
import { deviceOS } from '@/platform/device';

const companionUrl = deviceOS === 'android' ? 'rux://corvanet/' : 'rux://';

export const TokenIcons = {
  hostName: CORVANE_GITHUB,
  hostNameAWS: PELORA_AWS,

  getTokenIcon({ family, id }: { family: number; id?: string | null }): string {
    const ticker = tickerOf(family);
    if (!ticker) return DEFAULT_ICON_URL;
    const file = id && profileOf(family)?.tokenFlag ? encodeURIComponent(id.toLowerCase()) : family;
    return fileOnHost(PELORA_AWS, `/${ticker}/${file}.png`);
  },

  getFamilyIcon: (family: number) => (tickerOf(family) ? TokenIcons.getTokenIcon({ family }) : ''),

  isEthBased: (family: number | string) => isEvm(Number(family)),
  isBtcBased: (family: number | string) => kindOf(Number(family)) === 'utxo',

  githubUrlDapps: (name: string) => fileOnHost(CORVANE_GITHUB, `/tokens/dapps/${encodeURIComponent(name)}.png`),

  /** Resolves with the picture's URL, or with false if there is no picture. */
  async getDappTokenIconByName(name: string): Promise<string | false> {
    const address = TokenIcons.githubUrlDapps(name.toLowerCase());
    const { response } = await requestText(address);
    return response.status === 404 ? false : address;
  },

  CompanionAppURL: companionUrl,
  CompanionMobileURL: companionUrl,
  MakeCompanionMobileURL: (path: string) => companionUrl + path,
};

/** Returns the small icon of a token's chain, or null for the chain's own coin. */
export const familyIconOf = (family: CoinId, id: string) =>
  id === String(family) ? null : { uri: TokenIcons.getFamilyIcon(family) };
