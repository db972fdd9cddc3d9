/**
 * The exchange's own fee for a swap, without the network fee. The user pays it in the asset paid or in ZEL, a token on
 * TRON.
 */
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { observedValue } from '@/platform/observedValue';
import { getCvFee, getMaxPrecision, isRuxZel, type SwapForm } from '@/services/swap/arithmetic';
import type { VipTier } from '@/services/swap/vipTiers';
import { syncBalance } from '@/store/slices/accounts';
import { loadVipTier } from '@/store/slices/swap';
import { store } from '@/store/store';
import { latest } from '@/utils/latest';
import { statusStore } from '@/wallet/status/statusStore';
import type { Offer } from './swapRun';

interface Choice {
  payWithZel: boolean;
  /**
   * TRON account that pays the fee in ZEL. Only set if the swap itself is paid on another chain. Otherwise, the sender
   * pays the fee.
   */
  payer: string;
  /** True while the balances of the account `payer` are being fetched. */
  isReadingPayer: boolean;
  /**
   * The fee tier and the price of ZEL, from which the fee is calculated. Null if they couldn't be fetched. Undefined
   * while they are being fetched.
   */
  rates?: { tier: VipTier; zelPrice: string } | null;
}

export interface SwapFees extends Choice {
  /** The fee in the asset paid. */
  feeAmount: string;
  zelFee: Offer['zelFee'];
  /** The fee that the screen shows: in ZEL or in the asset paid, whichever the user pays. */
  shown: { amount: string; precision: number; abbr: string };
}

export interface FeeOptions {
  youPay: SwapForm;
  /** Tickers of the asset paid and the asset received. */
  base: string;
  quote: string;
  sender: string;
  /**
   * Lets the user choose a TRON account that pays the fee. Calls `onAnswer` with its address, or with an empty text if
   * the user chooses none.
   */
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
  /**
   * Fetches the fee tier of the account that pays the fee. Ignores the response if the user has chosen another account
   * in the meantime, because that account may have another tier.
   */
  function loadTier(context: { youPayAmount: string } | null = null) {
    const { payer } = fees.get();
    const take = (tier: VipTier | null) => fees.get().payer === payer && readRates(tier);
    void dispatch(loadVipTier(payer || sender, `${base}-${quote}`, context, take));
  }

  const beginChoice = latest();

  async function choosePayer(payer: string) {
    const isLatest = beginChoice();
    if (payer) {
      change({ isReadingPayer: true });
      const needed = [String(COIN.TRX), SWAP_FEE_TOKEN.id];
      await Promise.all(needed.map((id) => dispatch(syncBalance(payer, COIN.TRX, id, { forceUpdate: true }))));
      // While the balances were being fetched, the user has chosen another account or none.
      if (!isLatest()) return;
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
        void choosePayer('');
      }
    },
  };
}
