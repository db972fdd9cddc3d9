/**
 * The simulated market. Prices depend only on the seed and the time, so all back ends report the same price at the same
 * moment.
 */
import type { Ticker } from '../../wallet-sdk/coins.ts';
import type { SandboxWorld } from '../types.ts';
import { RATES } from './rates.ts';
import { TOKEN_LIST } from './tokenList.ts';

const MINUTE = 60_000;
export const DAY = 1440 * MINUTE;

type Price = [price: number | string, supply?: number];

/**
 * The price in dollars around which the price of each asset moves, and the number of coins in circulation. A ticker
 * instead of a price means the same price as that coin.
 */
const COINS: Record<string, Price> & Record<Exclude<Ticker, 'BSC'>, Price> = {
  ...Object.fromEntries(TOKEN_LIST.map(([symbol, , price]) => [symbol, [price]])),
  BTC: [96_500, 19_950_000],
  ETH: [3450, 120_700_000],
  BNB: [870, 137_700_000],
  XRP: [2.2, 60_100_000_000],
  TRX: [0.29, 94_700_000_000],
  DOGE: [0.165, 151_600_000_000],
  BCH: [512, 19_940_000],
  LTC: [98, 76_500_000],
  DASH: [62, 12_500_000],
  DGB: [0.0078, 17_900_000_000],
  USDT: [1, 183_000_000_000],
  ZEL: [0.011, 4_200_000_000],
  RUX: [0.0019, 9_500_000_000],
  ZFI: [0.24, 21_000_000],
  AVA: [0.46, 70_000_000],
  ZBTC: ['BTC', 210],
  ZETH: ['ETH', 3400],
};

/**
 * Prices move in waves of these lengths, in milliseconds: from two minutes to half a year. Longer waves move a price
 * further, as in a random walk.
 */
const WAVES = Array.from({ length: 18 }, (_, index) => 2 * MINUTE * 2 ** index);

export interface Candle {
  time: number;
  open: number;
  close: number;
  high: number;
  low: number;
  volume: number;
}

export type Market = ReturnType<typeof createMarket>;

export function createMarket(world: SandboxWorld) {
  /** Returns a number between -1 and 1 that changes smoothly with time. */
  function wave(name: string, length: number, time: number): number {
    const at = (cell: number) => 2 * world.random(`${name}/${length}/${cell}`)() - 1;
    const cell = Math.floor(time / length);
    const part = time / length - cell;
    return at(cell) + (at(cell + 1) - at(cell)) * part * part * (3 - 2 * part);
  }

  function price(symbol: string, time = world.now()): number {
    const [base = 0] = COINS[symbol] ?? [];
    if (typeof base === 'string') return price(base, time);
    // Dollar tokens always cost exactly one dollar.
    if (base === 1) return 1;
    const move = WAVES.reduce(
      (sum, length) => sum + 0.02 * Math.sqrt(length / DAY) * wave(`price/${symbol}`, length, time),
      0,
    );
    return Number((base * Math.exp(move)).toPrecision(8));
  }

  function marketCap(symbol: string, time?: number): number {
    const [base, supply] = COINS[symbol] ?? [];
    const invented = (20_000_000 + 900_000_000 * world.random(`supply/${symbol}`)()) / (Number(base) || 1000);
    return (supply ?? invented) * price(symbol, time);
  }

  /** Returns the trade volume of the last 24 hours, in dollars. */
  const volume = (symbol: string, time = world.now()) =>
    marketCap(symbol, time) * (0.05 + 0.03 * wave(`volume/${symbol}`, DAY / 4, time));

  return {
    now: world.now,
    /** Price in dollars; 0 for assets that aren't traded. */
    price,
    marketCap,
    volume,
    /** Price change over the last 24 hours, as a fraction: 0.05 means 5 %. */
    change: (symbol: string) => price(symbol) / price(symbol, world.now() - DAY) - 1 || 0,
    /** Price history in steps of `length` milliseconds, oldest first. The last candle covers the time until now. */
    candles(symbol: string, length: number, count: number): Candle[] {
      const latest = Math.floor(world.now() / length);
      return Array.from({ length: count }, (_, index) => {
        const time = (latest - count + 1 + index) * length;
        const end = Math.min(time + length, world.now());
        const open = price(symbol, time);
        const close = price(symbol, end);
        const prices = [open, ...[0.25, 0.5, 0.75].map((part) => price(symbol, time + part * (end - time))), close];
        return {
          time,
          open,
          close,
          high: Math.max(...prices),
          low: Math.min(...prices),
          volume: (volume(symbol, time) * length) / DAY,
        };
      });
    },
  };
}

/** Returns the price of a dollar in the given currency, or undefined for an unknown currency. */
export const rateOf = (currency: string): number | undefined =>
  (RATES as Partial<Record<string, number>>)[currency.toUpperCase()];
