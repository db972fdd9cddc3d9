/** The invoice that is being paid: what it asks for, in which asset, and whether its receiver can be paid. */

import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { convertAmountBetweenCurrencies } from '@/services/api/prices';
import { convertCurrencyToToken, convertTokenToCurrency } from '@/utils/amounts';
import { DataError } from '@/utils/dataError';
import { shortName } from '@/utils/texts';
import { AccountHelpers } from '@/wallet/accountHelpers';
import type { AssetFields } from '@/wallet/accounts/assetRecords';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import type { AppThunk } from '../thunk';
import { fetchAssetPrice } from './price';

/** An asset with what the payer could spend of it, once there is a payer. */
export type PaymentToken = AssetFields & { isTRC20: boolean; isERC20: boolean; value?: string };

export interface QrCodePaymentState {
  /** The receiver's address is being checked. */
  loading: boolean;
  token: Partial<PaymentToken>;
  /** The chain's own coin. */
  feeToken: Partial<PaymentToken>;
  /** What the amount is worth in `currency`. */
  currencyPrice: number | string;
  /** Of the receiver; empty when it isn't valid. */
  address: string;
  isValidAddress: boolean;
  /** In units of the token. */
  amount: number | string;
  currency: string;
}

const initialState: QrCodePaymentState = {
  loading: true,
  token: {},
  feeToken: {},
  currencyPrice: 0,
  address: '',
  isValidAddress: true,
  amount: 0,
  currency: '',
};

/** @public */
export const Types = {
  LOADING: 'qrCode@loading',
  LOAD_TOKEN_DATA: 'qrCode@loadTokenData',
  SET_ADDRESS: 'qrCode@setAddress',
  RESET_REDUCER: 'qrCode@resetReducer',
} as const;

const loadingSet = createAction<boolean>(Types.LOADING);
const tokenDataLoaded = createAction<
  Pick<QrCodePaymentState, 'token' | 'feeToken' | 'currencyPrice' | 'amount' | 'currency'>
>(Types.LOAD_TOKEN_DATA);
const addressSet = createAction<Pick<QrCodePaymentState, 'address' | 'isValidAddress'>>(Types.SET_ADDRESS);
const reset = createAction<QrCodePaymentState>(Types.RESET_REDUCER);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(loadingSet, (state, { payload }) => ({ ...state, loading: payload }))
    .addCase(tokenDataLoaded, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(addressSet, (state, { payload }) => ({ ...state, ...payload, loading: false }))
    .addCase(reset, (_, { payload }) => payload),
);

/** Counts the payments: an answer that comes when its payment was left is of no use to the next one. */
let payment = 0;

export const resetReducer = (): AppThunk => (dispatch) => {
  payment++;
  dispatch(reset(initialState));
};

/**
 * What an invoice asks for, in units of the asset, and what that is worth in the asset's currency. An amount that nobody
 * can pay, such as a part of the smallest unit, comes to nothing.
 */
export async function readAmount(
  asked: string | number,
  currency: string,
  { abbr, price, precision, currency: ownCurrency }: Partial<AssetFields>,
): Promise<{ amount: string; currencyPrice: string }> {
  const text = String(asked);
  const [unitPrice, decimals] = [price ?? 0, precision ?? 0];
  if (!/^\d+\.?\d*$/.test(text)) return { amount: '0', currencyPrice: '0' };
  if (!currency) {
    const amount = new BigNumber(text);
    const isPayable = (amount.decimalPlaces() ?? 0) <= decimals;
    return { amount: isPayable ? amount.toFixed() : '0', currencyPrice: convertTokenToCurrency(amount, unitPrice) };
  }
  if (!unitPrice) throw new DataError(t('send.step1.error.withoutPrice', { token: shortName(abbr ?? '') }));
  let fiat = text;
  if (currency !== ownCurrency) {
    try {
      const answer = await convertAmountBetweenCurrencies(text, currency, ownCurrency ?? '');
      fiat = new BigNumber(answer.convertedCurrencyAmount).toFixed();
    } catch (error) {
      logError('scan_convert_qrCode_currency', error);
      throw new DataError(t('scanPayment.error.convertCurrency'));
    }
  }
  const amount = new BigNumber(convertCurrencyToToken(fiat, unitPrice, decimals)).toFixed();
  return { amount, currencyPrice: fiat };
}

export const validateAddress =
  (assetId: string, address: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const own = payment;
    dispatch(loadingSet(true));
    let checked = { address: '', isValidAddress: false };
    try {
      const family = openAccountsStore().getAsset(assetId)?.family as CoinId;
      const formatted = AccountHelpers.formatAddress(address, family);
      checked = { address: formatted, isValidAddress: await walletSdk.validateAddress(family, formatted) };
    } catch (error) {
      logError('pe_qr_code_reducer_validate_error', error);
    }
    if (own === payment) dispatch(addressSet(checked));
  };

/** Answers what keeps the invoice from being paid; null when it is loaded. */
export const loadTokenData =
  (assetId: string, asked: string | number, payer = '', invoiceCurrency = ''): AppThunk<Promise<string | null>> =>
  async (dispatch) => {
    const own = payment;
    try {
      const store = openAccountsStore();
      // The price decides how much is paid.
      const { abbr = '', price } = store.getAsset(assetId) ?? {};
      if (invoiceCurrency) await dispatch(fetchAssetPrice(assetId, abbr, undefined, { forceUpdate: !price }));
      const [asset, coin] = [store.getAsset(assetId), store.getAsset(store.getAsset(assetId)?.family ?? '')];
      if (!asset || !coin) throw new DataError(t('scanPayment.error.token'));
      const { amount, currencyPrice } = await readAmount(asked, invoiceCurrency, asset);
      if (!new BigNumber(amount).gt(0)) throw new DataError(t('scanPayment.error.amount'));
      if (own !== payment) return null;

      const withBalance = (asset: PaymentToken): PaymentToken => ({
        ...asset,
        ...(payer && { value: store.getBalancesController(payer, asset.family).withStaking(asset.id).value }),
      });
      const tokens = { token: withBalance(asset), feeToken: withBalance(coin) };
      dispatch(tokenDataLoaded({ ...tokens, amount, currencyPrice, currency: asset.currency ?? '' }));
      return null;
    } catch (error) {
      logError('pe_load_qr_code_reducer_error', error);
      if (own === payment) dispatch(loadingSet(false));
      return error instanceof DataError ? error.message : t('scanPayment.error.code');
    }
  };
