/** All coins and tokens that the sandbox's back ends can find, including tokens that exist on none of its chains. */
import { createHash } from 'node:crypto';
import { getAddress } from 'ethers';
import { utils } from 'tronweb';
import { WALLET_TOKENS } from '../../src/config/tokens.ts';
import { type Ticker, tickerOf } from '../../wallet-sdk/coins.ts';
import type { Token } from '../chains/records.ts';
import { TOKENS } from '../chains/tokens.ts';
import { CHAINS, TOKEN_LIST } from './tokenList.ts';

export interface Asset extends Token {
  coin: Ticker;
  /**
   * The token's standard, such as "TRC20". Undefined for a chain's own coin, whose `id` is the coin's number in the
   * wallet (its family).
   */
  standard?: string;
}

const DECIMALS = { TRX: 6, ETH: 18, BSC: 18, BNB: 8 };
const STANDARDS = { TRX: 'TRC20', ETH: 'ERC20', BSC: 'BEP20', BNB: 'BEP2' };
type TokenChain = keyof typeof STANDARDS;

const toAsset = (coin: TokenChain, token: Token): Asset => ({
  ...token,
  coin,
  standard: /^\d+$/.test(token.id) ? 'TRC10' : STANDARDS[coin],
});

/** Makes up an id for a token that exists on none of the sandbox's chains. A token always gets the same id. */
function inventId(coin: TokenChain, symbol: string): string {
  const hex = createHash('sha256').update(`${coin}/${symbol}`).digest('hex').slice(0, 40);
  if (coin === 'TRX') return utils.address.fromHex(`41${hex}`);
  return coin === 'BNB' ? `${symbol}-${hex.slice(0, 3).toUpperCase()}` : getAddress(`0x${hex}`);
}

export const ASSETS: readonly Asset[] = [
  ...WALLET_TOKENS.filter(({ id, family }) => id === String(family)).map(({ id, name, abbr, precision, family }) => ({
    id,
    name,
    symbol: abbr,
    decimals: precision,
    coin: tickerOf(family) as Ticker,
  })),
  ...(Object.keys(STANDARDS) as TokenChain[]).flatMap((coin) =>
    (TOKENS[coin] ?? []).map((token) => toAsset(coin, token)),
  ),
  ...TOKEN_LIST.flatMap(([symbol, name, , letters]) =>
    [...letters].map((letter) => {
      const coin = CHAINS[letter as keyof typeof CHAINS];
      return toAsset(coin, { id: inventId(coin, symbol), name, symbol, decimals: DECIMALS[coin] });
    }),
  ),
];

const same = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

/**
 * Finds an asset by its id, on the chain `coin` or, without `coin`, on all chains. A chain's own coin can also be found
 * by its ticker.
 */
export const findAsset = (id: string, coin?: Ticker): Asset | undefined =>
  ASSETS.find(
    (asset) =>
      (!coin || asset.coin === coin) && (same(asset.id, id) || (!asset.standard && asset.coin === id.toUpperCase())),
  );
