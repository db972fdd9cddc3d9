/** Every coin and token that the back ends know by name. */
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
  /** Such as "TRC20"; a chain's own coin has none, and its family as id. */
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

/** An id of its own for a token that no chain of the sandbox has. */
function inventId(coin: TokenChain, symbol: string): string {
  const hex = createHash('sha256').update(`${coin}/${symbol}`).digest('hex').slice(0, 40);
  if (coin === 'TRX') return utils.address.fromHex(`41${hex}`);
  return coin === 'BNB' ? `${symbol}-${hex.slice(0, 3).toUpperCase()}` : getAddress(`0x${hex}`);
}

export const ASSETS: readonly Asset[] = [
  ...WALLET_TOKENS.filter(({ id, family }) => id === String(family)).map(({ id, name, abbr, precision, family }) => ({
    ...{ id, name, symbol: abbr, decimals: precision },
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

/** By its id, on one chain or on all; a chain's own coin also by its ticker. */
export const findAsset = (id: string, coin?: Ticker): Asset | undefined =>
  ASSETS.find(
    (asset) =>
      (!coin || asset.coin === coin) && (same(asset.id, id) || (!asset.standard && asset.coin === id.toUpperCase())),
  );
