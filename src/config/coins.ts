/**
 * How the app names and shows each coin. Technical facts about its chain are in `wallet-sdk/coins.ts`.
 *
 * Terms: each coin has a numeric id. The app and the stored records call this id `family`, the SDK calls it `coin`. A
 * `ticker` is a short name such as "BTC". Chains that work alike share a `kind`: ETH and BSC are both `evm`.
 */
import { type CoinId, TICKERS, type Ticker, type TickerOf, tickerOf } from '@wallet-sdk/coins';
import * as links from './links';
import { setting } from './settings';

type Color = `rgb${string}`;
export type TokenFlag = 'isTRC20' | 'isERC20' | 'isBEP20' | 'isBEP2';

export interface CoinProfile {
  name: string;
  /**
   * Short name that lists show. Only set if it differs from the ticker: lists show "BNB" for BSC, because that is the
   * name of its coin.
   */
  abbr?: string;
  /** Order in which the accounts of a new wallet are created: 1 for the coin whose account is created first. */
  creationOrder: number;
  colors: readonly [Color, Color];
  /** Colour of the coin in the chart that shows how the wallet's value is distributed. */
  chartColor: `#${string}`;
  /** Unit in which fees are shown and chosen. Empty for TRON, whose fees can't be chosen. */
  feeUnit: string;
  /** URL of the server from which the wallet requests this chain's data. */
  node: string;
  /** Base URL of transaction pages in a block explorer. Append the transaction's id. */
  explorerUrl: string;
  /**
   * Name of the field that marks tokens of this chain's token standard, such as `isTRC20`. Undefined if the wallet
   * supports no tokens on the chain.
   */
  tokenFlag?: TokenFlag;
  /** Additional fields for the coin's entry in `WALLET_TOKENS`. */
  flags?: Partial<Record<TokenFlag | 'canStake' | 'canFreeze' | 'canVotes', boolean>>;
  /** The coin's name in the price history service. Undefined if that service doesn't have the coin. */
  historyName?: string;
}

const blockbook = (node: string) => ({ node, explorerUrl: `${node}/tx/` });

/** Kinds of chains on which the wallet supports tokens. */
type TokenKind = 'tron' | 'evm' | 'bnb';
/** Tickers of these chains. */
export type TokenTicker = TickerOf<TokenKind>;
type Profiles = Record<Ticker, CoinProfile> & Record<TokenTicker, { tokenFlag: TokenFlag }>;

/** All coins, in the order in which lists show them. */
export const COIN_PROFILES: Readonly<Profiles> = {
  BTC: {
    name: 'Bitcoin',
    creationOrder: 2,
    colors: ['rgb(255, 200, 55)', 'rgb(255, 128, 8)'],
    chartColor: '#FFCB3F',
    feeUnit: 'sat/byte',
    ...blockbook(links.BTC_BLOCKBOOK),
    historyName: 'bitcoin',
  },
  ETH: {
    name: 'Ethereum',
    creationOrder: 3,
    colors: ['rgb(70, 147, 215)', 'rgb(0, 100, 196)'],
    chartColor: '#3C77AE',
    feeUnit: 'gwei',
    ...blockbook(links.ETH_BLOCKBOOK),
    tokenFlag: 'isERC20',
    flags: { isERC20: false },
    historyName: 'ethereum',
  },
  XRP: {
    name: 'Ripple',
    creationOrder: 9,
    colors: ['rgb(200, 201, 217)', 'rgb(65, 66, 111)'],
    chartColor: '#41426F',
    feeUnit: 'XRP',
    node: setting('XRP_NODE'),
    explorerUrl: `${setting('XRP_EXPLORER')}/tx/`,
  },
  TRX: {
    name: 'Tron',
    creationOrder: 1,
    colors: ['rgb(255, 36, 63)', 'rgb(226, 13, 0)'],
    chartColor: '#E93D32',
    feeUnit: '',
    node: setting('PELORA_GRPC'),
    explorerUrl: `${setting('TRON_EXPLORER')}/#/transaction/`,
    tokenFlag: 'isTRC20',
    flags: { isTRC20: false, canStake: true, canFreeze: true, canVotes: true },
    historyName: 'tron',
  },
  LTC: {
    name: 'Litecoin',
    creationOrder: 4,
    colors: ['rgb(95, 138, 202)', 'rgb(48, 92, 166)'],
    chartColor: '#7093C9',
    feeUnit: 'litoshi/byte',
    ...blockbook(links.LTC_BLOCKBOOK),
    flags: { isERC20: false },
  },
  BNB: {
    name: 'BinanceCoin',
    creationOrder: 8,
    colors: ['rgb(244, 205, 64)', 'rgb(240, 185, 11)'],
    chartColor: '#F4CD40',
    feeUnit: 'BNB',
    node: setting('BNB_NODE'),
    explorerUrl: `${setting('BNB_EXPLORER')}/tx/`,
    tokenFlag: 'isBEP2',
    flags: { isBEP2: false },
  },
  BCH: {
    name: 'Bitcoin Cash',
    creationOrder: 10,
    colors: ['rgb(186, 229, 116)', 'rgb(138, 187, 56)'],
    chartColor: '#8ABB38',
    feeUnit: 'sat/byte',
    ...blockbook(links.BCH_BLOCKBOOK),
  },
  DGB: {
    name: 'DigiByte',
    creationOrder: 5,
    colors: ['rgb(75, 160, 247)', 'rgb(14, 108, 210)'],
    chartColor: '#48526A',
    feeUnit: 'nDGB/10bytes',
    ...blockbook(links.DGB_BLOCKBOOK),
    flags: { isERC20: false },
  },
  DASH: {
    name: 'Dash',
    creationOrder: 7,
    colors: ['rgb(95, 192, 255)', 'rgb(22, 141, 227)'],
    chartColor: '#3FAEEC',
    feeUnit: 'duffs/byte',
    ...blockbook(links.DASH_BLOCKBOOK),
    flags: { isERC20: false },
  },
  DOGE: {
    name: 'Dogecoin',
    creationOrder: 6,
    colors: ['rgb(213, 187, 76)', 'rgb(187, 157, 41)'],
    chartColor: '#C6AB38',
    feeUnit: 'puppies/byte',
    ...blockbook(links.DOGE_BLOCKBOOK),
    flags: { isERC20: false },
  },
  BSC: {
    name: 'Binance Smart Chain',
    abbr: 'BNB',
    creationOrder: 11,
    colors: ['rgb(244, 205, 64)', 'rgb(240, 185, 11)'],
    chartColor: '#F4CD40',
    feeUnit: 'gwei',
    ...blockbook(links.BSC_BLOCKBOOK),
    tokenFlag: 'isBEP20',
    flags: { isERC20: false },
  },
};

export const TOKEN_TICKERS = TICKERS.filter((ticker): ticker is TokenTicker => 'tokenFlag' in COIN_PROFILES[ticker]);

/** Returns the profile of the coin with this numeric id, or undefined if there is no such coin. */
export function profileOf(family: CoinId<TokenKind>): Profiles[TokenTicker];
export function profileOf(family: CoinId): CoinProfile;
export function profileOf(family: number): CoinProfile | undefined;
export function profileOf(family: number) {
  const ticker = tickerOf(family);
  return ticker && COIN_PROFILES[ticker];
}

/** All tickers, in the order in which a new wallet's accounts are created. */
export const COINS = [...TICKERS].sort(
  (one, other) => COIN_PROFILES[one].creationOrder - COIN_PROFILES[other].creationOrder,
);

/** Value of the coin filter that shows the assets of all coins. */
export const ALL_FAMILIES = 0;
export type FamilyFilter = CoinId | typeof ALL_FAMILIES;
