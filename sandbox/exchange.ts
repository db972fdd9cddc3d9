/**
 * Carries out swaps: broadcasts the signed deposit that the wallet sends, and pays out the other coin once the deposit
 * is mined.
 */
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
  /** Signed transfer of the fee, if the user pays the fee in ZEL. */
  feeTxPayload?: SignedTransfer;
}

interface Swap {
  order: SwapOrder;
  hash: string;
  record: SwapRecord & { broadcastId: string };
}

/** Fee in hundredths of a percent of the amount paid. A user who pays the fee in ZEL is charged no other fee. */
const FEE = 55;
const PAUSE = 250;

export type Exchange = ReturnType<typeof createExchange>;

export function createExchange(world: SandboxWorld, chains: Chains) {
  /**
   * Swaps by the bytes of their signed deposit. If the wallet sends the same deposit again, it gets the same swap, so
   * nothing is paid twice.
   */
  const swaps = new Map<string, Swap>();
  /**
   * Signed fees that were broadcast already. If a chain refuses the deposit and the wallet tries again, the fee isn't
   * charged a second time.
   */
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
    /**
     * Broadcasts the deposit and returns the swap's id. The swap uses the price at this moment, even if the deposit is
     * mined later.
     */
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
        order,
        hash,
        record: {
          status: SwapStatus.RUNNING,
          startedTime: world.now(),
          finishedTime: null,
          base: base.symbol,
          quote: quote.symbol,
          broadcastId: `swap-${hash.slice(0, 24)}`,
        },
      };
      swaps.set(txPayload.RawTX, swap);
      // Polls instead of waiting for a fixed time, because tests may move the sandbox's clock.
      const waiting = setInterval(() => {
        if (chains.isMined(base.coin, hash)) {
          clearInterval(waiting);
          pay(swap, price);
        } else if (!chains.record(base.coin, hash)) {
          // Nodes can lose a pending transaction. Broadcasts the deposit again, and gives up when the node refuses it.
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

    /** Returns the swap whose deposit is the transaction with this hash. */
    swapOf: (hash: string): SwapRecord | undefined => [...swaps.values()].find((swap) => swap.hash === hash)?.record,
  };
}
