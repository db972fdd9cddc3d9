/**
 * State and actions of the forms for adding accounts: how many accounts to add, the check of an address, and adding the
 * accounts.
 */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { ACCOUNT_TYPE, type CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import { latest } from '@/utils/latest';
import { isHexString } from '@/utils/texts';
import { AccountHelpers } from '@/wallet/accountHelpers';
import type { Account2 } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { getSecretsController, type NewAccountRequest } from '@/wallet/secretsController';
import type { AppThunk } from '../thunk';

export interface AddAccountState {
  accountNumber: number;
  isValidAddress: boolean;
}

const initialState: AddAccountState = { accountNumber: 1, isValidAddress: false };

/** @public */
export const Types = {
  INCREASE_DECREASE: 'addAccount@increaseDecreaseAccountNumber',
  CLEAN_STORE: 'addAccount@@cleanStore',
  VALIDATE_ADDRESS: 'addAccount@validateAddress',
} as const;

const numberChanged = createAction<number>(Types.INCREASE_DECREASE);
const storeCleaned = createAction<AddAccountState>(Types.CLEAN_STORE);
const addressValidated = createAction<boolean>(Types.VALIDATE_ADDRESS);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(numberChanged, (state, { payload }) => ({ ...state, accountNumber: payload }))
    .addCase(storeCleaned, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(addressValidated, (state, { payload }) => ({ ...state, isValidAddress: payload })),
);

const MAX_ACCOUNTS = 99;

export const cleanStore = () => storeCleaned(initialState);

export const increaseAccountNumber = (): AppThunk => (dispatch, getState) =>
  void dispatch(numberChanged(Math.min(getState().addAccount.accountNumber + 1, MAX_ACCOUNTS)));

export const decreaseAccountNumber = (): AppThunk => (dispatch, getState) =>
  void dispatch(numberChanged(Math.max(getState().addAccount.accountNumber - 1, 1)));

const validate = latest();

export const validateAddress =
  (family: CoinId, address: string): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const isLatest = validate();
    const isValid = await walletSdk
      .validateAddress(family, AccountHelpers.formatAddress(address, family))
      .catch(() => false);
    if (isLatest()) dispatch(addressValidated(isValid));
    return isValid;
  };

/**
 * Returns whether a name is one that the wallet gives automatically: the prefix and a number, such as "Account 3".
 * @public
 */
export function isDefaultName(name: string, prefix: string): boolean {
  return new RegExp(`^${prefix} [1-9]\\d*$`, 'i').test(name);
}

export function getNextAccountName(family: CoinId, kind = ''): string {
  const prefix = kind === 'watch' ? 'Watch' : 'Account';
  const accounts = openAccountsStore().findBy('family == $0', family).records;
  const isOfKind = ({ type }: Account2) => (type === ACCOUNT_TYPE.READONLY) === (kind === 'watch');
  const count = accounts.filter(isOfKind).length;
  const lastNamed = accounts.findLast(({ name }) => isDefaultName(name, prefix));
  const lastNumber = Number(lastNamed?.name.slice(prefix.length) ?? 0);
  return `${prefix} ${Math.max(count, lastNumber) + 1}`;
}

/** Returns a typed private key without spaces and "0x", or null if the text isn't a private key. */
function typedPrivateKey(typed: string): string | null {
  const key = typed.trim().replace(/^0x/i, '');
  return isHexString(key) && key.length >= 64 ? key : null;
}

/** Returns the address of a typed private key, or a single space if the text isn't a private key. */
export async function addressByPK(typed: string, family: CoinId): Promise<string> {
  const key = typedPrivateKey(typed);
  if (!key) return ' ';
  try {
    return (await walletSdk.getAddressFromPK(family, key)).address;
  } catch (error) {
    logError('cv_fetch_address_by_pk_error', error);
    return ' ';
  }
}

/** Adds an account. Resolves with the account, or with only its family if the account couldn't be added. */
export async function addNewAccount(
  pin: string,
  type: NewAccountRequest['type'],
  family: CoinId,
  name: string,
  address: string,
  privateKey?: string,
  showOnHome = true,
): Promise<Account2 | { family: CoinId }> {
  try {
    const controller = await getSecretsController();
    return await controller.addAccount(pin, {
      accountName: name || getNextAccountName(family, type),
      coin: family,
      publicKey: AccountHelpers.formatAddress(address, family),
      privateKey: (privateKey && typedPrivateKey(privateKey)) || undefined,
      type,
      vaultNumber: 0,
      showOnHome,
      createdAt: Date.now(),
    });
  } catch (error) {
    logError('pe_add_account_error', error);
    return { family };
  }
}
