/** Waits until a TRON transaction is mined. */
import { setting } from '@/config/settings';
import { sleep } from '@/utils/time';
import { askTronNode } from '../api/tronNode';

const PAUSE = 500;
const ATTEMPTS = 101;
/**
 * The wait ends with an error after this many failed requests in a row. Fewer failures are ignored, because a
 * transaction that was broadcast is mined even if the phone is offline for a moment.
 */
const FAILURES = 10;
const TIME_LIMIT = 5_000;

export interface TransactionInfo {
  id?: string;
  blockNumber?: number;
  /** `result` is "SUCCESS", or the reason why a contract call failed. */
  receipt?: { result?: string };
}

/** Resolves with an empty object until the transaction is mined. @public */
export const getTransactionInfo = (id: string) =>
  askTronNode<TransactionInfo>(`${setting('PELORA_GRPC')}/gettransactioninfobyid`, {
    body: { value: id },
    timeLimit: TIME_LIMIT,
  });

/**
 * Resolves with undefined if the node doesn't have the transaction in time. Then the outcome is unknown, because the
 * transaction may still be mined.
 */
async function waitForInfo(id: string, isComplete: (info: TransactionInfo) => boolean) {
  let failures = 0;
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    try {
      const info = await getTransactionInfo(id);
      if (info.id && isComplete(info)) return info;
      failures = 0;
    } catch (error) {
      if (++failures === FAILURES) throw error;
    }
    await sleep(PAUSE);
  }
  return undefined;
}

/**
 * Waits until a contract call is mined and returns its outcome. "unknown" means that the call wasn't mined in time, but
 * may still be.
 */
export async function waitForOutcome(id: string): Promise<'succeeded' | 'failed' | 'unknown'> {
  const info = await waitForInfo(id, ({ receipt }) => receipt !== undefined);
  if (!info) return 'unknown';
  return info.receipt?.result === 'SUCCESS' ? 'succeeded' : 'failed';
}

/** @public */
export const waitForTxConfirmation = async (id: string) => (await waitForOutcome(id)) === 'succeeded';

export const waitForFreezeConfirmation = async (id: string) =>
  (await waitForInfo(id, ({ blockNumber }) => Boolean(blockNumber))) !== undefined;
