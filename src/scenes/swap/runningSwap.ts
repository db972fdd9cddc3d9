/**
 * Shows a warning if the user starts the same swap again while an earlier one may still be running. The user may have
 * forgotten the first swap, or may never have seen its outcome, and would pay twice.
 */

import { t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { isSwapOverdue } from '@/services/chains/swapTimeout';
import { SwapStatus, TransactionStatus } from '@/services/chains/types';
import { showBalance } from '@/store/openers';
import { transactionStore } from '@/store/transactionStore';
import { formatNumber } from '@/utils/amounts';
import { type Offer, pairOf } from './swapRun';

function findRunningSwap(offer: Offer) {
  const { base, quote } = pairOf(offer);
  const { records } = transactionStore.findBy(
    'status == $0 AND fromAddress CONTAINS[c] $1 AND family == $2',
    TransactionStatus.UNCONFIRMED,
    offer.sender,
    offer.youPay.selectedAsset.family,
  );
  return records.find(
    (record) =>
      record.swap?.status === SwapStatus.RUNNING &&
      record.swap.base === base &&
      record.swap.quote === quote &&
      !isSwapOverdue(record, record.confirmations > 0),
  );
}

export function warnIfAlreadyRunning(offer: Offer, onContinue: () => void) {
  const running = findRunningSwap(offer);
  if (!running) return onContinue();
  const { base, quote } = pairOf(offer);
  const amount = formatNumber(running.amount ?? 0, false, offer.youPay.selectedAsset.precision);
  showAlert({
    title: t('swap.open.title'),
    message: t('swap.open.message', { amount, base, quote }),
    buttons: [
      { text: t('swap.open.history'), onPress: showBalance },
      { text: t('swap.open.goOn'), onPress: onContinue },
    ],
    cancelable: true,
  });
}
