/** Carries out swaps: broadcasts the deposits that it is handed, and pays once they are in a block. */
import { formatUnits, parseUnits } from 'ethers';
import type { KeyPairPrice } from '../src/services/api/ApiClient.ts';
import { type SwapRecord, SwapStatus } from '../src/services/chains/types.ts';
import type { Ticker } from '../wallet-sdk/coins.ts';
import type { Chains } from './chains/index.ts';
import { Refusal } from './chains/refusal.ts';
import type { Asset } from './market/assets.ts';
import type { SandboxWorld } from './types.ts';

interface SignedTransfer {
  RawTX: string;
  Signature: string;
}

export interface SwapOrder {
  base: Asset;
  quote: Asset;
  quoteAddress: string;
  txPayload: SignedTransfer;
  /** Of the fee in ZEL, when it is paid so. */
  feeTxPayload?: SignedTransfer;
}

interface Swap {
  order: SwapOrder;
  hash: string;
  record: SwapRecord & { broadcastId: string };
}

/** In hundredths of a percent, of the amount paid; nothing when it is paid in ZEL. */
const FEE = 55;
const PAUSE = 250;

export type Exchange = ReturnType<typeof createExchange>;

export function createExchange(world: SandboxWorld, chains: Chains) {
  /** By the deposit's bytes: whoever tells of one again gets the same answer. */
  const swaps = new Map<string, Swap>();
  /** Of swaps whose deposit a chain refused, too: nobody pays one twice. */
  const fees = new Set<string>();

  function pay({ order, hash, record }: Swap, price: KeyPairPrice) {
    const { base, quote, quoteAddress, feeTxPayload } = order;
    const paid = chains.record(base.coin, hash)?.amount ?? 0n;
    const fee = feeTxPayload?.RawTX ? 0n : (paid * BigInt(FEE)) / 10_000n;
    const amount = Number(formatUnits(paid - fee, base.decimals));
    const tier =
      price.providerTiers.find(({ baseAmount }) => Number(baseAmount) >= amount) ?? price.providerTiers.at(-1);
    const received = amount * price.priceWithSpread - Number(tier?.quoteFee ?? 0);
    const decimals = Math.min(quote.decimals, 8);
    chains.fund(
      quote.coin,
      quoteAddress,
      parseUnits(Math.max(received, 0).toFixed(decimals), quote.decimals),
      quote.standard && quote.id,
    );
    Object.assign(record, { status: SwapStatus.SUCCEED, finishedTime: world.now() });
  }

  return {
    /** Answers the swap's id. The price of this moment counts. */
    run(order: SwapOrder, deposits: { network: Ticker; address: string }[], price: KeyPairPrice): string {
      const { base, quote, txPayload, feeTxPayload } = order;
      const known = swaps.get(txPayload.RawTX);
      if (known) return known.record.broadcastId;
      if (feeTxPayload?.RawTX && !fees.has(feeTxPayload.RawTX)) {
        chains.submit('TRX', feeTxPayload.RawTX, feeTxPayload.Signature);
        fees.add(feeTxPayload.RawTX);
      }
      const hash = chains.submit(base.coin, txPayload.RawTX, txPayload.Signature);
      const receivers = chains.record(base.coin, hash)?.to ?? [];
      if (!deposits.some(({ network, address }) => network === base.coin && receivers.includes(address))) {
        throw new Refusal('The deposit went to somebody else');
      }
      const swap: Swap = {
        ...{ order, hash },
        record: {
          ...{ status: SwapStatus.RUNNING, startedTime: world.now(), finishedTime: null },
          ...{ base: base.symbol, quote: quote.symbol, broadcastId: `swap-${hash.slice(0, 24)}` },
        },
      };
      swaps.set(txPayload.RawTX, swap);
      // Blocks follow the sandbox's clock, which a test may move.
      const waiting = setInterval(() => {
        if (chains.isMined(base.coin, hash)) {
          clearInterval(waiting);
          pay(swap, price);
        } else if (!chains.record(base.coin, hash)) {
          // What nodes lose they get again, until they don't take it any more.
          try {
            chains.submit(base.coin, txPayload.RawTX, txPayload.Signature);
          } catch {
            clearInterval(waiting);
          }
        }
      }, PAUSE);
      waiting.unref();
      return swap.record.broadcastId;
    },

    /** The swap that a transaction is the deposit of. */
    swapOf: (hash: string): SwapRecord | undefined => [...swaps.values()].find((swap) => swap.hash === hash)?.record,
  };
}
