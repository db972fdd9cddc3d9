/** Waits until a TRON transaction is in a block. */
import { setting } from '@/config/settings';
import { sleep } from '@/utils/time';
import { askTronNode } from '../api/tronNode';

const PAUSE = 500;
const ATTEMPTS = 101;
/** So many may fail in a row: what was handed over goes its way, whatever the phone's connection does. */
const FAILURES = 10;
const TIME_LIMIT = 5_000;

export interface TransactionInfo {
  id?: string;
  blockNumber?: number;
  /** `result` is SUCCESS, or why a contract call failed. */
  receipt?: { result?: string };
}

/** Empty until the transaction is in a block. @public */
export const getTransactionInfo = (id: string) =>
  askTronNode<TransactionInfo>(`${setting('PELORA_GRPC')}/gettransactioninfobyid`, {
    body: { value: id },
    timeLimit: TIME_LIMIT,
  });

/** Nothing when the node didn't get to know the transaction in time, which says nothing about its fate. */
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

/** How a contract call ended. */
export async function waitForOutcome(id: string): Promise<'succeeded' | 'failed' | 'unknown'> {
  const info = await waitForInfo(id, ({ receipt }) => receipt !== undefined);
  if (!info) return 'unknown';
  return info.receipt?.result === 'SUCCESS' ? 'succeeded' : 'failed';
}

/** @public */
export const waitForTxConfirmation = async (id: string) => (await waitForOutcome(id)) === 'succeeded';

export const waitForFreezeConfirmation = async (id: string) =>
  (await waitForInfo(id, ({ blockNumber }) => Boolean(blockNumber))) !== undefined;
