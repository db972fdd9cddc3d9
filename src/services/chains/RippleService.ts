/**
 * The XRP Ledger. Transfers work as on the BNB Beacon Chain. In addition, an address only becomes an account when it
 * holds the ledger's reserve, and the reserve can't be spent.
 */
import type { NetworkAccount, SdkSendOptions } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import type { FeePriority } from '@/config/constants';
import { weiToNumber } from '@/utils/amounts';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';
import { BinanceChainService } from './BinanceChainService';
import type { ChainOptions, FeeAnswer, SendParams, Transaction } from './types';

/** The fee for a transfer while the ledger isn't busy, in XRP. Used if the current fee is unknown. */
const BASE_FEE = '0.00001';
const orBaseFee = (fee: BigNumber.Value = 0) => (new BigNumber(fee).gt(0) ? new BigNumber(fee).toFixed() : BASE_FEE);

export class RippleService extends BinanceChainService {
  protected override coinHolding({ balance, unconfirmedBalance, specific }: NetworkAccount) {
    const { precision } = this.coin;
    // An account may hold less than its reserve. Then the whole balance is reserved.
    const reserved = BigNumber.min(specific?.reserve_balance ?? 0, balance);
    return {
      balance: weiToNumber(new BigNumber(balance).minus(reserved), precision),
      unconfirmedBalance: weiToNumber(unconfirmedBalance, precision),
      reservedBalance: weiToNumber(reserved, precision),
    };
  }

  protected override async estimateFee(): Promise<FeeAnswer> {
    await statusStore.setEstimatedNetworkFee(this.ticker);
    return orBaseFee(this.storedFee(undefined));
  }

  protected override transferRequest(params: SendParams, priority?: FeePriority) {
    return super.transferRequest({ ...params, estimatedFee: orBaseFee(params.estimatedFee) }, priority);
  }

  protected override sendOptions({ estimatedFee = BASE_FEE, memoCode }: SendParams): SdkSendOptions {
    const drops = new BigNumber(estimatedFee).shiftedBy(this.coin.precision);
    return { fee: drops.integerValue(BigNumber.ROUND_CEIL).toNumber(), ...(memoCode && { tag: memoCode }) };
  }

  protected override pendingOptions({ memoCode = '' }: SendParams): ChainOptions {
    return { xrp: { type: '', fee: null, tag: memoCode } };
  }

  protected override paidWith({ xrp }: Transaction) {
    return { fee: xrp?.fee, memo: xrp?.tag };
  }

  override async isAccountInitialized(address: string): Promise<boolean> {
    try {
      return (await walletSdk.getNetworkAccount(this.family, address)).specific?.Active ?? false;
    } catch (error) {
      this.log('is_account_initialized', error);
      throw error;
    }
  }
}
