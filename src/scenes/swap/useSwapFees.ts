/** What a swap costs: its own fee, in the asset paid or in ZEL, and whether the accounts can pay it all. */
import { exactAmount } from '@ui/sendSummary/feeItems';
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useState } from 'react';
import { SWAP_FEE_TOKEN } from '@/config/tokens';
import { push } from '@/navigation/open';
import { getCvFee, getMaxPrecision, isRuxZel } from '@/services/swap/arithmetic';
import type { VipTier } from '@/services/swap/vipTiers';
import { syncBalance } from '@/store/slices/accounts';
import { loadVipTier } from '@/store/slices/swap';
import { store, useAppDispatch, useAppSelector } from '@/store/store';
import { statusStore } from '@/wallet/status/statusStore';
import type { SwapConfirmationProps } from './SwapConfirmation';
import type { Offer } from './swapRun';

const ZEL = SWAP_FEE_TOKEN.abbr;
const ZEL_DECIMALS = 6;

/**
 * Rounds down, so the result is never above the computed amount: '1.2345678' with 6 decimals
 * becomes '1.234567'. `toFixed` without an argument also keeps tiny amounts out of exponent
 * notation: 0.0000001 stays '0.0000001' and doesn't turn into '1e-7'.
 */
const cut = (amount: string, decimals: number) =>
  new BigNumber(amount).decimalPlaces(decimals, BigNumber.ROUND_DOWN).toFixed();

export function useSwapFees({ componentId, youPay, base, quote }: SwapConfirmationProps, sender: string) {
  const { amount, selectedAsset: paid } = youPay;
  const dispatch = useAppDispatch();
  const { vipTier, isLoadingVipTier } = useAppSelector((state) => state.swap);
  /** For a payment on another chain: who pays the fee in ZEL. */
  const [feeAddress, setFeeAddress] = useState('');
  // The remembered choice counts only for payments on TRX, where the sender can pay the fee
  // itself. On another chain a paying account has to be chosen first, so it starts switched off.
  const [payWithZel, setPayWithZel] = useState(() => paid.family === COIN.TRX && statusStore.payFeeWithSwapToken);
  /** The chain is asked what that account holds. */
  const [isReadingPayer, setReadingPayer] = useState(false);
  /** What the fee follows from; null when it isn't known, nothing before the first answer. */
  const [rates, setRates] = useState<{ tier: VipTier; zelPrice: string } | null>();

  // Reads the price from the store at the moment of the call, because the callback of
  // `loadVipTier` outlives the render that created it. A missing price becomes '-1', fails the
  // check and ends as null, just as a missing tier does.
  const readRates = (tier: VipTier | null) => {
    const zelPrice = store.getState().swap.prices.swapTokenPrice ?? '-1';
    setRates(tier && new BigNumber(zelPrice).gt(0) ? { tier, zelPrice } : null);
  };
  // An empty address means the sender. The tier depends on who pays, so it is loaded again
  // whenever the payer changes.
  const loadTier = (address: string, context: { youPayAmount: string } | null = null) =>
    dispatch(loadVipTier(address || sender, `${base}-${quote}`, context, readRates));
  useEffect(() => {
    loadTier('');
  }, []);

  const isFree = isRuxZel(base, quote);
  // The '0' only bridges the time without rates. `isLoading` or `hasFailed` is set then, so it
  // must not be taken for a free swap.
  const feeIn = (inZel: boolean) => (rates ? getCvFee(amount, rates.tier, rates.zelPrice, inZel, isFree) : '0');
  const precision = getMaxPrecision(paid.precision);
  const feeAmount = cut(feeIn(false), precision);
  const zelAmount = cut(feeIn(true), ZEL_DECIMALS);
  const canPayWithZel = base !== ZEL && !isFree;
  // Compares the amount after cutting: a fee of 0.0000004 ZEL is cut to 0, so the fee is then
  // charged in the asset instead. The same happens while the rates are unknown.
  const paysInZel = payWithZel && canPayWithZel && new BigNumber(zelAmount).gt(0);
  const zelFee: Offer['zelFee'] = paysInZel ? { amount: zelAmount, from: feeAddress || sender } : null;

  // An empty address, from cancelling or switching off, returns to the fee in the asset. Otherwise
  // both balances of the payer are read first, and `isLoading` stays true meanwhile.
  async function choosePayer(address: string) {
    if (address) {
      setReadingPayer(true);
      const needed = [String(COIN.TRX), SWAP_FEE_TOKEN.id];
      await Promise.all(needed.map((id) => dispatch(syncBalance(address, COIN.TRX, id, { forceUpdate: true }))));
      setReadingPayer(false);
    }
    setPayWithZel(address !== '');
    setFeeAddress(address);
    // The address is handed over directly, since `feeAddress` keeps its old value until the next
    // render.
    loadTier(address);
  }

  return {
    feeAmount,
    zelFee,
    feeText:
      paysInZel || (payWithZel && isFree)
        ? exactAmount(zelAmount, { precision: ZEL_DECIMALS, abbr: ZEL })
        : exactAmount(feeAmount, { precision, abbr: base }),
    isLoading: isLoadingVipTier || isReadingPayer || rates === undefined,
    hasFailed: rates === null,
    retry: () => loadTier(feeAddress, { youPayAmount: amount }),
    canPayWithZel,
    payWithZel,
    toggleZel() {
      const isOn = !payWithZel;
      statusStore.payFeeWithSwapToken = isOn;
      // On TRX no account has to be chosen, so the switch takes effect at once. On other chains
      // `payWithZel` changes only in `choosePayer`, after the user has picked an account or
      // cancelled.
      if (paid.family === COIN.TRX) {
        setPayWithZel(isOn);
        readRates(vipTier);
      } else if (isOn) {
        push(componentId, 'selectAccountsPay', {
          ...{ hideWatchMode: true, isSwap: true, canShowSelectFamilyList: false },
          ...{ item: { family: COIN.TRX }, assetId: SWAP_FEE_TOKEN.id },
          ...{ onSubmit: choosePayer, onCancel: () => choosePayer('') },
        });
      } else {
        choosePayer('');
      }
    },
  };
}
