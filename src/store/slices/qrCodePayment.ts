/** The invoice that the user is paying: its asset, amount and receiver. */

import { createAction, createReducer } from '@reduxjs/toolkit';
import { BigNumber } from 'bignumber.js';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { convertAmountBetweenCurrencies } from '@/services/api/prices';
import { convertCurrencyToToken, convertTokenToCurrency } from '@/utils/amounts';
import { DataError } from '@/utils/dataError';
import { latest } from '@/utils/latest';
import { shortName } from '@/utils/texts';
import { AccountHelpers } from '@/wallet/accountHelpers';
import type { AssetFields } from '@/wallet/accounts/assetRecords';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import type { AppThunk } from '../thunk';
import { syncBalance } from './accounts';
import { fetchAssetPrice } from './price';

/**
 * An asset. `value` is the amount that the account chosen for the payment can spend. `value` is missing until the user
 * has chosen an account.
 */
export type PaymentToken = AssetFields & { isTRC20: boolean; isERC20: boolean; value?: string };

export interface QrCodePaymentState {
  /** True while the receiver's address is being checked. */
  loading: boolean;
  token: Partial<PaymentToken>;
  /** The main coin of the token's chain, in which the network fee is paid. */
  feeToken: Partial<PaymentToken>;
  /** The value of `amount` in `currency`. */
  currencyPrice: number | string;
  /** The receiver's address. Empty until the address has been checked, and also if the check itself failed. */
  address: string;
  isValidAddress: boolean;
  /** The amount to pay in coins or tokens, such as 0.01 BTC, not in base units. */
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

/** Increased with each payment, so that late responses for an earlier payment can be recognised and ignored. */
let currentPayment = 0;

export const resetReducer = (): AppThunk => (dispatch) => {
  currentPayment++;
  dispatch(reset(initialState));
};

/**
 * Converts an invoice amount to an amount of the asset, such as 0.01 BTC. An invoice amount without a `currency` is an
 * amount of the asset already.
 *
 * Also returns `currencyPrice`, the value of that amount in the currency in which the asset's price is given. Returns 0
 * for an amount that can't be paid, such as one with more decimals than the asset has.
 */
export async function readAmount(
  asked: string | number,
  currency: string,
  { abbr, price, precision, currency: ownCurrency }: Partial<AssetFields>,
): Promise<{ amount: string; currencyPrice: string }> {
  const text = String(asked);
  const unitPrice = price ?? 0;
  const decimals = precision ?? 0;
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
    const thisPayment = currentPayment;
    dispatch(loadingSet(true));
    let checked = { address: '', isValidAddress: false };
    try {
      const asset = openAccountsStore().getAsset(assetId);
      if (!asset) throw new Error(`There is no asset ${assetId}`);
      const { family } = asset;
      const formatted = AccountHelpers.formatAddress(address, family);
      checked = { address: formatted, isValidAddress: await walletSdk.validateAddress(family, formatted) };
    } catch (error) {
      logError('pe_qr_code_reducer_validate_error', error);
    }
    if (thisPayment === currentPayment) dispatch(addressSet(checked));
  };

/**
 * Returns the asset of an invoice and the main coin of its chain. If `payer` is an address, also returns how much of them
 * this account can spend.
 */
function readAssets(assetId: string, payer: string) {
  const store = openAccountsStore();
  const asset = store.getAsset(assetId);
  const coin = store.getAsset(asset?.family ?? '');
  if (!asset || !coin) throw new DataError(t('scanPayment.error.token'));
  const withBalance = (one: PaymentToken): PaymentToken => ({
    ...one,
    ...(payer && { value: store.getBalancesController(payer, one.family).withStaking(one.id).value }),
  });
  return { token: withBalance(asset), feeToken: withBalance(coin) };
}

/**
 * Loads the asset and the amount of an invoice. Resolves with null if the invoice can be paid, and with an error
 * message otherwise.
 */
export const loadTokenData =
  (assetId: string, asked: string | number, payer = '', invoiceCurrency = ''): AppThunk<Promise<string | null>> =>
  async (dispatch) => {
    const thisPayment = currentPayment;
    try {
      // If the invoice's amount is in a currency such as USD, the asset's price decides how much of the asset is paid.
      // So the price is refreshed first.
      const { abbr = '', price } = openAccountsStore().getAsset(assetId) ?? {};
      if (invoiceCurrency) await dispatch(fetchAssetPrice(assetId, abbr, undefined, { forceUpdate: !price }));
      const assets = readAssets(assetId, payer);
      const { amount, currencyPrice } = await readAmount(asked, invoiceCurrency, assets.token);
      if (!new BigNumber(amount).gt(0)) throw new DataError(t('scanPayment.error.amount'));
      if (thisPayment !== currentPayment) return null;
      dispatch(tokenDataLoaded({ ...assets, amount, currencyPrice, currency: assets.token.currency ?? '' }));
      return null;
    } catch (error) {
      logError('pe_load_qr_code_reducer_error', error);
      if (thisPayment === currentPayment) dispatch(loadingSet(false));
      return error instanceof DataError ? error.message : t('scanPayment.error.code');
    }
  };

/** Helps to ignore balances that arrive after the user has chosen another account. */
const beginRefresh = latest();

/**
 * Fetches the balances of the account that pays. The stored ones may be missing or outdated, for example if the account
 * has only just been restored, or has just received money. If the balances can't be fetched, the stored ones stay.
 *
 * The chain may report other decimals for a token than those that were stored. Resolves with null if the invoice's amount
 * can still be paid, and with an error message otherwise.
 */
export const refreshPayer =
  (assetId: string, payer: string): AppThunk<Promise<string | null>> =>
  async (dispatch, getState) => {
    const thisPayment = currentPayment;
    const isLatest = beginRefresh();
    const { family } = readAssets(assetId, payer).token;
    const ids = new Set([assetId, String(family)]);
    await Promise.all([...ids].map((id) => dispatch(syncBalance(payer, family, id, { forceUpdate: true }))));
    if (thisPayment !== currentPayment || !isLatest()) return null;
    const assets = readAssets(assetId, payer);
    const { amount, currencyPrice, currency } = getState().qrCodePayment;
    if ((new BigNumber(amount).decimalPlaces() ?? 0) > assets.token.precision) return t('scanPayment.error.amount');
    dispatch(tokenDataLoaded({ ...assets, amount, currencyPrice, currency }));
    return null;
  };
