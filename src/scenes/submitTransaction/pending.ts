/**
 * Creates the history record for a transaction of the screen `SubmitTransaction`. The history shows this record until
 * the chain returns the mined transaction.
 */
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { ONE_TRX } from '@/config/constants';
import type { TransactionDetails } from '@/services/api/tronTransaction';
import { NO_COSTS, pendingRecord } from '@/services/chains/pending';
import { type Transaction, TransactionType } from '@/services/chains/types';
import type { SelectedAsset } from '@/store/slices/assetControl';

/**
 * Takes the sender, the receiver and the votes from the transaction, but the asset's id and name
 * from the wallet's selected asset. Missing fields become empty strings or an empty vote list.
 */
export function pendingOf(
  hash: string,
  details: TransactionDetails,
  tokenAmount: number,
  asset: SelectedAsset,
): Transaction {
  const { contractType: type, ownerAddress = '', toAddress = '', votesList = [] } = details;
  return pendingRecord({
    hash,
    type: type as TransactionType,
    toAddress,
    fromAddress: ownerAddress,
    family: COIN.TRX,
    assetId: asset.get('id') ?? '',
    assetName: asset.get('abbr') || asset.get('name') || '',
    amount: amountOf(details, tokenAmount, asset),
    trx: {
      ...NO_COSTS,
      voteList: votesList.map(({ voteAddress, voteCount }) => ({ voteAddress, amount: voteCount })),
    },
  });
}

/**
 * Returns the amount in whole units, not in the chain's smallest ones, or the number of votes.
 */
function amountOf(details: TransactionDetails, tokenAmount: number, asset: SelectedAsset): number {
  const { contractType, amount = 0, frozenBalance = 0, votesList = [] } = details;
  switch (contractType) {
    case TransactionType.FREEZE:
      return frozenBalance / ONE_TRX;
    case TransactionType.UNFREEZE:
    case TransactionType.REWARDS_WITHDRAW:
      // The transaction itself doesn't contain this amount, so the caller's value is used as it
      // is.
      return tokenAmount;
    case TransactionType.VOTE:
      return votesList.reduce((sum, { voteCount }) => sum + Number(voteCount), 0);
    case TransactionType.TRANSFER_ASSSET:
      // Uses the precision of the selected asset: 2500 with a precision of 2 is recorded as 25.
      // Without a precision, the raw amount stays.
      return new BigNumber(amount).shiftedBy(-(asset.get('precision') ?? 0)).toNumber();
    default:
      // All other types count as TRX, and a missing amount gives 0.
      return amount / ONE_TRX;
  }
}
