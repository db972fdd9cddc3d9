/**
 * Bitcoin and similar coins: their address formats, and which fees and amounts their nodes accept. Fees are in base
 * units per 1000 virtual bytes.
 */
import { cashAddressToLockingBytecode, lockingBytecodeToCashAddress } from '@bitauth/libauth';
import { address as addresses, type Network, networks, opcodes } from 'bitcoinjs-lib';
import type { TickerOf } from '../../wallet-sdk/coins.ts';

export interface UtxoRules {
  network: Network;
  segwit?: boolean;
  /** Bitcoin Cash: signatures contain a fork id, and addresses have a format of their own. */
  cash?: boolean;
  relayFee: number;
  /**
   * Fee rate that defines dust: nodes refuse an output worth less than it would cost to create and spend it at this
   * rate.
   */
  dustFee: number;
  /**
   * Smallest output in base units, used instead of `dustFee`. Dogecoin's nodes accept smaller outputs only for an extra
   * fee.
   */
  smallestOutput?: bigint;
  /** The fee rate that the node suggests. */
  advisedFee: number;
  height: number;
}

const network = (pubKeyHash: number, scriptHash: number, bech32 = ''): Network => ({
  ...networks.bitcoin,
  pubKeyHash,
  scriptHash,
  bech32,
});

export const UTXO_COINS = {
  BTC: {
    network: networks.bitcoin,
    segwit: true,
    relayFee: 1000,
    dustFee: 3000,
    advisedFee: 12_000,
    height: 905_000,
  },
  LTC: {
    network: network(0x30, 0x32, 'ltc'),
    segwit: true,
    relayFee: 1000,
    dustFee: 30_000,
    advisedFee: 10_000,
    height: 2_930_000,
  },
  DGB: {
    network: network(0x1e, 0x3f, 'dgb'),
    segwit: true,
    relayFee: 100_000,
    dustFee: 3000,
    advisedFee: 200_000,
    height: 21_600_000,
  },
  DOGE: {
    network: network(0x1e, 0x16),
    relayFee: 100_000,
    dustFee: 0,
    smallestOutput: 1_000_000n,
    advisedFee: 1_000_000,
    height: 5_790_000,
  },
  DASH: { network: network(0x4c, 0x10), relayFee: 1000, dustFee: 3000, advisedFee: 2000, height: 2_310_000 },
  BCH: { network: network(0, 5), cash: true, relayFee: 1000, dustFee: 3000, advisedFee: 1000, height: 907_000 },
} satisfies Record<TickerOf<'utxo'>, UtxoRules>;
export type UtxoTicker = keyof typeof UTXO_COINS;

/** Returns the output script of an address. Throws if it isn't an address of the coin. */
export function toScript({ network, cash }: UtxoRules, address: string): Uint8Array {
  if (cash) {
    const result = cashAddressToLockingBytecode(address.includes(':') ? address : `bitcoincash:${address}`);
    if (typeof result !== 'string' && result.prefix === 'bitcoincash') return result.bytecode;
  }
  return addresses.toOutputScript(address, network);
}

/** Returns the address of an output script, or undefined if the script has none. */
export function toAddress({ network, cash, segwit }: UtxoRules, script: Uint8Array): string | undefined {
  if (cash) {
    const result = lockingBytecodeToCashAddress({ bytecode: script, prefix: 'bitcoincash' });
    return typeof result === 'string' ? undefined : result.address;
  }
  const isWitnessProgram = script.length === (script[1] ?? 0) + 2;
  const isKnown = segwit && (script[0] === 0 || script[0] === opcodes.OP_1);
  if (isWitnessProgram && !isKnown) return undefined;
  try {
    return addresses.fromOutputScript(script, network);
  } catch {
    return undefined;
  }
}
