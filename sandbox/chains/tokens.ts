/** The tokens of the sandbox's chains: those in the wallet's own list, and USDT. */
import { TETHER_TOKEN_ADDRESS, WALLET_TOKENS } from '../../src/config/tokens.ts';
import { COIN, type Ticker } from '../../wallet-sdk/coins.ts';
import type { Token } from './records.ts';

const fromWallet = (family: number): Token[] =>
  WALLET_TOKENS.filter((token) => token.family === family && token.id !== String(family)).map(
    ({ id, name, abbr, precision }) => ({ id, name, symbol: abbr, decimals: precision }),
  );

export const TOKENS: Partial<Record<Ticker, Token[]>> = {
  TRX: [...fromWallet(COIN.TRX), { id: TETHER_TOKEN_ADDRESS, name: 'Tether USD', symbol: 'USDT', decimals: 6 }],
  ETH: [{ id: '0xdAC17F958D2ee523a2206206994597C13D831ec7', name: 'Tether USD', symbol: 'USDT', decimals: 6 }],
  BSC: [{ id: '0x55d398326f99059fF775485246999027B3197955', name: 'Tether USD', symbol: 'USDT', decimals: 18 }],
  BNB: fromWallet(COIN.BNB),
};

export function findToken(coin: Ticker, id: string): Token | undefined {
  return TOKENS[coin]?.find((token) => token.id.toLowerCase() === id.toLowerCase());
}

/**
 * Returns the token with the given id. Returns undefined if no id is given, which means the chain's own coin. Throws if
 * the chain has no such token.
 */
export function tokenToFund(coin: Ticker, id: string | undefined): Token | undefined {
  const token = id === undefined ? undefined : findToken(coin, id);
  if (id !== undefined && !token) throw new Error(`No token ${id} on the chain of ${coin}`);
  return token;
}

/** Starting balances of a new address: the amount in coins, and its tokens by symbol. */
export const STARTING_COINS: Record<Ticker, { amount: number; tokens?: Record<string, number> }> = {
  TRX: { amount: 25_000, tokens: { USDT: 1200, ZEL: 40_000, RUX: 50_000, ZBTC: 0.05 } },
  BTC: { amount: 0.25 },
  ETH: { amount: 2, tokens: { USDT: 1500 } },
  XRP: { amount: 1500 },
  LTC: { amount: 12 },
  DASH: { amount: 15 },
  DOGE: { amount: 8000 },
  DGB: { amount: 30_000 },
  BNB: { amount: 4, tokens: { AVA: 250 } },
  BCH: { amount: 3 },
  BSC: { amount: 3, tokens: { USDT: 800 } },
};

export const DECIMALS: Record<Ticker, number> = {
  TRX: 6,
  BTC: 8,
  ETH: 18,
  XRP: 6,
  LTC: 8,
  DASH: 8,
  DOGE: 8,
  DGB: 8,
  BNB: 8,
  BCH: 8,
  BSC: 18,
};
