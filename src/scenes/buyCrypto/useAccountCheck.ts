import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { ChainService } from '@/services/chains/ChainService';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';

/** Of one address; what is known of another one counts for nothing. */
interface Check {
  address: string;
  outcome: 'active' | 'inactive' | 'failed';
}

/**
 * Some accounts exist only once they hold enough: a small amount sent to a new one would be lost. Tells it by the alert that
 * goes with it.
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
  const tell = useEffectEvent(showAlert);

  useEffect(() => {
    if (!address || !isNeeded) return;
    let isLatest = true;
    const finish = (outcome: Check['outcome'], alert: AlertType) => {
      if (!isLatest) return;
      setCheck({ address, outcome });
      tell(alert);
    };
    new ChainService(family).isAccountInitialized(address).then(
      (isActive) =>
        isActive ? finish('active', ALERT_TYPES.CLOSED) : finish('inactive', ALERT_TYPES.UNITIALIZED_ACCOUNT),
      () => finish('failed', ALERT_TYPES.FETCH_ERROR),
    );
    return () => {
      isLatest = false;
    };
  }, [family, address, isNeeded, attempt]);

  const outcome = isNeeded ? (check?.address === address ? check?.outcome : undefined) : 'active';
  return {
    isChecking: outcome === undefined,
    isInitialized: outcome === 'active',
    /** It is known to be inactive, or nobody could tell. */
    isRefused: outcome === 'inactive' || outcome === 'failed',
    checkAgain() {
      setCheck(undefined);
      setAttempt(attempt + 1);
    },
  };
}
