/** A transfer that waits, sent once more with its number and a higher fee: the network takes only one of the two. */
import { ACCOUNT_TYPE, type CoinId } from '@wallet-sdk/coins';
import { GRANTED_GAS } from '@wallet-sdk/evm';
import { BigNumber } from 'bignumber.js';
import { FEE_REPLACE_MULTIPLIER, FEES_PRIORITY, type FeePriority, GAS_LIMIT_ETH_MIN } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { ChainService } from '@/services/chains/ChainService';
import { ERROR_TYPES, OperationError, reasonOf } from '@/services/chains/errors';
import { readStatus } from '@/services/chains/handOver';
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

/** What the user is shown, and what is signed when they agree to it. */
export interface SpeedUp {
  willReceive: string;
  networkFee: string;
  /** Null when it can't be paid, or nobody knows what it costs. */
  contract: SendContract | null;
  errorMessage: string;
}

interface Account {
  family: CoinId;
  currentAddress: string | null;
  currentMode: number | null;
}

/** After a refusal the transfer itself counts: it may have got into a block before the dearer one came. */
export async function tellRefusal({ id }: TransactionDetail, family: CoinId) {
  const status = await readStatus(family, id);
  if (status === TransactionStatus.UNCONFIRMED) return resultOf('unconfirmed', t('send.stillWaiting'));
  return resultOf(status === TransactionStatus.SUCCEED ? 'success' : 'failed');
}

/** Only a transfer of one's own can be sent again; a call of a contract or a swap would become something else. */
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

/** Answers how to price the transfer; a refusal to build it at a fee is a failure here. */
function createPricing(transfer: SendParams, family: CoinId) {
  const service = new ChainService(family);
  return async (priority: FeePriority, customFee?: CustomFee) => {
    const fee = await service.calcFee({ ...transfer, customFee: { ...transfer.customFee, ...customFee } }, priority);
    if (typeof fee !== 'string') throw new OperationError(ERROR_TYPES.CALC_FEE);
    return fee;
  };
}

/**
 * Stores a token that the wallet doesn't list, with the decimals that its chain's indexer reports. Amounts are only
 * converted with stored decimals, and a web page or another phone with the same words may have paid with any token. The
 * token stays hidden, as nobody has asked to see it.
 */
async function storeToken(family: CoinId, address: string, id: string) {
  const store = openAccountsStore();
  if (store.getAsset(id)) return;
  const held = await new ChainService(family).balance(address, id);
  // Without decimals the token would be stored with those of the chain's coin.
  if (held.precision === undefined) return;
  const holding = { ...held, id, name: held.name ?? '', icon: TokenIcons.getTokenIcon({ family, id }) };
  await store.getBalancesController(address, family).save(holding, true, false, true);
}

/** Histories tell amounts as numbers, of which so many digits are sure. A unit too many couldn't be paid. */
const SURE_DIGITS = 15;

async function prepare(detail: TransactionDetail, family: CoinId, from: string): Promise<SpeedUp> {
  const { rawFee, tokenId, tokenPrecision } = detail.speedUpData;
  const amount = new BigNumber(detail.speedUpData.amount ?? Number.NaN)
    .precision(SURE_DIGITS, BigNumber.ROUND_DOWN)
    .toNumber();
  const coinId = String(family);
  const store = openAccountsStore();
  // A history that doesn't tell the token's decimals has nothing to compare the stored ones with.
  if (!Number.isNaN(amount)) await storeToken(family, from, tokenId);
  const [coin, asset] = [store.getAsset(coinId), store.getAsset(tokenId)];
  const to = detail.to[0] ?? '';
  const token = {
    id: tokenId,
    name: asset?.name || detail.tokenName,
    abbr: asset?.abbr || detail.tokenName,
    // Those that the amount was counted with: by any others it would be another amount.
    precision: tokenPrecision,
    isTRC20: false,
  };
  const feeLevels = await statusStore.fetchFeeLevels(family);
  const sent = { ...token, amount: String(amount), value: String(amount) };
  // Without its number it would be a new payment, which has to wait for this one.
  const nonce = { value: detail.nonce as number };
  const price = createPricing({ from, to, token: sent, feeLevels, customFee: { nonce } }, family);

  // The wallet grants plain transfers more gas than it prices them with.
  const isPlain = tokenId === coinId && rawFee.gasLimit <= GRANTED_GAS;
  const gasLimit = { value: isPlain ? GAS_LIMIT_ETH_MIN : rawFee.gasLimit };
  const highFee = await price(FEES_PRIORITY.HIGH);
  const hasGas = rawFee.gasPrice > 0 && rawFee.gasLimit > 0;
  const oldFee = hasGas ? await price(FEES_PRIORITY.CUSTOM, { gasLimit, gasPrice: { value: rawFee.gasPrice } }) : '0';
  // Nodes compare what a unit of gas costs: a higher fee alone, for more gas, takes no transfer's place.
  const isHighEnough = raised(rawFee.gasPrice).lte(feeLevels.high) && raised(oldFee).lte(highFee);
  const gasPrice = { value: BigNumber.max(raised(rawFee.gasPrice), feeLevels.high).toFixed(0, BigNumber.ROUND_UP) };
  const txPriority = isHighEnough ? FEES_PRIORITY.HIGH : FEES_PRIORITY.CUSTOM;
  const estimatedFee = isHighEnough ? highFee : await price(FEES_PRIORITY.CUSTOM, { gasLimit, gasPrice });

  // What nobody has answered for may never have left the balance: then nothing comes back to it.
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
          ...{ estimatedFee, txPriority, feeLevels, willReceive: amountToSend, isSwap: false },
          customFee: { gasLimit, gasPrice, nonce },
        }
      : null,
    errorMessage: success ? '' : t('send.step2.notEnoughBalance', { estimatedFee: networkFee }),
  };
}

/** Reads the balance and the history anew first. Never fails: what went wrong stands in the answer. */
export const prepareSpeedUp =
  (detail: TransactionDetail, family: CoinId, from: string): AppThunk<Promise<SpeedUp>> =>
  async (dispatch) => {
    const [isBalanceRead] = await Promise.all([
      dispatch(syncBalance(from, family, String(family), { forceUpdate: true })),
      dispatch(syncTransactions(family, from)),
    ]);
    try {
      // With an older one, or none, the fee might be taken from what the receiver gets.
      if (!isBalanceRead) throw new Error('The balance is unknown');
      return await prepare(detail, family, from);
    } catch (error) {
      logError('pe_tx_calc_speed_up', error);
      const fallback = t('scanPayment.makePayment.error.calcFeeError');
      const errorMessage = reasonOf(error) ?? fallback;
      return { willReceive: '', networkFee: '', contract: null, errorMessage };
    }
  };
