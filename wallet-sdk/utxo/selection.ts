/** Selects the UTXOs (unspent outputs) that a transfer spends, and calculates its fee and its change. */
import { CompactSizeLen, RawOutput } from '@scure/btc-signer/script.js';
import { isSegwit, type Output, SIGNATURE_SIZE } from './transaction.ts';

export interface Utxo {
  txid: string;
  index: number;
  amount: bigint;
}

export interface Transfer {
  /** The sender's UTXOs, in the order in which they should be spent. */
  utxos: Utxo[];
  /** The first `required` UTXOs are spent in any case. */
  required?: number;
  /** Output script of the sender's address, which gets the change. */
  owner: Uint8Array;
  receiver: Uint8Array;
  amount: bigint;
  /** Spends all UTXOs. The receiver gets `amount`, or less if the fee doesn't leave that much. */
  sendAll: boolean;
  /** In base units per 1,000 virtual bytes. */
  feeRate: bigint;
  maxInputs: number;
  /** Nodes don't relay transactions with outputs smaller than this. */
  dust: bigint;
}

interface Plan {
  utxos: Utxo[];
  /** The receiver's output, and the change if there is any. */
  outputs: [Output, ...Output[]];
  fee: bigint;
}

/**
 * Returns the UTXOs to spend, the outputs and the fee. Returns undefined if the UTXOs don't cover the amount and its
 * fee.
 */
export function planTransfer(transfer: Transfer): Plan | undefined {
  const { owner, receiver, sendAll, feeRate, dust, required = 0 } = transfer;
  const feeFor = (inputs: number, scripts: Uint8Array[]) => feeOf(weight(owner, inputs, scripts), feeRate);

  const room = Math.floor((MAX_WEIGHT - weight(owner, 0, [receiver, owner])) / inputWeight(owner));
  const usable = transfer.utxos
    .filter(({ amount }, place) => place < required || amount > feeOf(inputWeight(owner), feeRate))
    .slice(0, Math.min(Math.max(transfer.maxInputs, required), room));

  const utxos: Utxo[] = [];
  let total = 0n;
  for (const utxo of usable) {
    const isEnough =
      utxos.length >= Math.max(required, 1) && total >= transfer.amount + feeFor(utxos.length, [receiver]);
    if (!sendAll && isEnough) break;
    utxos.push(utxo);
    total += utxo.amount;
  }

  const maxAmount = total - feeFor(utxos.length, [receiver]);
  const amount = sendAll && maxAmount < transfer.amount ? maxAmount : transfer.amount;
  if (amount > maxAmount || amount < dust) return undefined;

  const change = total - amount - feeFor(utxos.length, [receiver, owner]);
  const outputs: Plan['outputs'] = [{ script: receiver, amount }];
  if (change >= dust) outputs.push({ script: owner, amount: change });
  return { utxos, outputs, fee: total - outputs.reduce((sum, output) => sum + output.amount, 0n) };
}

/** The highest weight at which nodes relay a transaction. */
const MAX_WEIGHT = 400_000;

/**
 * Returns a transaction's weight, by which the chains measure its size. Each byte counts four, but a byte of a SegWit
 * signature counts only one. A weight of four is one virtual byte.
 */
function weight(owner: Uint8Array, inputs: number, scripts: Uint8Array[]): number {
  const outputs = scripts.reduce((size, script) => size + RawOutput.encode({ script, amount: 0n }).length, 0);
  const counts = CompactSizeLen.encode(inputs).length + CompactSizeLen.encode(scripts.length).length;
  const versionAndLockTime = 8;
  return 4 * (versionAndLockTime + counts + outputs) + (isSegwit(owner) ? 2 : 0) + inputs * inputWeight(owner);
}

function inputWeight(owner: Uint8Array): number {
  const outpointAndSequence = 40;
  const proof = 1 + SIGNATURE_SIZE + 1 + 1 + 33;
  return isSegwit(owner) ? 4 * (outpointAndSequence + 1) + 1 + proof : 4 * (outpointAndSequence + 1 + proof);
}

function feeOf(weight: number, feeRate: bigint): bigint {
  return (BigInt(Math.ceil(weight / 4)) * feeRate + 999n) / 1000n;
}
