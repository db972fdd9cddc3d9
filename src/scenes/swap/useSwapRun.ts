/** Runs a confirmed swap, once however often it is confirmed, and tells what became of it. */
import { useRef, useState } from 'react';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { push } from '@/navigation/open';
import { updateUIList } from '@/store/slices/transactions';
import { useAppDispatch } from '@/store/store';
import { transactionStore } from '@/store/transactionStore';
import { HttpError } from '@/utils/http';
import type { SwapConfirmationProps } from './SwapConfirmation';
import { checkOffer, type HandOver, type Offer, SwapStopped, signOffer } from './swapRun';

/** `refresh` brings the prices up to date when the exchange no longer offers what was shown. */
export function useSwapRun({ componentId, youPay }: SwapConfirmationProps, sender: string, refresh: () => void) {
  const dispatch = useAppDispatch();
  const [isRunning, setRunning] = useState(false);
  const [failure, setFailure] = useState('');
  /** Signed and handed over, but nobody said what became of it. */
  const [unanswered, setUnanswered] = useState<HandOver | null>(null);
  /** Known at once, also between two presses. */
  const isBusy = useRef(false);

  function begin() {
    if (isBusy.current) return false;
    isBusy.current = true;
    setRunning(true);
    setFailure('');
    return true;
  }
  function stop(message: string) {
    isBusy.current = false;
    setRunning(false);
    setFailure(message);
  }

  async function handOver(swapping: HandOver) {
    try {
      const result = await swapping.run();
      if (!result.broadcastId && !result.hash) {
        setUnanswered(swapping.canRepeat ? swapping : null);
        return stop(t('swap.error.hashNotFound'));
      }
      try {
        const transaction = swapping.toRecord(result);
        transactionStore.save(transaction);
        dispatch(updateUIList({ family: youPay.selectedAsset.family, transaction }, sender));
      } catch (error) {
        // It is out, whatever happens to its record.
        logError('pe_save_transaction_and_update_ui', error);
      }
      push(componentId, 'SwapFinishScreen', { result });
    } catch (error) {
      logError('swap_call_Evaluation_Machine', error);
      const isRefused = error instanceof Error && error.cause instanceof HttpError && error.cause.status < 500;
      setUnanswered(isRefused ? null : swapping);
      stop(t(isRefused ? 'swap.error.sendingTransaction' : 'swap.error.noAnswer'));
    }
  }

  return {
    isRunning,
    failure,
    isUnanswered: unanswered !== null,
    /** Whoever could leave while it goes out would pay again. */
    canLeave: () => !isBusy.current,

    async run(pin: string, offer: Offer) {
      if (!begin()) return;
      let swapping: HandOver;
      try {
        await checkOffer(offer);
        swapping = await signOffer(pin, offer);
      } catch (error) {
        logError('swap_run_Transaction_Job', error);
        refresh();
        return stop(error instanceof SwapStopped ? error.message : t('swap.error.swapProcess'));
      }
      await handOver(swapping);
    },
    retry() {
      if (unanswered && begin()) handOver(unanswered);
    },
  };
}
