/**
 * Creates coins for the sandbox's chains: the payments that a new address has already received when it is first looked
 * up, and payments for tests.
 */
import type { Ticker } from '../../wallet-sdk/coins.ts';
import type { SandboxWorld } from '../types.ts';
import type { Token } from './records.ts';
import { DECIMALS, STARTING_COINS, TOKENS } from './tokens.ts';

const DAY = 86_400_000;

export interface Payment {
  /** 32 bytes. */
  hash: Buffer;
  token?: Token;
  amount: bigint;
  time: number;
}

const bytes = (random: () => number, count: number) =>
  Buffer.from(Array.from({ length: count }, () => Math.floor(random() * 256)));

/** Converts an amount in coins, such as 1.5, to base units. `amount` may have up to four decimal places. */
const baseUnits = (amount: number, decimals: number) =>
  (BigInt(Math.round(amount * 10_000)) * 10n ** BigInt(decimals)) / 10_000n;

export function createFaucet(world: SandboxWorld, coin: Ticker, startingCoins: boolean) {
  const seen = new Set<string>();
  const gifts = world.random(`${coin}/gifts`);

  return {
    /** The sender of all payments from this faucet: the 20 bytes from which each chain makes its address. */
    payer: bytes(world.random(`${coin}/payer`), 20),

    gift: (amount: bigint, token?: Token): Payment => ({ hash: bytes(gifts, 32), token, amount, time: world.now() }),

    /**
     * Returns invented payments that a new address starts with, oldest first. Later calls for the same address return
     * nothing. The payments depend only on the seed and the address.
     */
    welcome(address: string): Payment[] {
      if (!startingCoins || seen.has(address)) return [];
      seen.add(address);
      const random = world.random(`${coin}/${address}`);
      const pay = (amount: bigint, token?: Token): Payment => ({
        hash: bytes(random, 32),
        token,
        amount,
        time: world.now() - Math.floor((1 + 60 * random()) * DAY),
      });

      const { amount, tokens = {} } = STARTING_COINS[coin];
      const total = baseUnits(amount, DECIMALS[coin]);
      const first = (total * BigInt(30 + Math.floor(random() * 30))) / 100n;
      const second = (total * BigInt(10 + Math.floor(random() * 20))) / 100n;
      const payments = [pay(first), pay(second), pay(total - first - second)];
      for (const token of TOKENS[coin] ?? []) {
        const held = tokens[token.symbol];
        if (held) payments.push(pay(baseUnits(held, token.decimals), token));
      }
      return payments.sort((a, b) => a.time - b.time);
    },
  };
}
