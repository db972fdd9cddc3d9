/** The coins, account kinds and TRON requests that the wallet knows, with the numbers under which they are stored. */

/** Ticker to coin id. The order is the order in which an address is tried. */
export const COIN = {
  TRX: 1,
  BTC: 2,
  ETH: 3,
  XRP: 4,
  LTC: 5,
  DASH: 11,
  DOGE: 12,
  DGB: 16,
  BNB: 17,
  BCH: 18,
  BSC: 26,
} as const;
export type Ticker = keyof typeof COIN;
export type CoinId = (typeof COIN)[Ticker];

export const tickerOf = (family: number) => (Object.keys(COIN) as Ticker[]).find((ticker) => COIN[ticker] === family);

/** The wallet makes MNEMONIC, PRIVATEKEY and READONLY accounts; the other values only keep their numbers. */
export const ACCOUNT_TYPE = { MNEMONIC: 0, PRIVATEKEY: 1, LEDGER: 2, TREZOR: 3, SSKEY: 4, READONLY: 5 } as const;
export type AccountType = (typeof ACCOUNT_TYPE)[keyof typeof ACCOUNT_TYPE];

/** Codes of TRON resource requests; VOTES is only a mode of the vote screens. */
export const OPERATION = { FREEZE: 0, UNFREEZE: 1, WITHDRAW: 2, VOTES: 1000 } as const;
export type Operation = (typeof OPERATION)[keyof typeof OPERATION];

export const RESOURCE = { BANDWIDTH: 0, ENERGY: 1 } as const;
export type Resource = (typeof RESOURCE)[keyof typeof RESOURCE];

export const Version = '1.5.20';
