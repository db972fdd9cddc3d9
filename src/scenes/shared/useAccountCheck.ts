import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { findOpeningAmount } from '@/services/chains/accountOpening';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';

/** Whether the account at one address exists yet, and if not, how much the first payment must be. */
interface Check {
  address: string;
  /** Number of the attempt that found this out. After `checkAgain`, the results of earlier attempts are ignored. */
  attempt: number;
  /**
   * Minimum amount of the first payment to this address; "0" if the account exists. Undefined if the wallet couldn't
   * find out whether the account exists.
   */
  openingAmount?: string;
}

/** Returns the alert to show before `amount` is sent to this address, or `CLOSED` if no alert is needed. */
function alertFor(openingAmount: string | undefined, amount: string): AlertType {
  if (openingAmount === undefined) return ALERT_TYPES.FETCH_ERROR;
  return new BigNumber(amount || 0).lt(openingAmount) ? ALERT_TYPES.UNITIALIZED_ACCOUNT : ALERT_TYPES.CLOSED;
}

/**
 * On the XRP Ledger, an address only becomes an account when it receives a minimum amount. The ledger refuses a smaller
 * first payment, so a swap or purchase would never arrive. Calls `showAlert` with an alert if `amount` is too small, or
 * if the wallet couldn't find out whether the account exists.
 */
export function useAccountCheck(
  family: CoinId,
  address: string | null,
  amount: string,
  showAlert: (alert: AlertType) => void,
) {
  const [check, setCheck] = useState<Check>();
  const [attempt, setAttempt] = useState(0);
  const isNeeded = Boolean(address) && new BigNumber(amount).lt(XRP_RESERVED_BALANCE);
  const known = check?.address === address && check.attempt === attempt ? check : undefined;
  const showResult = useEffectEvent((openingAmount?: string) => showAlert(alertFor(openingAmount, amount)));
  const isKnown = useEffectEvent(() => known?.openingAmount !== undefined);

  useEffect(() => {
    if (!address || !isNeeded || isKnown()) return;
    let isLatest = true;
    const finish = (openingAmount?: string) => {
      if (!isLatest) return;
      setCheck({ address, attempt, openingAmount });
      showResult(openingAmount);
    };
    void findOpeningAmount(family, address).then(finish, () => finish());
    return () => {
      isLatest = false;
    };
  }, [family, address, isNeeded, attempt]);

  return {
    isChecking: isNeeded && known === undefined,
    alert: isNeeded && known ? alertFor(known.openingAmount, amount) : ALERT_TYPES.CLOSED,
    openingAmount: known?.openingAmount ?? '0',
    checkAgain: () => setAttempt(attempt + 1),
  };
}
