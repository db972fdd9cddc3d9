/**
 * Signs and submits a confirmed swap. Everything is signed as it was shown to the user. If the exchange's conditions
 * have become worse since, the swap stops before anything is paid.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { SWAP_SMART_CONTRACT } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { inTurn } from '@/services/chains/broadcast';
import { ChainService } from '@/services/chains/ChainService';
import { reasonOf } from '@/services/chains/errors';
import { NO_COSTS, pendingTransfer } from '@/services/chains/pending';
import type { SendParams } from '@/services/chains/types';
import {
  cutAmount,
  getSwapBaseQuoteInfo,
  getYouGetAmount,
  isRuxZel,
  type SwapForm,
  type SwapPairInfo,
} from '@/services/swap/arithmetic';
import { callEvaluationMachine, type SwapOutcome, submitRuxZelSwap } from '@/services/swap/exchange';
import { SwapChecks } from '@/services/swap/swapChecks';
import { checkIsValidKeyPair } from '@/services/swap/tokenLists';
import { type ZelFee, zelFeeTransfer } from '@/services/swap/zelFee';
import { readKeyPairs, readPrice } from '@/store/slices/swap';
import { formatNumber } from '@/utils/amounts';
import type { FeeEstimate } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';

/** Everything that the user saw and confirmed. */
export interface Offer {
  youPay: SwapForm;
  /** Its `amount` is the amount received that was shown to the user. */
  youGet: SwapForm;
  sender: string;
  receiver: string;
  /** Memo or destination tag for the address `receiver`. */
  memo: string;
  priority: FeePriority;
  networkFee: string;
  feeLevels?: FeeEstimate;
  /** The exchange's fee, if the user pays it in ZEL. Otherwise null. */
  zelFee: ZelFee | null;
}

/** Thrown when a swap stops before anything was paid. The message is shown to the user. */
export class SwapStopped extends Error {}

/** The swap stops if the amount received would be lower than the amount shown by more than this fraction: 1 %. */
const TOLERANCE = 0.01;

export const pairOf = ({ youPay, youGet }: Offer): SwapPairInfo => {
  const pair = getSwapBaseQuoteInfo(youPay, youGet);
  if (!pair) throw new Error('There is no such pair');
  return pair;
};

/**
 * Throws `SwapStopped` if the exchange no longer offers what the user confirmed: the pair was disabled, the amount is
 * outside the limits, or the rate has fallen.
 */
export async function checkOffer(offer: Offer) {
  const { youPay, youGet, networkFee } = offer;
  const { base, quote } = pairOf(offer);
  const [pairs, price] = await Promise.all([readKeyPairs(), readPrice(pairOf(offer))]);
  if (!price || !checkIsValidKeyPair(pairs, youPay.selectedAsset.assetId, youGet.selectedAsset.assetId)) {
    throw new SwapStopped(t('swap.error.pairOff', { base, quote }));
  }
  const { precision } = youPay.selectedAsset;
  const deposit = SwapChecks.getDeposit(youPay, networkFee);
  const { minAmount, maxAmount, priceWithSpread, providerTiers } = price;
  if (deposit.lt(minAmount)) {
    throw new SwapStopped(t('swap.alert.minimum', { value: formatNumber(minAmount, false, precision), family: base }));
  }
  if (deposit.gt(maxAmount)) {
    throw new SwapStopped(t('swap.alert.maxValue', { amount: formatNumber(maxAmount, false, precision), token: base }));
  }
  const arriving = cutAmount(getYouGetAmount(deposit, priceWithSpread, providerTiers), youGet.selectedAsset.precision);
  if (!new BigNumber(arriving).gte(new BigNumber(youGet.amount).times(1 - TOLERANCE))) {
    throw new SwapStopped(t('swap.error.rateMoved'));
  }
}

/** Returns the exchange's address on this chain, to which the wallet sends the payment for the swap. */
async function depositAddress(family: CoinId): Promise<string> {
  const { address = '' } = statusStore.getSwapDepositAddressByNetwork(family);
  if (!(await walletSdk.validateAddress(family, address))) throw new Error('The exchange has no address there');
  return address;
}

function toDeposit(offer: Offer, to: string): SendParams {
  const { youPay, sender, networkFee, feeLevels, priority, zelFee } = offer;
  const { assetId, name, abbr, precision } = youPay.selectedAsset;
  const { base, quote } = pairOf(offer);
  const amount = SwapChecks.getDeposit(youPay, networkFee).toFixed();
  const isTRC20 = openAccountsStore().getAsset(assetId)?.isTRC20;
  return {
    from: sender,
    to,
    estimatedFee: networkFee,
    feeLevels,
    txPriority: priority,
    token: { id: assetId, name, abbr, precision, isTRC20, value: youPay.available, amount: youPay.amount },
    willReceive: amount,
    description: t('swap.confirmation.swapTransactionDescription'),
    swap: { isSwap: true, base, quote },
    ...(zelFee?.from === sender && { first: zelFeeTransfer(zelFee) }),
  };
}

async function signZelFee(pin: string, zelFee: ZelFee) {
  const description = t('swap.confirmation.feeDescription');
  const transfer = { ...zelFeeTransfer(zelFee), to: await depositAddress(COIN.TRX), description };
  return new ChainService(COIN.TRX).buildAndSignTransaction(pin, transfer);
}

async function stopOnError<Answer>(event: string, message: string, run: () => Promise<Answer>): Promise<Answer> {
  try {
    return await run();
  } catch (error) {
    logError(event, error);
    throw new SwapStopped(reasonOf(error) ?? message);
  }
}

/** Signs the swap's transfers and submits them to the exchange. Throws `SwapStopped` if nothing was paid. */
export async function runSwap(pin: string, offer: Offer): Promise<SwapOutcome> {
  const { youPay, receiver, memo, priority, sender, zelFee } = offer;
  const family = youPay.selectedAsset.family;
  const pair = pairOf(offer);
  const parseToSwapTransaction = (deposit: SendParams, id: string, broadcastId: string) => {
    const swap = { ...deposit.swap, isSwap: true, broadcastId };
    return pendingTransfer(id, family, { ...deposit, swap }, family === COIN.TRX ? { trx: NO_COSTS } : {});
  };

  if (isRuxZel(pair.base, pair.quote)) {
    const deposit = toDeposit(offer, SWAP_SMART_CONTRACT);
    const { hash: _, ...record } = parseToSwapTransaction(deposit, '', '-');
    return stopOnError('pe_submit_swap_smart_contract', t('swap.error.swapProcess'), () =>
      submitRuxZelSwap(pin, deposit, record),
    );
  }
  return inTurn({ family, address: sender }, async () => {
    const fee = zelFee
      ? await stopOnError('pe_build_fee_transaction', t('swap.error.buildingZelFeeTx'), () => signZelFee(pin, zelFee))
      : null;
    return stopOnError('swap_runTransactionJob', t('swap.error.buildingSwapTx'), async () => {
      const deposit = toDeposit(offer, await depositAddress(family));
      return callEvaluationMachine({
        deposit: await new ChainService(family).buildAndSignTransaction(pin, deposit, priority),
        fee,
        context: { ...pair, quoteAddress: receiver, quoteTag: memo, currentAddress: sender },
        describe: (id, broadcastId = '') => parseToSwapTransaction(deposit, id, broadcastId),
      });
    });
  });
}
