/** BTC, LTC, DGB, DOGE, DASH and BCH. */
import type { SdkTransaction } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { FEES_PRIORITY, type FeePriority, OPTIMIZE_FEE_INPUTS } from '@/config/constants';
import { satoshiToNumber } from '@/utils/amounts';
import { removeBCHPrefix } from '@/utils/texts';
import { walletSdk } from '@/wallet/sdk';
import { ERROR_TYPES, OperationError } from './errors';
import { minByteFee } from './sendRules';
import { payableAmount, TransferService } from './TransferService';
import { commonRow, withNames } from './transactionRows';
import type { ChainBalance, FeeAnswer, SendParams, Transaction, TransactionRow } from './types';

const TRANSFER = { optimize: OPTIMIZE_FEE_INPUTS, noDust: true };
const SEND_ALL = { sendAll: true };

/**
 * Removes the prefix `bitcoincash:` from a comma-separated list of addresses. The wallet stores, shows and compares BCH
 * addresses without it.
 * @public
 */
export const parseFromToBCH = (addresses: string) => addresses.split(',').map(removeBCHPrefix).join(',');

export class UtxoService extends TransferService<'utxo'> {
  async balance(address: string): Promise<ChainBalance> {
    const { balance, unconfirmedBalance } = await walletSdk.getNetworkAccount(this.family, address);
    const { id, name, abbr } = this.coin;
    return { id, name, abbr, type: this.family, freeze: '0', ...this.holding(balance, unconfirmedBalance) };
  }

  /** Returns the fee rate in base units per byte. */
  private feeRate(params: SendParams, priority?: FeePriority) {
    const isCustom = priority === FEES_PRIORITY.CUSTOM;
    const rate = isCustom ? params.customFee?.satsPerByte?.value : this.storedFee(priority, params);
    if (!(Number(rate) > 0)) throw new OperationError(ERROR_TYPES.CALC_FEE);
    // An estimate may be lower than the minimum at which nodes relay transactions.
    return isCustom ? Number(rate) : Math.max(Number(rate), minByteFee(this.family));
  }

  protected async estimateFee(params: SendParams, priority: FeePriority): Promise<FeeAnswer> {
    await this.refreshFees(params, priority);
    const { amount, value } = params.token;
    const satsPerBytes = this.feeRate(params, priority);
    const tryOut = (form: object) => walletSdk.send(this.request(params, priority, amount, { satsPerBytes, ...form }));

    const answer = await tryOut({ sendAll: false, ...TRANSFER });
    if (answer.success || !answer.sendAll) return this.readFee(answer);
    const ofAll = await tryOut(SEND_ALL);
    const fee = this.readFee(ofAll);
    // If the balance covers the amount and the fee, the transfer can only have failed because part of the balance isn't
    // confirmed yet.
    if (typeof fee === 'string' && new BigNumber(amount).plus(fee).lte(value)) {
      throw new OperationError(ERROR_TYPES.PENDING_TRANSACTIONS);
    }
    // If the whole balance is sent, UTXOs that are worth less than the fee for spending them stay behind. Their value
    // is added to the fee that the user sees, so that this fee and the amount received add up to the balance.
    const arriving = ofAll.specific?.amount;
    if (!arriving || typeof fee !== 'string') return fee;
    // If coins have just arrived, `value` is too low, and the difference may be less than the fee.
    return BigNumber.max(new BigNumber(value).minus(satoshiToNumber(arriving)), fee).toFixed();
  }

  protected transferRequest(params: SendParams, priority?: FeePriority) {
    const { amount, isAll } = payableAmount(params);
    const satsPerBytes = this.feeRate(params, priority);
    return this.request(params, priority, amount, { satsPerBytes, ...(isAll ? SEND_ALL : TRANSFER) });
  }

  protected pendingOptions() {
    return { btc: { fee: null } };
  }

  protected override describe(hash: string, params: SendParams, signed: SdkTransaction): Transaction {
    const { from, to } = params;
    return super.describe(hash, { ...params, from: removeBCHPrefix(from), to: removeBCHPrefix(to) }, signed);
  }

  protected toRow(record: Transaction, address: string): TransactionRow {
    const fromAddress = parseFromToBCH(record.fromAddress);
    const toAddress = parseFromToBCH(record.toAddress);
    const row = commonRow({ ...record, fromAddress, toAddress }, address, this.coin.precision);
    return withNames({ ...row, fees: { networkFee: this.feeText(record.btc?.fee) } }, this.family);
  }
}
