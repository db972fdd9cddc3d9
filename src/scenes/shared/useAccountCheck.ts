import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { ChainService } from '@/services/chains/ChainService';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';

/** Of one address; what is known of another one counts for nothing. */
interface Check {
  address: string;
  /** What the user has to know about it; closed when the account is in use. */
  alert: AlertType;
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
  const known = check?.address === address ? check?.alert : undefined;
  const tell = useEffectEvent(showAlert);
  const isToldAlready = useEffectEvent(() => known !== undefined && known !== ALERT_TYPES.FETCH_ERROR);

  useEffect(() => {
    if (!address || !isNeeded || isToldAlready()) return;
    let isLatest = true;
    const finish = (alert: AlertType) => {
      if (!isLatest) return;
      setCheck({ address, alert });
      tell(alert);
    };
    new ChainService(family).isAccountInitialized(address).then(
      (isActive) => finish(isActive ? ALERT_TYPES.CLOSED : ALERT_TYPES.UNITIALIZED_ACCOUNT),
      () => finish(ALERT_TYPES.FETCH_ERROR),
    );
    return () => {
      isLatest = false;
    };
  }, [family, address, isNeeded, attempt]);

  return {
    isChecking: isNeeded && known === undefined,
    alert: isNeeded && known ? known : ALERT_TYPES.CLOSED,
    checkAgain() {
      setCheck(undefined);
      setAttempt(attempt + 1);
    },
  };
}
