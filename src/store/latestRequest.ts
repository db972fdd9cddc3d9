/**
 * Helps to ignore outdated balances, because responses may arrive in another order than the requests were sent. A
 * response is outdated if the response to a later request was stored before it.
 */
import type { CoinId } from '@wallet-sdk/coins';

/** The requests for a balance are numbered in the order in which they are sent. */
interface Requests {
  /** Number of the latest request. */
  sent: number;
  /** Number of the latest request whose response was stored. */
  stored: number;
}

const requestsByBalance = new Map<string, Requests>();

/** Call this before requesting a balance. */
export function startBalanceRequest(family: CoinId, address: string, assetId: string) {
  const key = `${family}-${address}-${assetId}`;
  const requests = requestsByBalance.get(key) ?? { sent: 0, stored: 0 };
  requestsByBalance.set(key, requests);
  const number = ++requests.sent;
  return {
    /** Returns whether this is still the latest request for the balance. */
    isLatest: () => number === requests.sent,
    /** Call this before storing the response. Returns false if the response is outdated and must not be stored. */
    accept() {
      if (number < requests.stored) return false;
      requests.stored = number;
      return true;
    },
  };
}
