/** Which coins a transfer spends, what it costs, and what comes back as change. */
import { CompactSizeLen, RawOutput } from '@scure/btc-signer/script.js';
import { isSegwit, type Output, SIGNATURE_SIZE } from './transaction.ts';

export interface Coin {
  txid: string;
  index: number;
  amount: bigint;
}

export interface Transfer {
  /** Coins of the sender, in the order in which they should be used. */
  coins: Coin[];
  /** So many of the first are spent in any case. */
  required?: number;
  /** Script of the sender's address: the change goes back to it. */
  owner: Uint8Array;
  receiver: Uint8Array;
  amount: bigint;
  /** Spend every coin; the receiver gets the amount, or what the fee leaves of it. */
  sendAll: boolean;
  /** Base units for a thousand virtual bytes. */
  feeRate: bigint;
  maxInputs: number;
  /** Outputs below this are not relayed. */
  dust: bigint;
}

/** Answers nothing when the coins don't cover the amount and its fee. */
export function planTransfer(transfer: Transfer): { coins: Coin[]; outputs: Output[]; fee: bigint } | undefined {
  const { owner, receiver, sendAll, feeRate, dust, required = 0 } = transfer;
  const feeFor = (inputs: number, scripts: Uint8Array[]) => feeOf(weight(owner, inputs, scripts), feeRate);

  const room = Math.floor((MAX_WEIGHT - weight(owner, 0, [receiver, owner])) / inputWeight(owner));
  const usable = transfer.coins
    .filter(({ amount }, place) => place < required || amount > feeOf(inputWeight(owner), feeRate))
    .slice(0, Math.min(Math.max(transfer.maxInputs, required), room));

  const coins: Coin[] = [];
  let total = 0n;
  for (const coin of usable) {
    const isEnough =
      coins.length >= Math.max(required, 1) && total >= transfer.amount + feeFor(coins.length, [receiver]);
    if (!sendAll && isEnough) break;
    coins.push(coin);
    total += coin.amount;
  }

  const most = total - feeFor(coins.length, [receiver]);
  const amount = sendAll && most < transfer.amount ? most : transfer.amount;
  if (amount > most || amount < dust) return undefined;

  const change = total - amount - feeFor(coins.length, [receiver, owner]);
  const outputs = [{ script: receiver, amount }];
  if (change >= dust) outputs.push({ script: owner, amount: change });
  return { coins, outputs, fee: total - outputs.reduce((sum, output) => sum + output.amount, 0n) };
}

/** Heavier transactions are not relayed. */
const MAX_WEIGHT = 400_000;

/** Four for each byte, one for each byte of a SegWit signature: so the chains count, and four make a virtual byte. */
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
