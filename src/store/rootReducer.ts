/** Combines all slices to the state of the app. */
import { combineReducers } from '@reduxjs/toolkit';
import accounts from './slices/accounts';
import addAccount from './slices/addAccount';
import addressbook from './slices/addressbook';
import assetControl from './slices/assetControl';
import balanceFilter from './slices/balanceFilter';
import balanceTokens from './slices/balanceTokens';
import buyCrypto from './slices/buyCrypto';
import coins from './slices/coins';
import freeze from './slices/freeze';
import globals from './slices/globals';
import portfolio from './slices/portfolio';
import portfolioFilter from './slices/portfolioFilter';
import price from './slices/price';
import qrCodePayment from './slices/qrCodePayment';
import referral from './slices/referral';
import restore from './slices/restore';
import review from './slices/review';
import selectAccounts from './slices/selectAccounts';
import selectTokenList from './slices/selectTokenList';
import staking from './slices/staking';
import swap from './slices/swap';
import tokenInfo from './slices/tokenInfo';
import transactionDetails from './slices/transactionDetails';
import transactions from './slices/transactions';
import translations from './slices/translations';
import vote from './slices/vote';

/**
 * Each key is the name under which a slice's state is read, such as `state.portfolio`, so renaming
 * a key breaks the code that reads it. `combineReducers` passes every action to each of these
 * reducers, but a reducer sees just its own part of the state. A change that depends on two slices
 * therefore belongs in a thunk, or in an action that carries the data needed.
 */
export const rootReducer = combineReducers({
  accounts,
  addAccount,
  addressbook,
  assetControl,
  balanceFilter,
  balanceTokens,
  freeze,
  globals,
  portfolio,
  portfolioFilter,
  price,
  referral,
  restore,
  selectAccounts,
  selectTokenList,
  swap,
  transactionDetails,
  transactions,
  vote,
  qrCodePayment,
  staking,
  translations,
  review,
  buyCrypto,
  tokenInfo,
  coins,
});

/**
 * Derived from the reducer, so a slice that is added above appears in this type without a second
 * list.
 */
export type RootState = ReturnType<typeof rootReducer>;
