/**
 * Converts transactions from the sandbox's chains to the format of the wallet's back end. Amounts are in coins there,
 * not in base units, and a field such as `trx` or `eth` contains details of the chain.
 */
import { formatUnits } from 'ethers';
import type { HistoryTransaction } from '../../src/services/api/ApiClient.ts';
import { type SwapRecord, TransactionStatus, TransactionType } from '../../src/services/chains/types.ts';
import type { Ticker } from '../../wallet-sdk/coins.ts';
import type { ChainRecord, HistoryPage } from '../chains/index.ts';
import { DECIMALS } from '../chains/tokens.ts';
import { findAsset } from '../market/assets.ts';

/**
 * By the `kind` of a chain's record. `toTransaction` uses this table only for records that are
 * neither a swap nor about a token.
 */
const TYPES = {
  transfer: TransactionType.TRANSFER,
  vote: TransactionType.VOTE,
  freeze: TransactionType.FREEZE,
  unfreeze: TransactionType.UNFREEZE,
  rewards: TransactionType.REWARDS_WITHDRAW,
  contract: TransactionType.SMART_CONTRACT,
};
const FREEZE_DAYS = 3;
const RESOURCES = { BANDWIDTH: 1, ENERGY: 2 } as const;

/**
 * Returns an object with a single field, named after the kind of chain, which `toTransaction`
 * spreads into its result.
 */
function partOf(coin: Ticker, record: ChainRecord): Partial<HistoryTransaction> {
  const { memo = '', gas, resources, resource, votes } = record;
  // Fees are paid in the chain's own coin, even if a token is moved, so the coin's decimals apply:
  // with 6 decimals, 1,100,000 becomes 1.1.
  const fee = Number(formatUnits(record.fee, DECIMALS[coin]));
  if (coin === 'XRP') return { xrp: { type: 'Payment', tag: memo, fee } };
  if (coin === 'BNB') return { bnb: { type: 'TRANSFER', memo, fees: fee, code: 0 } };
  if (coin === 'TRX') {
    return {
      trx: {
        bandwidth: resources?.bandwidth ?? 0,
        energyUsed: resources?.energy ?? 0,
        trxBurned: fee,
        voteList: votes?.map(({ address, count }) => ({ voteAddress: address, amount: count })),
        freeze: resource ? { days: FREEZE_DAYS, resourceType: RESOURCES[resource] } : null,
      },
    };
  }
  // XRP, BNB and TRX have returned by now. Of the rest, records without gas share the field `btc`,
  // whichever coin it is.
  if (!gas) return { btc: { fee } };
  const { nonce, limit, used, price } = gas;
  // The gas price changes from wei to gwei: 20,000,000,000 becomes 20.
  const options = { nonce, gasLimit: Number(limit), gasUsed: Number(used), gasPrice: Number(price) / 1e9, fee };
  return coin === 'ETH' ? { eth: options } : { bsc: options };
}

/**
 * Describes a contract call. The parameter types are read from the method's signature, such as
 * "approve(address,uint256)".
 */
function describeCall({ kind, call, failed }: ChainRecord): HistoryTransaction['smartContract'] {
  if (kind !== 'contract' || !call) return null;
  // Takes each word before a comma or a closing bracket. "approve(address,uint256)" gives
  // "address" and "uint256", but not "approve", which an opening bracket follows. A method without
  // parameters matches nothing and gives an empty list.
  const types = call.method.match(/[\w[\]]+(?=[,)])/g) ?? [];
  return {
    result: failed ? 'REVERT' : 'SUCCESS',
    functionCalled: call.method,
    params: call.values.map((value, index) => ({ paramName: types[index] ?? '', value })),
  };
}

/**
 * A swap takes precedence over a token, and a token over the record's kind, when the type is
 * chosen.
 */
export function toTransaction(
  coin: Ticker,
  record: HistoryPage['records'][number],
  swap: SwapRecord | null = null,
): HistoryTransaction {
  const { hash, kind, token, amount, from, to, time, block, confirmations, failed } = record;
  const { SUCCEED, UNCONFIRMED, FAILED } = TransactionStatus;
  // Without confirmations the block is null and the status is unconfirmed, unless the transaction
  // failed, which is checked first.
  const isMined = confirmations > 0;
  // Belongs to what is moved, not to the fee. Votes are counted in whole numbers, so their amount
  // isn't divided by it.
  const precision = token?.decimals ?? DECIMALS[coin];
  return {
    hash,
    assetId: token?.id ?? coin,
    assetName: token?.symbol ?? findAsset(coin, coin)?.symbol ?? coin,
    type: swap ? TransactionType.SWAP : token ? TransactionType.TRANSFER_ASSSET : TYPES[kind],
    block: isMined ? block : null,
    amount: kind === 'vote' ? Number(amount) : Number(formatUnits(amount, precision)),
    status: failed ? FAILED : isMined ? SUCCEED : UNCONFIRMED,
    toAddress: to.join(),
    fromAddress: from.join(),
    timestamp: time,
    confirmations,
    precision,
    smartContract: describeCall(record),
    swap,
    ...partOf(coin, record),
  };
}
