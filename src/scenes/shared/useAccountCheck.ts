import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { findOpeningAmount } from '@/services/chains/accountOpening';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';

/** Of one address; what is known of another one counts for nothing. */
interface Check {
  address: string;
  /** What it must get to become an account; nothing when nobody can tell. */
  openingAmount?: string;
}

/** What the user has to know about an address that gets so much; closed when it can take it. */
function alertFor({ openingAmount }: Check, amount: string): AlertType {
  if (openingAmount === undefined) return ALERT_TYPES.FETCH_ERROR;
  return new BigNumber(amount || 0).lt(openingAmount) ? ALERT_TYPES.UNITIALIZED_ACCOUNT : ALERT_TYPES.CLOSED;
}

/**
 * Some accounts exist only once they hold enough: a small amount sent to a new one would be lost. Shows the alert that says
 * so, or that nobody can tell.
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
  const known = check?.address === address ? check : undefined;
  const tell = useEffectEvent((result: Check) => showAlert(alertFor(result, amount)));
  const isKnown = useEffectEvent(() => known?.openingAmount !== undefined);

  useEffect(() => {
    if (!address || !isNeeded || isKnown()) return;
    let isLatest = true;
    const finish = (openingAmount?: string) => {
      if (!isLatest) return;
      setCheck({ address, openingAmount });
      tell({ address, openingAmount });
    };
    findOpeningAmount(family, address).then(finish, () => finish());
    return () => {
      isLatest = false;
    };
  }, [family, address, isNeeded, attempt]);

  return {
    isChecking: isNeeded && known === undefined,
    alert: isNeeded && known ? alertFor(known, amount) : ALERT_TYPES.CLOSED,
    openingAmount: known?.openingAmount ?? '0',
    checkAgain() {
      setCheck(undefined);
      setAttempt(attempt + 1);
    },
  };
}
