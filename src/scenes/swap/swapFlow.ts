/** A swap from its last look to its hand-over. The screen draws where it stands, and passes on presses. */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { askPin } from '@/navigation/pin';
import { observedValue } from '@/platform/observedValue';
import { sleep } from '@/services/staking/confirmations';
import { getSwapBaseQuoteInfo, type SwapForm } from '@/services/swap/arithmetic';
import type { SwapOutcome, SwapResult } from '@/services/swap/exchange';
import { syncBalance } from '@/store/slices/accounts';
import { fetchSwapPrices } from '@/store/slices/swap';
import { updateUIList } from '@/store/slices/transactions';
import { store } from '@/store/store';
import { askBeforeAnother } from './openSwap';
import { checkOffer, type Offer, runSwap, SwapStopped } from './swapRun';

type Unanswered = Extract<SwapOutcome, { outcome: 'unknown' }>;

export interface SwapState {
  /**
   * What was taken stays "running". "stale": it failed, and what is shown has to be read anew before the next one.
   * "unanswered": nothing but the very same transfers can go out from here, until the user leaves.
   */
  stage: 'ready' | 'running' | 'stale' | 'unanswered';
  /** Why the last run ended. */
  failure: string;
  /** Missing for a swap that can only be waited for. */
  retry?: Unanswered['retry'];
}

interface Options {
  youPay: SwapForm;
  youGet: SwapForm;
  sender: string;
  onTaken: (result: SwapResult) => void;
}

const PAUSE = 5_000;
const { dispatch, getState } = store;

export function createSwap({ youPay, youGet, sender, onTaken }: Options) {
  const { assetId, family } = youPay.selectedAsset;
  const state = observedValue<SwapState>({ stage: 'ready', failure: '' });
  let isOpen = false;

  /** Balances and prices, anew. Answers whether they could be read. */
  async function refresh() {
    const ids = [...new Set([assetId, String(family)])];
    const pair = getSwapBaseQuoteInfo(youPay, youGet);
    await Promise.all([
      ...ids.map((id) => dispatch(syncBalance(sender, family, id, { forceUpdate: true }))),
      pair && dispatch(fetchSwapPrices(pair, youPay.amount)),
    ]);
    const { accounts, swap } = getState();
    return !swap.fetchError && ids.every((id) => accounts.lastSyncExecution[`${sender}-${id}`]);
  }

  async function fail(failure: string) {
    state.set({ stage: 'stale', failure });
    while (isOpen && !(await refresh())) await sleep(PAUSE);
    state.set({ stage: 'ready', failure });
  }

  function show(swapped: SwapOutcome) {
    if (swapped.outcome === 'refused') return fail(t('swap.error.sendingTransaction'));
    const { transaction } = swapped;
    dispatch(updateUIList({ family, transaction }, sender));
    if (swapped.outcome === 'taken') return onTaken(swapped.result);
    const { retry } = swapped;
    state.set({ stage: 'unanswered', failure: t(retry ? 'swap.error.noAnswer' : 'swap.error.unconfirmed'), retry });
  }

  async function run(pin: string, offer: Offer) {
    if (state.get().stage !== 'ready') return;
    state.set({ stage: 'running', failure: '' });
    try {
      await checkOffer(offer);
      show(await runSwap(pin, offer));
    } catch (error) {
      logError('swap_run_Transaction_Job', error);
      fail(error instanceof SwapStopped ? error.message : t('swap.error.swapProcess'));
    }
  }

  return {
    get: state.get,
    subscribe: state.subscribe,

    /** Answers the function that ends it. */
    open() {
      isOpen = true;
      return () => {
        isOpen = false;
      };
    },

    /** The PIN signs the offer as it is shown now. */
    confirm: (offer: Offer) => askBeforeAnother(offer, () => askPin((pin) => run(pin, offer))),

    async retry() {
      const { stage, retry } = state.get();
      if (stage !== 'unanswered' || !retry) return;
      state.set({ stage: 'running', failure: '' });
      show(await retry());
    },
  };
}
