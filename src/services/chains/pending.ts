/** What a transaction is from its broadcast until the history knows it, and how it gets there. */
import type { CoinId, SdkBuild, SdkTransaction } from '@wallet-sdk';
import { t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { walletSdk } from '@/wallet/sdk';
import {
  type ChainOptions,
  type SendParams,
  SwapStatus,
  type Transaction,
  TransactionStatus,
  TransactionType,
} from './types';

/** Hands a signed transaction to its network and answers its id. */
export async function handOver(signed: SdkTransaction): Promise<string> {
  const answer = await walletSdk.broadcast(signed.coin, signed);
  if (answer.outcome === 'taken') return answer.txID;
  if (answer.outcome === 'refused') throw answer.reason;
  // Nobody knows where it is: who reads only that it failed may pay twice.
  showAlert({ title: t('noAnswer.title'), message: t('noAnswer.message') });
  throw new Error('Nobody answered');
}

/** Signs what the wallet SDK built, and hands it over. */
export const signAndHandOver = async (pin: string, built: SdkBuild) =>
  handOver(await walletSdk.signTransaction(pin, built));

type Chosen = 'hash' | 'assetId' | 'assetName' | 'type' | 'amount' | 'toAddress' | 'family';

export const pendingRecord = (fields: Pick<Transaction, Chosen> & Partial<Transaction>): Transaction => ({
  block: null,
  status: TransactionStatus.UNCONFIRMED,
  fromAddress: '',
  confirmations: 0,
  timestamp: Date.now(),
  swap: null,
  smartContract: null,
  ...fields,
});

/** The record of a transfer; `options` are the family's own part of it. */
export function pendingTransfer(
  hash: string,
  family: CoinId,
  { from, to, token, swap }: SendParams,
  options: ChainOptions,
): Transaction {
  const timestamp = Date.now();
  const isToken = token.id !== String(family);
  return pendingRecord({
    hash,
    assetId: token.id,
    assetName: token.abbr || token.name,
    type: swap?.isSwap ? TransactionType.SWAP : isToken ? TransactionType.TRANSFER_ASSSET : TransactionType.TRANSFER,
    amount: Number(token.amount),
    fromAddress: from,
    toAddress: to,
    timestamp,
    family,
    swap: swap?.isSwap
      ? {
          status: SwapStatus.RUNNING,
          startedTime: timestamp,
          finishedTime: null,
          base: swap.base ?? ' ',
          quote: swap.quote ?? ' ',
          broadcastId: swap.broadcastId ?? '',
        }
      : null,
    ...options,
  });
}
