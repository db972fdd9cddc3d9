/**
 * ETH and BSC. Transfers of coins and tokens pay for gas. A pending transfer can be replaced with another one that has
 * the same nonce.
 */
import type { SdkTransaction } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { profileOf } from '@/config/coins';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { validateId } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { fetchEvmAccount, getUnconfirmedBalance } from '../api/evmIndexer';
import { readHolding } from '../api/holdings';
import { ERROR_TYPES, OperationError } from './errors';
import { gasName, gasOf, pendingGas } from './pending';
import { payableAmount, TransferService } from './TransferService';
import { amountOrNothing, commonRow } from './transactionRows';
import type { ChainBalance, ChainOptions, FeeAnswer, SendParams, Transaction, TransactionRow } from './types';

/**
 * Fee levels and custom gas prices are in gwei, but the request needs wei. A price of 1.5 gwei is
 * shifted by nine places to 1500000000 wei.
 */
const GWEI_DECIMALS = 9;
const GAS_OF_TRANSFER = '21000';
const GAS_OF_TOKEN_TRANSFER = '90000';

/**
 * Returns the nonce of the pending transaction that this transfer replaces. Returns an empty text for a new transfer.
 */
const nonceOf = ({ customFee }: SendParams) => String(customFee?.nonce?.value ?? '');

export class EthereumService extends TransferService<'evm'> {
  /**
   * The id of the chain's own coin selects the account balance; other ids are looked up among the
   * account's tokens. A token that the account doesn't hold gives a balance of 0 without id, name
   * or precision, so callers can't rely on these fields.
   */
  async balance(address: string, assetId: string): Promise<ChainBalance> {
    const { id, name, abbr } = this.coin;
    const account = await fetchEvmAccount(this.family, address);
    const pending = getUnconfirmedBalance(address, assetId, account.transactions);
    const common = { type: this.family, freeze: '0' } as const;
    const { tokenFlag: flag } = profileOf(this.family);
    if (assetId === id) return { ...common, id, name, abbr, [flag]: false, ...this.holding(account.balance, pending) };

    const token = account.tokens?.find(({ contract }) => validateId(contract, assetId));
    if (!token) return { ...common, balance: '0', unconfirmedBalance: '0' };
    const held = readHolding(this.family, assetId, token);
    // The token's own decimals go to `holding`, which would otherwise use the coin's precision. A
    // confirmed 1000 with -300 pending is shown as 700 base units, but with +300 pending it stays
    // 1000.
    return {
      ...common,
      id: token.contract.toLowerCase(),
      name: token.name ?? '',
      abbr: token.symbol ?? '',
      [flag]: flag === `is${token.type}`,
      ...this.holding(held.balance, pending, held.decimals),
    };
  }

  private isToken({ token }: SendParams) {
    return token.id !== this.coin.id;
  }

  private options(params: SendParams, priority?: FeePriority) {
    const isCustom = priority === FEES_PRIORITY.CUSTOM;
    const { gasPrice, gasLimit } = params.customFee ?? {};
    const gwei = isCustom ? gasPrice?.value : this.storedFee(priority, params);
    // Wei can't be divided, so any fraction is cut off. A missing price becomes 0, and a price
    // below one wei is also cut to 0. The check below refuses both.
    const wei = new BigNumber(gwei || 0).shiftedBy(GWEI_DECIMALS).integerValue(BigNumber.ROUND_DOWN);
    const isToken = this.isToken(params);
    const nonce = nonceOf(params);
    const limit = isCustom ? gasLimit?.value : isToken ? GAS_OF_TOKEN_TRANSFER : GAS_OF_TRANSFER;
    // A custom fee has no fallback for its gas limit. If the limit is missing, `Number(undefined)`
    // is NaN and the transfer is refused here, as it is for an unreadable gas price.
    if (!wei.gt(0) || !Number(limit)) throw new OperationError(ERROR_TYPES.CALC_FEE);
    // `toFixed` keeps large numbers out of exponent notation. The nonce is a text, so a nonce of 0
    // arrives as "0", which is truthy and isn't dropped by the condition.
    return {
      gasPrice: wei.toFixed(),
      gasLimit: String(limit),
      ...(isToken && { tokenID: params.token.id }),
      ...(nonce && { nonce }),
    };
  }

  /**
   * The levels must be refreshed before `options` runs, because `options` reads them from the
   * store. An empty amount counts as 0, so a fee can be requested before the user has entered one.
   */
  protected async estimateFee(params: SendParams, priority: FeePriority): Promise<FeeAnswer> {
    await this.refreshFees(params, priority);
    const { amount } = params.token;
    return this.readFee(
      await walletSdk.send(this.request(params, priority, amount || 0, this.options(params, priority))),
    );
  }

  protected transferRequest(params: SendParams, priority?: FeePriority) {
    // If this transfer replaces a pending one, it may spend the pending one's amount and fee again. The balance that
    // the user sees no longer includes these, so the amount isn't checked against that balance. The wallet SDK checks
    // the amount instead.
    const isWhole = this.isToken(params) || nonceOf(params) !== '';
    // Only a new transfer of the coin shares one balance with its fee. Sending a whole balance of
    // 1 with a fee of 0.01 therefore requests 0.99, while a token amount stays as it is.
    const amount = isWhole ? params.token.amount : payableAmount(params).amount;
    return this.request(params, priority, amount, this.options(params, priority));
  }

  protected pendingOptions(_params: SendParams, signed: SdkTransaction): ChainOptions {
    return { [gasName(this.family)]: pendingGas(signed) };
  }

  /**
   * Records without gas data still give a row: the nonce is null and the raw fee values are 0. The
   * precision in the record has priority over that of the stored asset.
   */
  protected toRow(record: Transaction, address: string): TransactionRow {
    const { nonce = null, gasLimit, gasUsed, gasPrice, fee } = gasOf(record) ?? {};
    return {
      ...commonRow(record, address, this.coin.precision),
      fees: {
        networkFee: this.feeText(fee),
        gasLimit: amountOrNothing(gasLimit),
        gasUsed: amountOrNothing(gasUsed),
        gasPrice: amountOrNothing(gasPrice, ' (gwei)'),
      },
      nonce,
      family: record.family,
      tokenPrecision: record.precision ?? openAccountsStore().getAsset(record.assetId)?.precision,
      rawFee: { fee: fee ?? 0, gasPrice: gasPrice ?? 0, gasLimit: gasLimit ?? 0 },
    };
  }
}
