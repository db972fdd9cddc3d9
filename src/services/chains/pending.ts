/**
 * Builds the history records of transactions that were just signed. They are replaced when the chain's own history
 * contains the transaction.
 */
import type { SdkTransaction } from '@wallet-sdk';
import { COIN, type CoinId, isEvm } from '@wallet-sdk/coins';
import {
  type ChainOptions,
  type GasOptions,
  type SendParams,
  SwapStatus,
  type Transaction,
  TransactionStatus,
  TransactionType,
  type TrxOptions,
} from './types';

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

/**
 * The resources and fees of a new TRON transaction. They are unknown until the chain's history contains the
 * transaction.
 */
export const NO_COSTS: TrxOptions = { freeze: null, bandwidth: 0, energyUsed: 0, trxBurned: 0 };

const GWEI_DECIMALS = 9;

/** The names of the fields in which the records of a chain store nonce and gas. */
const GAS_NAMES = { [COIN.ETH]: 'eth', [COIN.BSC]: 'bsc' } as const satisfies Record<CoinId<'evm'>, keyof Transaction>;

export const gasName = (family: CoinId<'evm'>) => GAS_NAMES[family];

export const gasOf = (record: Transaction) => (isEvm(record.family) ? record[gasName(record.family)] : null);

/**
 * ETH and BSC only: returns the nonce and gas of a signed transaction. The user can later replace the transaction with
 * one that pays more, which needs these values.
 */
export function pendingGas({ specific }: SdkTransaction): GasOptions {
  const numberOf = (value: unknown) => (value === undefined ? null : Number(value));
  const gasPrice = specific?.gasPrice === undefined ? null : Number(specific.gasPrice) / 10 ** GWEI_DECIMALS;
  return {
    nonce: numberOf(specific?.nonce),
    gasLimit: numberOf(specific?.gasLimit),
    gasPrice,
    gasUsed: null,
    fee: null,
  };
}

/** Returns the history record of a new transfer. `options` contains the fields that only records of its chain have. */
export function pendingTransfer(
  hash: string,
  family: CoinId,
  { from, to, token, willReceive, swap }: SendParams,
  options: ChainOptions,
): Transaction {
  const timestamp = Date.now();
  const isToken = token.id !== String(family);
  return pendingRecord({
    hash,
    assetId: token.id,
    assetName: token.abbr || token.name,
    type: swap?.isSwap ? TransactionType.SWAP : isToken ? TransactionType.TRANSFER_ASSSET : TransactionType.TRANSFER,
    // If the whole balance is sent, the fee is subtracted from `token.amount`, so less arrives.
    amount: Number(willReceive ?? token.amount),
    precision: token.precision,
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
