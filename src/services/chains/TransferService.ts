/** The base class for all chains except TRON: on these, a transfer costs a fee in the chain's own coin. */
import type { ChainKind, CoinId, SdkBuild, SdkSendOptions, SdkSendRequest, SdkTransaction } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { WALLET_TOKENS, type WalletToken } from '@/config/tokens';
import { type Amount, weiToNumber } from '@/utils/amounts';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';
import { convertReadable } from '../logged';
import { BaseChainService } from './BaseChainService';
import { toBaseUnits } from './baseUnits';
import { broadcast } from './broadcast';
import { ERROR_SDK, ERROR_TYPES, OperationError, RequestError, refusalOf } from './errors';
import { pendingTransfer } from './pending';
import { amountAfterFee, getCurrentFee } from './sendRules';
import { amountOrNothing } from './transactionRows';
import type { ChainOptions, FeeAnswer, SendParams, Transaction, TransactionRow } from './types';

/** Names of log events contain the ticker in lower case. Only those that match this pattern keep it in upper case. */
const IN_CAPITALS = /^(DOGE|XRP)_|^BSC_(?!sign_and_broadcast)/;

/**
 * Returns the amount of the coin to send. If the whole balance is sent, the fee is subtracted from it. Throws if the
 * balance is too low.
 */
export function payableAmount({ token, estimatedFee }: SendParams): { amount: BigNumber; isAll: boolean } {
  const { id, value } = token;
  const amount = amountAfterFee(token.amount, estimatedFee || 0, value, value, id, id);
  const isAll = amount.lt(token.amount);
  if (!new BigNumber(token.amount).lte(value) || (isAll && !amount.gt(0)))
    throw new Error('The amount exceeds the balance');
  return { amount, isAll };
}

/**
 * The stored fee levels may rise after the user saw a fee. A transfer isn't signed if it would cost more than this many
 * times the fee that the user saw.
 */
const HIGHEST_RISE = 2;

function coinOf(family: CoinId): WalletToken {
  const coin = WALLET_TOKENS.find(({ id }) => id === String(family));
  if (!coin) throw new Error('There is no such coin');
  return coin;
}

export abstract class TransferService<Kind extends ChainKind> extends BaseChainService<Kind> {
  /** The chain's own coin, in which fees are paid. */
  protected readonly coin = coinOf(this.family);

  protected abstract estimateFee(params: SendParams, priority: FeePriority): Promise<FeeAnswer>;

  protected abstract transferRequest(params: SendParams, priority?: FeePriority): SdkSendRequest;

  /** Returns the fields that only this chain's history records have, for a transfer that was just signed. */
  protected abstract pendingOptions(params: SendParams, signed: SdkTransaction): ChainOptions;

  protected abstract toRow(record: Transaction, address: string): TransactionRow;

  protected log(event: string, error: unknown) {
    const name = `${this.ticker}_${event}`;
    logError(`pelora_${IN_CAPITALS.test(name) ? name : name.toLowerCase()}`, error);
  }

  override async calcFee(params: SendParams, priority: FeePriority): Promise<FeeAnswer> {
    try {
      return await this.estimateFee(params, priority);
    } catch (error) {
      this.log('calc_fee_error', error);
      throw error;
    }
  }

  async buildAndSignTransaction(pin: string, params: SendParams, priority?: FeePriority): Promise<SdkTransaction> {
    try {
      const request = this.transferRequest(params, priority);
      if (request.amount === '0') throw new Error('There is nothing to send');
      const built = await walletSdk.send(request);
      if (!built.success) throw refusalOf(built);
      const { token, willReceive } = params;
      const arriving = built.specific?.amount ?? request.amount;
      if (willReceive !== undefined && arriving !== toBaseUnits(this.family, token, willReceive)) {
        throw new Error('Another amount would arrive than the user was told');
      }
      const shownFee = new BigNumber(params.estimatedFee || 0);
      const isOwnFee = priority === FEES_PRIORITY.CUSTOM || shownFee.isZero();
      if (!isOwnFee && shownFee.times(HIGHEST_RISE).lt(weiToNumber(built.specific?.fees, this.coin.precision))) {
        throw new Error('The fee has risen since it was shown');
      }
      return await walletSdk.signTransaction(pin, built);
    } catch (error) {
      this.log('sign_transaction_error', error);
      throw new RequestError(`signTransaction ${this.ticker} error.`, { cause: error });
    }
  }

  async signAndBroadcast(pin: string, params: SendParams, priority?: FeePriority): Promise<Transaction> {
    try {
      return await broadcast(
        { family: this.family, address: params.from },
        () => this.buildAndSignTransaction(pin, params, priority),
        (hash, signed) => this.describe(hash, params, signed),
      );
    } catch (error) {
      this.log('sign_and_broadcast_error', error);
      throw new RequestError(`broadcast ${this.ticker} error.`, { cause: error });
    }
  }

  /** Returns the history record of a transfer that was just signed. */
  protected describe(hash: string, params: SendParams, signed: SdkTransaction): Transaction {
    return pendingTransfer(hash, this.family, params, this.pendingOptions(params, signed));
  }

  parseTransactionsToUI(records: readonly Transaction[] = [], address: string): TransactionRow[] {
    const note = (error: unknown) => this.log('parse_transactions_ui', error);
    return convertReadable(records, (record) => this.toRow(record, address), note);
  }

  // --- Helpers for the services of the single chains ---

  /** Builds the request to the wallet SDK. Throws if an address, the priority or the amount is missing. */
  protected request(
    { from, to, token }: SendParams,
    priority: FeePriority | undefined,
    amount: Amount,
    jsonOptions: SdkSendOptions,
  ): SdkSendRequest {
    if (!from || !to || !priority || new BigNumber(amount).isNaN()) throw new OperationError(ERROR_TYPES.CALC_FEE);
    return { from, to, coin: this.family, amount: toBaseUnits(this.family, token, amount), jsonOptions };
  }

  /**
   * Returns the fee for a priority in the coin's fee unit, such as gwei. Uses the fee levels of the transfer if it has
   * any, otherwise those that were stored last.
   */
  protected storedFee(priority: FeePriority | undefined, { feeLevels }: Pick<SendParams, 'feeLevels'> = {}) {
    return getCurrentFee(priority, feeLevels ?? statusStore.getEstimatedNetworkFee(this.ticker));
  }

  /**
   * Fetches and stores the current fee levels. Does nothing if the transfer has fee levels or a custom fee, because
   * these are used instead.
   */
  protected async refreshFees({ feeLevels }: SendParams, priority: FeePriority) {
    if (!feeLevels && priority !== FEES_PRIORITY.CUSTOM) await statusStore.setEstimatedNetworkFee(this.ticker);
  }

  /**
   * Returns the fee that the wallet SDK calculated for a transfer. If no transfer can be built at this fee level,
   * returns the SDK's failed result. Throws for all other failures.
   */
  protected readFee(answer: SdkBuild): FeeAnswer {
    if (answer.success) return weiToNumber(answer.specific?.fees, this.coin.precision);
    if (answer.code === ERROR_SDK.CALC_FEE) return answer;
    throw refusalOf(answer);
  }

  /**
   * Returns a balance in display units; the parameters are in base units. Outgoing payments are subtracted as soon as
   * they are pending. Incoming ones are added only when they are confirmed.
   */
  protected holding(confirmed: Amount, pending: Amount, precision = this.coin.precision) {
    return {
      balance: weiToNumber(BigNumber.min(pending, 0).plus(confirmed), precision),
      unconfirmedBalance: weiToNumber(pending, precision),
      precision,
    };
  }

  protected feeText(fee: number | null | undefined) {
    return amountOrNothing(fee, ` ${this.coin.abbr}`, this.coin.precision);
  }
}
