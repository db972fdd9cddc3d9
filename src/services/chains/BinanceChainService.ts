/** The BNB Beacon Chain. Each address has a balance (there are no UTXOs), and payments can carry a memo. */
import type { NetworkAccount, SdkSendOptions } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import type { FeePriority } from '@/config/constants';
import { weiToNumber } from '@/utils/amounts';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';
import { payableAmount, TransferService } from './TransferService';
import { commonRow } from './transactionRows';
import type { ChainBalance, ChainOptions, FeeAnswer, SendParams, Transaction, TransactionRow } from './types';

/**
 * The type parameter also admits XRP, so the shared steps use `this.family` and `this.coin`. What
 * depends on the coin sits in small protected methods that a subclass can override.
 */
export class BinanceChainService extends TransferService<'bnb' | 'xrp'> {
  async balance(address: string, assetId: string): Promise<ChainBalance> {
    const account = await walletSdk.getNetworkAccount(this.family, address);
    const { id, name, abbr, precision } = this.coin;
    const common = { type: this.family, freeze: '0' } as const;
    if (assetId === id) return { ...common, id, name, abbr, precision, ...this.coinHolding(account) };
    const token = account.tokens[assetId];
    // `account.decimals` counts only if the address holds the token: "250" with 2 decimals gives
    // 2.5. Otherwise `token` is undefined and the coin's own precision is used.
    const decimals = (token && account.decimals) ?? precision;
    const balance = weiToNumber(token?.balance, decimals);
    return { ...common, id: assetId, balance, unconfirmedBalance: '0', precision: decimals };
  }

  protected coinHolding({ balance, unconfirmedBalance }: NetworkAccount): Pick<ChainBalance, 'balance'> {
    return this.holding(balance, unconfirmedBalance);
  }

  /**
   * Returns the same fee for every transfer and priority. Requests it only if none is stored, because the balance
   * screen keeps the stored fee up to date.
   */
  protected async estimateFee(): Promise<FeeAnswer> {
    // The refresh puts the fee into the store, so it has to be read again afterwards. If it is
    // still 0, the result is "0".
    if (!this.storedFee(undefined)) await statusStore.setEstimatedNetworkFee(this.ticker);
    // `toFixed` without an argument writes small fees in full, not as 1e-8.
    return new BigNumber(this.storedFee(undefined)).toFixed();
  }

  protected transferRequest(params: SendParams, priority?: FeePriority) {
    const { id: tokenID, amount } = params.token;
    const isCoin = tokenID === this.coin.id;
    // The coin's fee comes out of the same balance, so sending 1 of 1 BNB with a fee of 0.001
    // requests 0.999. A token's amount stays as it is.
    return this.request(params, priority, isCoin ? payableAmount(params).amount : amount, {
      ...this.sendOptions(params),
      ...(!isCoin && { tokenID }),
    });
  }

  protected sendOptions({ memoCode = '' }: SendParams): SdkSendOptions {
    return { memo: memoCode };
  }

  protected pendingOptions({ memoCode = '' }: SendParams): ChainOptions {
    // The memo goes where `paidWith` looks for it, so the row of a pending transfer can show it.
    return { bnb: { type: '', memo: memoCode, fees: null, code: 0 } };
  }

  protected toRow(record: Transaction, address: string): TransactionRow {
    const { fee, memo } = this.paidWith(record);
    return {
      ...commonRow(record, address, this.coin.precision),
      fees: { networkFee: this.feeText(fee) },
      memoCode: String(memo ?? ''),
    };
  }

  /**
   * Both values are undefined for a record without a `bnb` part. `toRow` then shows an empty memo.
   */
  protected paidWith({ bnb }: Transaction) {
    return { fee: bnb?.fees, memo: bnb?.memo };
  }
}
