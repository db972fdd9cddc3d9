/**
 * Speeds up a pending transfer by sending it again with the same nonce and a higher fee. The network mines only one of
 * the two, so the receiver is never paid twice.
 */
import { ACCOUNT_TYPE, type CoinId } from '@wallet-sdk/coins';
import { GRANTED_GAS } from '@wallet-sdk/evm';
import { BigNumber } from 'bignumber.js';
import { FEE_REPLACE_MULTIPLIER, FEES_PRIORITY, type FeePriority, GAS_LIMIT_ETH_MIN } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { readStatus } from '@/services/chains/broadcast';
import { ChainService } from '@/services/chains/ChainService';
import { ERROR_TYPES, OperationError, reasonOf } from '@/services/chains/errors';
import { speedUpTransaction } from '@/services/chains/sendRules';
import type { TransactionDetail } from '@/services/chains/transactionWords';
import { type CustomFee, type SendParams, TransactionStatus } from '@/services/chains/types';
import { syncBalance } from '@/store/slices/accounts';
import { syncTransactions } from '@/store/slices/transactions';
import type { AppThunk } from '@/store/thunk';
import type { SendContract } from '@/store/transactionStore';
import { formatNumber, weiToNumber } from '@/utils/amounts';
import { validateId } from '@/utils/texts';
import { TokenIcons } from '@/utils/tokenIcons';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';
import { resultOf } from '../shared/resultOf';

/** Calculated speed-up: amounts to show to the user, and the contract to sign if the user agrees. */
export interface SpeedUp {
  willReceive: string;
  networkFee: string;
  /** Null if the balance doesn't cover the fee, or if the fee is unknown. */
  contract: SendContract | null;
  errorMessage: string;
}

interface Account {
  family: CoinId;
  currentAddress: string | null;
  currentMode: number | null;
}

/**
 * Returns the result to show after a speed-up was refused. This is the result of the pending transfer itself, which may
 * have been mined before the speed-up arrived.
 */
export async function resultAfterRefusal({ id }: TransactionDetail, family: CoinId) {
  const status = await readStatus(family, id);
  if (status === TransactionStatus.UNCONFIRMED) return resultOf('unconfirmed', t('send.stillWaiting'));
  return resultOf(status === TransactionStatus.SUCCEED ? 'success' : 'failed');
}

/**
 * Returns whether a transaction can be sped up. Only pending transfers that were sent from the current account can.
 * Contract calls and swaps can't, because they would be sent again as a plain transfer.
 */
export const canSpeedUp = (
  { type, status, from, nonce }: TransactionDetail,
  { family, currentAddress, currentMode }: Account,
) =>
  TokenIcons.isEthBased(family) &&
  type.startsWith('Transfer') &&
  status === TransactionStatus.UNCONFIRMED &&
  validateId(from[0], currentAddress) &&
  nonce !== null &&
  currentMode !== ACCOUNT_TYPE.READONLY;

const raised = (amount: BigNumber.Value) => new BigNumber(amount).times(FEE_REPLACE_MULTIPLIER);

/**
 * Returns a function that calculates the transfer's network fee. The function throws if the transfer can't be built
 * with that fee.
 */
function createPricing(transfer: SendParams, family: CoinId) {
  const service = new ChainService(family);
  return async (priority: FeePriority, customFee?: CustomFee) => {
    const fee = await service.calcFee({ ...transfer, customFee: { ...transfer.customFee, ...customFee } }, priority);
    if (typeof fee !== 'string') throw new OperationError(ERROR_TYPES.CALC_FEE);
    return fee;
  };
}

/**
 * Stores the token of the transfer if the wallet doesn't know it yet, with the decimals that the chain's indexer
 * reports. Without stored decimals, the wallet can't convert the amount. The token may be unknown because a web page or
 * another phone with the same mnemonic sent the transfer. The home screen doesn't show the token, because the user hasn't
 * added it.
 */
async function storeToken(family: CoinId, address: string, id: string) {
  const store = openAccountsStore();
  if (store.getAsset(id)) return;
  const held = await new ChainService(family).balance(address, id);
  // If the token's number of decimals is unknown, `save` would use that of the chain's coin, which would be wrong. So
  // the token isn't saved.
  if (held.precision === undefined) return;
  const holding = { ...held, id, name: held.name ?? '', icon: TokenIcons.getTokenIcon({ family, id }) };
  await store.getBalancesController(address, family).save(holding, null, false, true);
}

/**
 * Transaction histories contain amounts as floating-point numbers, of which this many digits are exact. The rest is
 * rounded down, because a single base unit too many could exceed the balance.
 */
const SURE_DIGITS = 15;

async function prepare(detail: TransactionDetail, family: CoinId, from: string): Promise<SpeedUp> {
  const { rawFee, tokenId, tokenPrecision } = detail.speedUpData;
  const amount = new BigNumber(detail.speedUpData.amount ?? Number.NaN)
    .precision(SURE_DIGITS, BigNumber.ROUND_DOWN)
    .toNumber();
  const coinId = String(family);
  const store = openAccountsStore();
  // If the history lacks the token's decimals, the amount is unknown. Then the transfer can't be sped up, and the token
  // doesn't have to be stored.
  if (!Number.isNaN(amount)) await storeToken(family, from, tokenId);
  const coin = store.getAsset(coinId);
  const asset = store.getAsset(tokenId);
  const to = detail.to[0] ?? '';
  const token = {
    id: tokenId,
    name: asset?.name || detail.tokenName,
    abbr: asset?.abbr || detail.tokenName,
    // Number of decimals that was used for the original transfer. With a different number, the replacement would pay a
    // different amount.
    precision: tokenPrecision,
    isTRC20: false,
  };
  const feeLevels = await statusStore.fetchFeeLevels(family);
  const sent = { ...token, amount: String(amount), value: String(amount) };
  // Nonce of the pending transfer. Without this nonce, the speed-up would be an additional payment, and the receiver
  // would be paid twice.
  if (detail.nonce === null) throw new Error('The nonce of the pending transfer is unknown');
  const nonce = { value: detail.nonce };
  const price = createPricing({ from, to, token: sent, feeLevels, customFee: { nonce } }, family);

  // When the SDK signs a plain transfer, it raises the gas limit from `GAS_LIMIT_ETH_MIN` to at most `GRANTED_GAS`. The
  // pending transfer may therefore have a higher gas limit than the one on which its fee was based. The old and the new
  // fee are both calculated with `GAS_LIMIT_ETH_MIN` here, so that they can be compared.
  const isPlain = tokenId === coinId && rawFee.gasLimit <= GRANTED_GAS;
  const gasLimit = { value: isPlain ? GAS_LIMIT_ETH_MIN : rawFee.gasLimit };
  const highFee = await price(FEES_PRIORITY.HIGH);
  const hasGas = rawFee.gasPrice > 0 && rawFee.gasLimit > 0;
  const oldFee = hasGas ? await price(FEES_PRIORITY.CUSTOM, { gasLimit, gasPrice: { value: rawFee.gasPrice } }) : '0';
  // Nodes replace a pending transaction only if the gas price is higher. A higher total fee that results from more gas
  // isn't enough.
  const isHighEnough = raised(rawFee.gasPrice).lte(feeLevels.high) && raised(oldFee).lte(highFee);
  const gasPrice = { value: BigNumber.max(raised(rawFee.gasPrice), feeLevels.high).toFixed(0, BigNumber.ROUND_UP) };
  const txPriority = isHighEnough ? FEES_PRIORITY.HIGH : FEES_PRIORITY.CUSTOM;
  const estimatedFee = isHighEnough ? highFee : await price(FEES_PRIORITY.CUSTOM, { gasLimit, gasPrice });

  // The account's balance after the pending transfer's amount and fee are deducted. `speedUpTransaction` adds both
  // again.
  //
  // If no server has received the pending transfer, its amount and fee haven't been deducted from the stored balance
  // yet. So the balance is also computed from the network's figure minus both, and the lower one is used.
  const { balance: mined, decimals } = await walletSdk.getNetworkAccount(family, from);
  const left = new BigNumber(weiToNumber(mined, decimals)).minus(oldFee).minus(tokenId === coinId ? amount : 0);
  const balance = BigNumber.min(left, store.getBalancesController(from, family).withStaking(coinId).value).toFixed();
  const { amountToSend, success } = speedUpTransaction(
    { speedUpData: { ...detail.speedUpData, amount } },
    estimatedFee,
    oldFee,
    balance,
  );
  const networkFee = `${formatNumber(estimatedFee, false, coin?.precision)} ${coin?.abbr ?? ''}`;
  const value = tokenId === coinId ? BigNumber.sum(sent.amount, balance, oldFee).toFixed() : sent.amount;
  return {
    willReceive: `${formatNumber(amountToSend, false, token.precision)} ${token.abbr}`,
    networkFee,
    contract: success
      ? {
          from: { address: from },
          to: { address: to },
          tokens: [{ ...token, value, amount: amountToSend }],
          estimatedFee,
          txPriority,
          feeLevels,
          willReceive: amountToSend,
          isSwap: false,
          customFee: { gasLimit, gasPrice, nonce },
        }
      : null,
    errorMessage: success ? '' : t('send.step2.notEnoughBalance', { estimatedFee: networkFee }),
  };
}

/**
 * Refreshes the balance and the history, then calculates the speed-up. Never throws: `errorMessage` says what went
 * wrong.
 */
export const prepareSpeedUp =
  (detail: TransactionDetail, family: CoinId, from: string): AppThunk<Promise<SpeedUp>> =>
  async (dispatch) => {
    const [isBalanceRead] = await Promise.all([
      dispatch(syncBalance(from, family, String(family), { forceUpdate: true })),
      dispatch(syncTransactions(family, from)),
    ]);
    try {
      // With an outdated balance, the fee might be deducted from the amount that the receiver gets.
      if (!isBalanceRead) throw new Error('The balance is unknown');
      return await prepare(detail, family, from);
    } catch (error) {
      logError('pe_tx_calc_speed_up', error);
      const fallback = t('scanPayment.makePayment.error.calcFeeError');
      const errorMessage = reasonOf(error) ?? fallback;
      return { willReceive: '', networkFee: '', contract: null, errorMessage };
    }
  };
