/**
 * The tokens of the selected account on the chain of the selected coin. Their amounts are read from the chain, and not
 * from the back end that the home screen uses.
 */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { logError } from '@/config/logging';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { fetchTronTokens } from '@/services/api/tronIndexer';
import { ChainService } from '@/services/chains/ChainService';
import { formatSignPrice, type PortfolioRow, parseTotalPrice } from '@/store/assetRows';
import { displayCurrency, formatAmount, UNKNOWN_AMOUNT, weiToNumber } from '@/utils/amounts';
import { isMainToken } from '@/utils/assets';
import { latest } from '@/utils/latest';
import { validateId } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { assetByFamily } from '../assetOrder';
import { showAtHome, tokensNewToHome } from '../publishedTokens';
import type { AppThunk } from '../thunk';
import { balancesOutdated, fetchPortfolio } from './portfolio';

export interface BalanceTokenRow extends PortfolioRow {
  sign: string;
}

interface BalanceTokensState {
  loading: boolean;
  tokens: readonly BalanceTokenRow[];
  error: boolean;
}

/** @public */
export const Types = {
  FETCH: 'balanceTokens@fetch',
  FETCH_SUCCESS: 'balanceTokens@fetchSuccess',
  FETCH_ERROR: 'balanceTokens@fetchError',
} as const;

type Changes = Partial<Pick<BalanceTokensState, 'tokens' | 'error'>>;

const fetchStarted = createAction<Changes>(Types.FETCH);
const fetched = createAction<Pick<BalanceTokensState, 'tokens'>>(Types.FETCH_SUCCESS);
const fetchFailed = createAction<Changes>(Types.FETCH_ERROR);

export default createReducer({ loading: false, tokens: [], error: false } as BalanceTokensState, (builder) =>
  builder
    .addCase(fetchStarted, (state, { payload }) => ({ ...state, ...payload, loading: true }))
    .addCase(fetched, (_, { payload }) => ({ ...payload, loading: false, error: false }))
    .addCase(fetchFailed, (state, { payload }) => ({ ...state, ...payload, loading: false })),
);

function valued(row: PortfolioRow, amount: BigNumber): BalanceTokenRow {
  const total = parseTotalPrice(amount, row.price);
  const { sign, price } = formatSignPrice(total);
  return {
    ...row,
    amount: amount.toNumber(),
    displayBalance: formatAmount(amount, row.precision),
    displayPrice: displayCurrency(price),
    sign,
    totalPrice: Number(total ?? 0),
  };
}

const empty = (row: PortfolioRow): BalanceTokenRow => ({
  ...row,
  amount: 0,
  displayBalance: formatAmount(0, 2),
  displayPrice: displayCurrency(0),
  sign: '',
  totalPrice: 0,
});

/** Returns a row with the token's stored balance. If the balance was never read, the row shows it as unknown. */
function stored(row: PortfolioRow, address: string): BalanceTokenRow {
  const { total, staked, isUnread } = openAccountsStore().getBalancesController(address, row.family).holding(row.id);
  if (!isUnread) return valued(row, new BigNumber(total).plus(staked ?? 0));
  return { ...empty(row), displayBalance: UNKNOWN_AMOUNT, displayPrice: UNKNOWN_AMOUNT };
}

const isZel = ({ id }: PortfolioRow) => validateId(id, ZEL_TOKEN_ADDRESS);

const heldTokens = async (family: CoinId, address: string) =>
  family === COIN.TRX
    ? fetchTronTokens(address)
    : Object.values((await walletSdk.getNetworkAccount(family, address)).tokens);

const readTokens =
  (family: CoinId, address: string): AppThunk<Promise<BalanceTokenRow[]>> =>
  async (dispatch, getState) => {
    const findRows = () => assetByFamily(family, getState().portfolio.list);
    const readsZel = family === COIN.TRX && findRows().some(isZel);
    const [tokens, staked] = await Promise.all([
      heldTokens(family, address),
      readsZel ? new ChainService(COIN.TRX).stakingBalance([address], ZEL_TOKEN_ADDRESS) : [],
    ]);
    const held = new Map(tokens.map(({ id, balance }) => [id.toLowerCase(), balance]));
    // The rows that this function returns come from the home screen's list. So a token that the account has received
    // for the first time must first be added to the home screen.
    const isHeld = ({ id }: { id: string }) => Number(held.get(id.toLowerCase()) ?? 0) > 0;
    const received = (await tokensNewToHome()).filter((token) => token.family === family && isHeld(token));
    if (received.length > 0) {
      // A refresh of the home screen adds received tokens, too, but only those of accounts that are included in the
      // home screen. The selected account may not be one of them.
      await showAtHome(received);
      await dispatch(fetchPortfolio({ forceUpdate: true }));
    }
    // An account can only send a token if the account has a balance record for it. So missing records are created.
    for (const { id } of findRows().filter(isHeld)) openAccountsStore().addMissingBalances(id);
    return findRows().map((row) => {
      const balance = held.get(row.id.toLowerCase());
      const stake = isZel(row) ? (staked[0]?.stakingBalance ?? 0) : 0;
      if (balance === undefined && Number(stake) === 0) return empty(row);
      return valued(row, new BigNumber(weiToNumber(balance, row.precision)).plus(stake));
    });
  };

/** Helps to ignore responses for an account that isn't selected any more. */
const askForTokens = latest();
let shownAccount = '';

/**
 * Refreshes the tokens of the selected account. Resolves with false if they couldn't be read. With `isQuiet`, a failure
 * changes neither the amounts on the screen nor the error message.
 */
export const loadTokens =
  ({ isQuiet = false } = {}): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { currentAddress, selectedAsset } = getState().assetControl;
    const id = selectedAsset.get('id') ?? '';
    const family = selectedAsset.get('family');
    if (!currentAddress || family === undefined || !isMainToken(id) || !selectedAsset.get('hasTokens')) return true;
    // A quiet load isn't started while another load is running. The quiet load would replace the running one, and the
    // user wouldn't be told if the quiet load failed.
    if (isQuiet && getState().balanceTokens.loading) return true;
    const isLatest = askForTokens();
    const account = `${family}-${currentAddress}`;
    // Removes the balances of the account that was shown before, so that they aren't shown for this account.
    dispatch(fetchStarted({ ...(account !== shownAccount && { tokens: [] }), ...(!isQuiet && { error: false }) }));
    shownAccount = account;
    try {
      const tokens = await dispatch(readTokens(family, currentAddress));
      if (isLatest()) dispatch(fetched({ tokens }));
      const hasChanged = (row: BalanceTokenRow) => row.amount !== stored(row, currentAddress).amount;
      dispatch(balancesOutdated(tokens.filter(hasChanged).map((row) => row.id)));
      return true;
    } catch (error) {
      logError('pelora_sync_tokens_error', error);
      const rows = assetByFamily(family, getState().portfolio.list);
      const failure = { tokens: rows.map((row) => stored(row, currentAddress)), error: true };
      if (isLatest()) dispatch(fetchFailed(isQuiet ? {} : failure));
      return false;
    }
  };
