/**
 * State and actions of the swap's confirmation screen: fees, memo, and submitting the swap. `SwapConfirmation` draws
 * this state and calls these functions.
 */
import { COIN } from '@wallet-sdk/coins';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { askPin } from '@/navigation/pin';
import { observedValue } from '@/platform/observedValue';
import { getSwapBaseQuoteInfo, type SwapForm } from '@/services/swap/arithmetic';
import type { SwapOutcome, SwapResult } from '@/services/swap/exchange';
import { syncBalance } from '@/store/slices/accounts';
import { calcNetworkFee, fetchSwapPrices } from '@/store/slices/swap';
import { updateUIList } from '@/store/slices/transactions';
import { store } from '@/store/store';
import { retryUntilRead } from '@/utils/retryUntilRead';
import { warnIfAlreadyRunning } from './runningSwap';
import { createSwapFees, type FeeOptions } from './swapFees';
import { checkOffer, type Offer, runSwap, SwapStopped } from './swapRun';

type Unanswered = Extract<SwapOutcome, { outcome: 'unknown' }>;

export interface SwapState {
  /**
   * - "ready": the user can confirm the swap.
   * - "running": the swap is being submitted, or was accepted. An accepted swap stays in this stage, so that it can't
   *   be confirmed again.
   * - "stale": the swap failed. The balances and prices are being refreshed, and the user can't confirm again until
   *   that is done.
   * - "unanswered": the outcome is unknown. Only the same signed transfers can be sent again, so that the user can't
   *   pay twice.
   */
  stage: 'ready' | 'running' | 'stale' | 'unanswered';
  /** Error message of the last attempt. Empty if there is none. */
  failure: string;
  /** Sends the same signed transfers to the exchange again. Undefined if the user can only wait for the outcome. */
  retry?: Unanswered['retry'];
  /** Memo or destination tag for the address that receives the swapped asset. */
  memo: string;
  priority: FeePriority;
}

interface Options extends FeeOptions {
  youGet: SwapForm;
  onTaken: (result: SwapResult) => void;
}

const { dispatch, getState } = store;

export function createSwap({ youGet, onTaken, ...options }: Options) {
  const { youPay, sender } = options;
  const { assetId, family } = youPay.selectedAsset;
  const state = observedValue<SwapState>({ stage: 'ready', failure: '', memo: '', priority: FEES_PRIORITY.HIGH });
  const change = (changes: Partial<SwapState>) => state.set({ ...state.get(), ...changes });
  const fees = createSwapFees(options);
  let isOpen = false;

  /** Refreshes the balances and the prices. Resolves with whether all of them could be fetched. */
  async function refresh() {
    const ids = [...new Set([assetId, String(family)])];
    const pair = getSwapBaseQuoteInfo(youPay, youGet);
    const [areRead] = await Promise.all([
      Promise.all(ids.map((id) => dispatch(syncBalance(sender, family, id, { forceUpdate: true })))),
      pair && dispatch(fetchSwapPrices(pair, youPay.amount)),
    ]);
    return !getState().swap.fetchError && areRead.every(Boolean);
  }

  async function fail(failure: string) {
    change({ stage: 'stale', failure });
    await retryUntilRead(refresh, () => isOpen);
    change({ stage: 'ready' });
  }

  async function handleOutcome(swapped: SwapOutcome) {
    if (swapped.outcome === 'refused') return fail(t('swap.error.sendingTransaction'));
    const { transaction } = swapped;
    dispatch(updateUIList({ family, transaction }, sender));
    if (swapped.outcome === 'taken') return onTaken(swapped.result);
    const { retry } = swapped;
    change({ stage: 'unanswered', failure: t(retry ? 'swap.error.noAnswer' : 'swap.error.unconfirmed'), retry });
  }

  async function run(pin: string, offer: Offer) {
    if (state.get().stage !== 'ready') return;
    change({ stage: 'running', failure: '' });
    let swapped: SwapOutcome;
    try {
      await checkOffer(offer);
      swapped = await runSwap(pin, offer);
    } catch (error) {
      logError('swap_run_Transaction_Job', error);
      return fail(error instanceof SwapStopped ? error.message : t('swap.error.swapProcess'));
    }
    // Not inside `try`: if the outcome can't be shown, the swap mustn't count as failed, because the user could then
    // confirm it again and pay twice.
    await handleOutcome(swapped);
  }

  const estimateFee = () => void dispatch(calcNetworkFee(youPay, state.get().priority, fees.get().zelFee));

  return {
    get: state.get,
    subscribe: state.subscribe,
    fees,

    /** Starts loading the fees. Returns a function that must be called when the screen closes. */
    open() {
      isOpen = true;
      fees.open();
      estimateFee();
      // On TRON, the network fee is estimated for two transfers: the swap's payment and the exchange's fee in ZEL. So
      // the estimate is repeated when the ZEL fee changes.
      let paid = fees.get().zelFee?.amount;
      const endFees = fees.subscribe(() => {
        const { zelFee } = fees.get();
        if (family !== COIN.TRX || zelFee?.amount === paid) return;
        paid = zelFee?.amount;
        estimateFee();
      });
      return () => {
        isOpen = false;
        endFees();
      };
    },

    estimateFee,
    choosePriority(priority: FeePriority) {
      if (priority === state.get().priority) return;
      change({ priority });
      estimateFee();
    },
    onChangeMemo: (memo: string) => change({ memo }),

    /**
     * Asks for the PIN, then signs and submits `offer`: exactly what the screen showed when the button was pressed. Does
     * nothing if a link has closed the screen before the user answers the warning.
     */
    confirm: (offer: Offer) => warnIfAlreadyRunning(offer, () => isOpen && askPin((pin) => run(pin, offer))),

    async retry() {
      const { stage, retry } = state.get();
      if (stage !== 'unanswered' || !retry) return;
      change({ stage: 'running', failure: '' });
      await handleOutcome(await retry());
    },
  };
}

export type Swap = ReturnType<typeof createSwap>;
