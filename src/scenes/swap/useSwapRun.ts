/** Runs a confirmed swap, once however often it is confirmed, and tells what became of it. */
import { useEffect, useRef, useState } from 'react';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { push } from '@/navigation/open';
import { sleep } from '@/services/staking/confirmations';
import { getSwapBaseQuoteInfo } from '@/services/swap/arithmetic';
import type { SwapOutcome } from '@/services/swap/exchange';
import { syncBalance } from '@/store/slices/accounts';
import { fetchSwapPrices } from '@/store/slices/swap';
import { updateUIList } from '@/store/slices/transactions';
import { store, useAppDispatch } from '@/store/store';
import type { SwapConfirmationProps } from './SwapConfirmation';
import { checkOffer, type Offer, runSwap, SwapStopped } from './swapRun';

/** "stale": it failed, and what is shown has to be read anew before the next one. */
type Stage = 'ready' | 'running' | 'stale' | 'unanswered';

const PAUSE = 5_000;

export function useSwapRun({ componentId, youPay, youGet }: SwapConfirmationProps, sender: string) {
  const dispatch = useAppDispatch();
  const [stage, setStage] = useState<Stage>('ready');
  const [failure, setFailure] = useState('');
  const [unanswered, setUnanswered] = useState<Extract<SwapOutcome, { outcome: 'unknown' }> | null>(null);
  /** Known at once, also between two presses. */
  const isBusy = useRef(false);
  const isOpen = useRef(true);
  useEffect(
    () => () => {
      isOpen.current = false;
    },
    [],
  );

  function begin() {
    if (isBusy.current) return false;
    isBusy.current = true;
    setStage('running');
    setFailure('');
    return true;
  }

  /** Balances and prices, anew. Answers whether they could be read. */
  async function refresh() {
    const { assetId, family } = youPay.selectedAsset;
    const ids = [...new Set([assetId, String(family)])];
    const pair = getSwapBaseQuoteInfo(youPay, youGet);
    await Promise.all([
      ...ids.map((id) => dispatch(syncBalance(sender, family, id, { forceUpdate: true }))),
      pair && dispatch(fetchSwapPrices(pair, youPay.amount)),
    ]);
    const { accounts, swap } = store.getState();
    return !swap.fetchError && ids.every((id) => accounts.lastSyncExecution[`${sender}-${id}`]);
  }

  async function fail(message: string) {
    isBusy.current = false;
    setFailure(message);
    setStage('stale');
    while (isOpen.current && !(await refresh())) await sleep(PAUSE);
    setStage('ready');
  }

  function show(swapped: SwapOutcome) {
    if (swapped.outcome === 'refused') return fail(t('swap.error.sendingTransaction'));
    const { transaction } = swapped;
    dispatch(updateUIList({ family: youPay.selectedAsset.family, transaction }, sender));
    if (swapped.outcome === 'taken') {
      return push(componentId, 'SwapFinishScreen', { result: swapped.result });
    }
    // Until the user leaves, nothing but the very same transfers can go out from here.
    isBusy.current = false;
    setUnanswered(swapped);
    setStage('unanswered');
    setFailure(t(swapped.retry ? 'swap.error.noAnswer' : 'swap.error.unconfirmed'));
  }

  return {
    isRunning: stage === 'running',
    isStale: stage === 'stale',
    isUnanswered: stage === 'unanswered',
    failure,
    /** Whoever could leave while it goes out would pay again. */
    canLeave: () => !isBusy.current,

    async run(pin: string, offer: Offer) {
      if (!begin()) return;
      try {
        await checkOffer(offer);
        show(await runSwap(pin, offer));
      } catch (error) {
        logError('swap_run_Transaction_Job', error);
        fail(error instanceof SwapStopped ? error.message : t('swap.error.swapProcess'));
      }
    },
    /** Not for a swap that can only be waited for. */
    canRetry: unanswered?.retry !== undefined,
    async retry() {
      if (unanswered?.retry && begin()) show(await unanswered.retry());
    },
  };
}
