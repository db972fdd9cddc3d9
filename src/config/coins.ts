/**
 * What the app itself tells of each coin. What is fixed of its chain stands in `wallet-sdk/coins.ts`.
 *
 * One thing, one word: a coin's id is called `family` in the app, as its records call it, and `coin` in the SDK; 'BTC'
 * is a `ticker`, and the `kind` of a chain is what several of them share. Other words for these come from outside.
 */
import { type CoinId, TICKERS, type Ticker, type TickerOf, tickerOf } from '@wallet-sdk/coins';
import * as links from './links';
import { setting } from './settings';

type Color = `rgb${string}`;
export type TokenFlag = 'isTRC20' | 'isERC20' | 'isBEP20' | 'isBEP2';

export interface CoinProfile {
  name: string;
  /** What lists call it, when that isn't its ticker: BNB's two chains have one coin. */
  abbr?: string;
  /** Its turn when a new wallet's accounts are made. */
  turn: number;
  colors: readonly [Color, Color];
  /** Of its part of the wallet's worth. */
  chartColor: `#${string}`;
  /** The unit in which its fees are chosen or told; TRON has none. */
  feeUnit: string;
  /** Address of its chain's server. */
  node: string;
  /** A transaction's page is this and its id. */
  explorerUrl: string;
  /** The flag of assets that follow its chain's token standard. The wallet keeps no tokens of the other chains. */
  tokenFlag?: TokenFlag;
  /** What its entry among the wallet's assets states besides. */
  flags?: Partial<Record<TokenFlag | 'canStake' | 'canFreeze' | 'canVotes', boolean>>;
  /** The name under which the price history knows it; it doesn't know the others. */
  historyName?: string;
}

const blockbook = (node: string) => ({ node, explorerUrl: `${node}/tx/` });

/** Of the coins on whose chains the wallet keeps tokens. */
export type TokenTicker = TickerOf<'tron' | 'evm' | 'bnb'>;
type Profiles = Record<Ticker, CoinProfile> & Record<TokenTicker, { tokenFlag: TokenFlag }>;

/** In the order in which lists show them. */
export const COIN_PROFILES: Readonly<Profiles> = {
  BTC: {
    name: 'Bitcoin',
    turn: 2,
    colors: ['rgb(255, 200, 55)', 'rgb(255, 128, 8)'],
    chartColor: '#FFCB3F',
    feeUnit: 'sat/byte',
    ...blockbook(links.BTC_BLOCKBOOK),
    historyName: 'bitcoin',
  },
  ETH: {
    name: 'Ethereum',
    turn: 3,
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
    turn: 9,
    colors: ['rgb(200, 201, 217)', 'rgb(65, 66, 111)'],
    chartColor: '#41426F',
    feeUnit: 'XRP',
    node: setting('XRP_NODE'),
    explorerUrl: `${setting('XRP_EXPLORER')}/tx/`,
  },
  TRX: {
    name: 'Tron',
    turn: 1,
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
    turn: 4,
    colors: ['rgb(95, 138, 202)', 'rgb(48, 92, 166)'],
    chartColor: '#7093C9',
    feeUnit: 'litoshi/byte',
    ...blockbook(links.LTC_BLOCKBOOK),
    flags: { isERC20: false },
  },
  BNB: {
    name: 'BinanceCoin',
    turn: 8,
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
    turn: 10,
    colors: ['rgb(186, 229, 116)', 'rgb(138, 187, 56)'],
    chartColor: '#8ABB38',
    feeUnit: 'sat/byte',
    ...blockbook(links.BCH_BLOCKBOOK),
  },
  DGB: {
    name: 'DigiByte',
    turn: 5,
    colors: ['rgb(75, 160, 247)', 'rgb(14, 108, 210)'],
    chartColor: '#48526A',
    feeUnit: 'nDGB/10bytes',
    ...blockbook(links.DGB_BLOCKBOOK),
    flags: { isERC20: false },
  },
  DASH: {
    name: 'Dash',
    turn: 7,
    colors: ['rgb(95, 192, 255)', 'rgb(22, 141, 227)'],
    chartColor: '#3FAEEC',
    feeUnit: 'duffs/byte',
    ...blockbook(links.DASH_BLOCKBOOK),
    flags: { isERC20: false },
  },
  DOGE: {
    name: 'Dogecoin',
    turn: 6,
    colors: ['rgb(213, 187, 76)', 'rgb(187, 157, 41)'],
    chartColor: '#C6AB38',
    feeUnit: 'puppies/byte',
    ...blockbook(links.DOGE_BLOCKBOOK),
    flags: { isERC20: false },
  },
  BSC: {
    name: 'Binance Smart Chain',
    abbr: 'BNB',
    turn: 11,
    colors: ['rgb(244, 205, 64)', 'rgb(240, 185, 11)'],
    chartColor: '#F4CD40',
    feeUnit: 'gwei',
    ...blockbook(links.BSC_BLOCKBOOK),
    tokenFlag: 'isBEP20',
    flags: { isERC20: false },
  },
};

export const TOKEN_TICKERS = TICKERS.filter((ticker): ticker is TokenTicker => 'tokenFlag' in COIN_PROFILES[ticker]);

/** Nothing for a number without a coin. */
export function profileOf(family: CoinId): CoinProfile;
export function profileOf(family: number): CoinProfile | undefined;
export function profileOf(family: number) {
  const ticker = tickerOf(family);
  return ticker && COIN_PROFILES[ticker];
}

/** The order in which a new wallet's accounts are made. */
export const COINS = [...TICKERS].sort((one, other) => COIN_PROFILES[one].turn - COIN_PROFILES[other].turn);

/** Stands for every coin where a list is narrowed down to one. */
export const ALL_FAMILIES = 0;
export type FamilyFilter = CoinId | typeof ALL_FAMILIES;
