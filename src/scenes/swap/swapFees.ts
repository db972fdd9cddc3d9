/** What a swap costs beside the network: its own fee, in the asset paid or in ZEL, and who pays that. */
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { observedValue } from '@/platform/observedValue';
import { getCvFee, getMaxPrecision, isRuxZel, type SwapForm } from '@/services/swap/arithmetic';
import type { VipTier } from '@/services/swap/vipTiers';
import { syncBalance } from '@/store/slices/accounts';
import { loadVipTier } from '@/store/slices/swap';
import { store } from '@/store/store';
import { statusStore } from '@/wallet/status/statusStore';
import type { Offer } from './swapRun';

interface Choice {
  payWithZel: boolean;
  /** For a payment on another chain: who pays the fee in ZEL. */
  payer: string;
  /** The chain is asked what that account holds. */
  isReadingPayer: boolean;
  /** What the fee follows from; null when it isn't known, nothing before the first answer. */
  rates?: { tier: VipTier; zelPrice: string } | null;
}

export interface SwapFees extends Choice {
  /** In the asset paid. */
  feeAmount: string;
  zelFee: Offer['zelFee'];
  /** Whichever of them is paid. */
  shown: { amount: string; precision: number; abbr: string };
}

export interface FeeOptions {
  youPay: SwapForm;
  /** Tickers. */
  base: string;
  quote: string;
  sender: string;
  /** Lets the user choose an account on TRON; without one, it answers an empty address. */
  askForPayer: (onAnswer: (address: string) => void) => void;
}

const { abbr: ZEL, precision: ZEL_DECIMALS } = SWAP_FEE_TOKEN;
const { dispatch, getState } = store;

const cut = (amount: string, decimals: number) =>
  new BigNumber(amount).decimalPlaces(decimals, BigNumber.ROUND_DOWN).toFixed();

export const canPayWithZel = (base: string, quote: string) => base !== ZEL && !isRuxZel(base, quote);

export function createSwapFees({ youPay, base, quote, sender, askForPayer }: FeeOptions) {
  const { amount, selectedAsset: paid } = youPay;
  const isOnTron = paid.family === COIN.TRX;

  function withFees(choice: Choice): SwapFees {
    const { rates, payWithZel, payer } = choice;
    const isFree = isRuxZel(base, quote);
    const feeIn = (inZel: boolean) => (rates ? getCvFee(amount, rates.tier, rates.zelPrice, inZel, isFree) : '0');
    const precision = getMaxPrecision(paid.precision);
    const feeAmount = cut(feeIn(false), precision);
    const zelAmount = cut(feeIn(true), ZEL_DECIMALS);
    const paysInZel = payWithZel && canPayWithZel(base, quote) && new BigNumber(zelAmount).gt(0);
    return {
      ...choice,
      feeAmount,
      zelFee: paysInZel ? { amount: zelAmount, from: payer || sender } : null,
      shown:
        paysInZel || (payWithZel && isFree)
          ? { amount: zelAmount, precision: ZEL_DECIMALS, abbr: ZEL }
          : { amount: feeAmount, precision, abbr: base },
    };
  }

  const fees = observedValue(
    withFees({ payWithZel: isOnTron && statusStore.payFeeWithSwapToken, payer: '', isReadingPayer: false }),
  );
  const change = (changes: Partial<Choice>) => fees.set(withFees({ ...fees.get(), ...changes }));

  function readRates(tier: VipTier | null) {
    const zelPrice = getState().swap.prices.swapTokenPrice ?? '-1';
    change({ rates: tier && new BigNumber(zelPrice).gt(0) ? { tier, zelPrice } : null });
  }
  /** Another payer has another tier: what is answered for one who was changed meanwhile is dropped. */
  function loadTier(context: { youPayAmount: string } | null = null) {
    const { payer } = fees.get();
    const take = (tier: VipTier | null) => fees.get().payer === payer && readRates(tier);
    dispatch(loadVipTier(payer || sender, `${base}-${quote}`, context, take));
  }

  async function choosePayer(payer: string) {
    if (payer) {
      change({ isReadingPayer: true });
      const needed = [String(COIN.TRX), SWAP_FEE_TOKEN.id];
      await Promise.all(needed.map((id) => dispatch(syncBalance(payer, COIN.TRX, id, { forceUpdate: true }))));
    }
    change({ isReadingPayer: false, payWithZel: payer !== '', payer, rates: undefined });
    loadTier();
  }

  return {
    get: fees.get,
    subscribe: fees.subscribe,

    open: () => loadTier(),
    retry: () => loadTier({ youPayAmount: amount }),

    toggleZel() {
      const payWithZel = !fees.get().payWithZel;
      statusStore.payFeeWithSwapToken = payWithZel;
      if (isOnTron) {
        change({ payWithZel });
        readRates(getState().swap.vipTier);
      } else if (payWithZel) {
        askForPayer(choosePayer);
      } else {
        choosePayer('');
      }
    },
  };
}
