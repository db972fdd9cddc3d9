/** The address book: the user's accounts and contacts on one chain. Most changes need the PIN. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { ACCOUNT_TYPE, COIN, type CoinId } from '@wallet-sdk/coins';
import { Family, type GradientColors } from '@/config/colors';
import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { showAlert } from '@/platform/dialogs';
import { dismissAllModals } from '@/platform/navigation/navigation';
import type { Account2 } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { type Contact2, openContactsStore } from '@/wallet/contactsStore';
import { type ContactDraft, saveContact } from '@/wallet/saveContact';
import { walletSdk } from '@/wallet/sdk';
import type { AppThunk } from '../thunk';
import { loadAccounts, updateAccountItem } from './accounts';
import { changeCurrentAddress } from './assetControl';
import { resetPortfolioTimer } from './portfolio';

/**
 * Shared by the account and contact rows. The colour is looked up by family, and null stands for a
 * family without an entry in `Family`.
 */
interface ChainColor {
  familyColor: GradientColors | null;
}

/**
 * A row built by `loadAllAccounts`. It leaves out the record's `id`, and a missing alias becomes
 * an empty string, so `alias` is never undefined here.
 */
interface AddressBookAccount extends Omit<Account2, 'id'>, ChainColor {
  alias: string;
  /** The amount of the chain's main coin that the account can spend. */
  value: string;
  /** True if the balance is unknown because it was never read from the chain. */
  isUnread: boolean;
  /**
   * Belongs to the chain's main coin, so it is the same in all rows of one load. Undefined if the
   * store has no asset for the chain.
   */
  precision: number | undefined;
}

interface AddressBookContact extends Contact2, ChainColor {}

export interface ChosenContact {
  address: string | null;
  name: string | null;
  alias: string | null;
}

interface AddressBookState {
  accounts: readonly AddressBookAccount[];
  contacts: readonly AddressBookContact[];
  /** True while a change that needs the PIN is being carried out. */
  syncing: boolean;
  /** Error message of the last failed change of a contact. */
  error: string | null;
  /**
   * The chain whose contacts `syncContacts` loads again. `loadAllAccounts` and `loadAllContacts`
   * take their own family and leave this field alone, so it has to be set separately when the
   * screen moves to another chain.
   */
  family: CoinId;
  /** The contact that the user has chosen as the recipient in a form. */
  contact: ChosenContact;
  /** The selected tab: 0 for the accounts, 1 for the contacts. */
  currentTabIndex: number;
}

/**
 * Stands for "nothing chosen". Pass it to `setContact` to clear the recipient.
 */
export const noContact: ChosenContact = { address: null, name: null, alias: null };

const initialState: AddressBookState = {
  accounts: [],
  contacts: [],
  syncing: false,
  error: null,
  family: COIN.BTC,
  contact: noContact,
  currentTabIndex: 0,
};

/** @public */
export const Types = {
  SET_FAMILY: 'address@setFamily',
  SET_CONTACT: 'addressbook@setContact',
  ACCOUNTS: 'addressbook@accounts',
  CONTACTS: 'addressbook@contacts',
  SYNCING_INIT: 'addressbook@syncingInit',
  SYNCING: 'addressbook@syncing',
  SYNCING_DONE: 'addressbook@syncingDone',
  MODAL_OPEN: 'addressbook@smodalOPen',
  MODAL_CLOSE: 'addressbook@smodalOClose',
  UPDATE_CONTACT_ERROR: 'addressbook@updateContactError',
  CURRENT_TAB_INDEX: 'addressbook@currentTabIndex',
} as const;

/**
 * Records the family but loads nothing: `accounts` and `contacts` keep their old rows until they
 * are loaded for the new family.
 */
export const setFamily = createAction<CoinId>(Types.SET_FAMILY);
export const setContact = createAction<ChosenContact>(Types.SET_CONTACT);
const accountsLoaded = createAction<readonly AddressBookAccount[]>(Types.ACCOUNTS);
const contactsLoaded = createAction<readonly AddressBookContact[]>(Types.CONTACTS);
const syncingStarted = createAction(Types.SYNCING_INIT);
const syncingDone = createAction(Types.SYNCING_DONE);
const contactFormOpened = createAction(Types.MODAL_OPEN);
const contactFailed = createAction<string>(Types.UPDATE_CONTACT_ERROR);
export const setCurrentTabIndex = createAction<number>(Types.CURRENT_TAB_INDEX);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(setFamily, (state, { payload }) => ({ ...state, family: payload }))
    .addCase(setContact, (state, { payload }) => ({ ...state, contact: payload }))
    .addCase(accountsLoaded, (state, { payload }) => ({ ...state, accounts: payload }))
    .addCase(contactsLoaded, (state, { payload }) => ({ ...state, contacts: payload }))
    .addCase(syncingStarted, (state) => ({ ...state, syncing: true }))
    .addCase(syncingDone, (state) => ({ ...state, syncing: false }))
    .addCase(contactFormOpened, (state) => ({ ...state, error: null }))
    .addCase(contactFailed, (state, { payload }) => ({ ...state, error: payload }))
    .addCase(setCurrentTabIndex, (state, { payload }) => ({ ...state, currentTabIndex: payload })),
);

const familyColor = (family: CoinId) => Family[family] ?? null;

const alertUser = (message: TextKey) => showAlert({ title: t('settings.addressBook.message'), message: t(message) });

/**
 * Asks for the PIN and then carries out a change with it. `syncing` is true meanwhile, so that the screen can show a
 * loading indicator.
 */
const withPin =
  (change: (pin: string) => Promise<void>): AppThunk<Promise<void>> =>
  async (dispatch) =>
    askPin(async (pin) => {
      // Dispatched inside the callback, so `syncing` stays false while the PIN is still being
      // asked for.
      dispatch(syncingStarted());
      // There is no catch here: if `change` fails, `syncing` is cleared and the error goes on to
      // `askPin`. Changes that want to report an error themselves have to catch it.
      try {
        await change(pin);
      } finally {
        dispatch(syncingDone());
      }
    });

/**
 * Loads the accounts of a chain from the store, including the hidden ones. `excludeWatchOnly`
 * leaves out accounts of the type READONLY. The flag isn't remembered, so a later call without it
 * lists them again.
 */
export const loadAllAccounts =
  (family: CoinId, excludeWatchOnly = false): AppThunk =>
  (dispatch) => {
    const store = openAccountsStore();
    // The family id also serves as the asset id of the chain's main coin, here and in `holding`
    // below.
    const precision = store.getAsset(family)?.precision;
    const accounts = store
      .allObjects()
      .records.filter(
        (account) => account.family === family && !(excludeWatchOnly && account.type === ACCOUNT_TYPE.READONLY),
      );
    const rows = accounts.map(({ id: _id, alias, ...account }): AddressBookAccount => {
      const { value, isUnread } = store.getBalancesController(account.address, family).holding(String(family));
      return { ...account, alias: alias ?? '', familyColor: familyColor(family), value, isUnread, precision };
    });
    // Puts hidden accounts last. `Number` turns `hide` into 0 or 1: for A (hidden), B and C,
    // comparing A with B gives 1 - 0 = 1, so A moves behind B. B and C give 0 and keep their
    // order, because the sort is stable.
    dispatch(accountsLoaded([...rows].sort((one, other) => Number(one.hide) - Number(other.hide))));
  };

export const loadAllContacts =
  (family: CoinId): AppThunk =>
  (dispatch) => {
    const contacts = openContactsStore().findBy('family == $0', family).records;
    dispatch(contactsLoaded(contacts.map((contact) => ({ ...contact, familyColor: familyColor(family) }))));
  };

/**
 * Updates the account rows after an account was hidden or deleted. If that account was selected, selects the chain's
 * oldest account instead. @public
 */
export const updateGlobalAccounts =
  ({ address, family }: Pick<Account2, 'address' | 'family'>): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { assetControl } = getState();
    // The rows in the slice `accounts` belong to the selected chain, so a change on another chain
    // doesn't touch them.
    if (family !== assetControl.family) return;
    const { currentAddress, selectedAsset } = assetControl;
    // Read after the caller has changed the store, so a deleted account can't be picked. Undefined
    // if the chain has no account left; then the selection stays and just the rows are loaded
    // again.
    const oldest = openAccountsStore().filterByFamily(family).records[0];
    if (selectedAsset.size > 0 && address === currentAddress && oldest) {
      await dispatch(changeCurrentAddress(oldest.address, family));
    }
    // An empty `selectedAsset` may be passed, because `loadAccounts` returns at once if the id or
    // family is missing.
    dispatch(loadAccounts(selectedAsset));
  };

/**
 * Address and family together identify an account or a contact. The address alone isn't enough, as
 * the same one may be used on several chains.
 */
type AccountKey = Pick<Account2, 'address' | 'family'>;

export const toggleHideAccount =
  (account: AccountKey): AppThunk<Promise<void>> =>
  async (dispatch) => {
    // The store has to change first, because the steps below read their rows from it.
    openAccountsStore().toggleHide(account.address, account.family);
    dispatch(loadAllAccounts(account.family));
    dispatch(resetPortfolioTimer());
    await dispatch(updateGlobalAccounts(account));
  };

/**
 * Unlike `toggleHideAccount`, this leaves the selected account as it is. The timer is reset so
 * that the home screen fetches its amounts again.
 */
export const toggleShowOnHome =
  ({ address, family }: AccountKey): AppThunk =>
  (dispatch) => {
    openAccountsStore().toggleShowOnHome(address, family);
    dispatch(loadAllAccounts(family));
    dispatch(resetPortfolioTimer());
  };

export const updateAccount =
  ({ address, family, name, alias }: ContactDraft): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    openAccountsStore().updateAlias(address, family, name, alias);
    await dismissAllModals();
    dispatch(loadAllAccounts(family));
    // Patches the name and alias in the loaded row and keeps its balances. Does nothing if the
    // account isn't among the loaded rows.
    dispatch(updateAccountItem({ address, family, name, alias }));
    // The slice `assetControl` contains the name of the selected account, so it has to be updated, too.
    const { assetControl } = getState();
    // Selecting the same account again makes `assetControl` take over the new name.
    if (address === assetControl.currentAddress && family === assetControl.family) {
      await dispatch(changeCurrentAddress(address, family));
    }
  };

/**
 * Deletes an account after the PIN was given. A failure is logged and not passed on, so the
 * promise doesn't tell the caller whether the account is gone.
 */
export const deleteAccount =
  (account: AccountKey): AppThunk<Promise<void>> =>
  (dispatch) => {
    const { address, family } = account;
    return dispatch(
      withPin(async (pin) => {
        try {
          // The SDK comes first: if it fails or reports no success, the error skips the steps
          // below, and the account stays in the store and in the lists.
          const { success } = await walletSdk.deleteAccount(pin, family, address);
          if (!success) throw new Error(`Could not delete the account with address ${address}`);
          await openAccountsStore().deleteAccount(address, family);
          dispatch(loadAllAccounts(family));
          dispatch(resetPortfolioTimer());
          await dispatch(updateGlobalAccounts(account));
        } catch (error) {
          logError('cv_delete_account_error', error);
        }
      }),
    );
  };

/**
 * Synchronises the address book with the copy on the server, which may add contacts. Resolves with whether that worked.
 */
const syncContacts =
  (pin: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const isSynced = await openContactsStore().syncContacts(pin);
    // Runs even if the synchronisation reports false. It loads the family of this slice, which
    // needn't be the family of the contact just changed.
    dispatch(loadAllContacts(getState().addressbook.family));
    return isSynced;
  };

export const syncAddressBook = (): AppThunk<Promise<void>> => (dispatch) =>
  dispatch(
    withPin(async (pin) => {
      if (!(await dispatch(syncContacts(pin)))) alertUser('settings.addressBook.syncError');
    }),
  );

export const addContact =
  (family: CoinId): AppThunk =>
  (dispatch) =>
    open('addressbook.addcontact', {
      family,
      type: 'ADD',
      // Runs when the form is submitted. `addWithPin` handles a failed save itself, so this catch
      // gets the errors of the PIN request and those thrown while synchronising.
      onSubmit: async (contact) => {
        try {
          await dispatch(withPin((pin) => dispatch(addWithPin(contact, pin))));
        } catch (error) {
          logError('cv_add_contact_error', error);
          alertUser('settings.addressBook.syncError');
        }
      },
    });

const addWithPin =
  (contact: ContactDraft, pin: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await saveContact(contact);
      // Must come before `syncContacts`, which loads the contacts of the slice's family. With the
      // initial family BTC and a new TRX contact, the list would otherwise switch back to the BTC
      // contacts after the synchronisation.
      dispatch(setFamily(contact.family));
      dispatch(loadAllContacts(contact.family));
    } catch (error) {
      logError('cv_add_contact_error', error);
      alertUser('settings.addressBook.syncError');
      // A contact that couldn't be saved leaves nothing to synchronise.
      return;
    }
    await dispatch(syncContacts(pin));
  };

/**
 * Changes the name and alias of a contact, first in the local store and then on the server. A
 * failed local change is reported through `error` in the state, not by an alert as in `addContact`
 * and `deleteContact`.
 */
export const updateContact =
  ({ address, family, name, alias }: ContactDraft): AppThunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      withPin(async (pin) => {
        const store = openContactsStore();
        try {
          await store.updateAlias(address, family, name, alias);
          dispatch(loadAllContacts(family));
        } catch (error) {
          logError('cv_update_contact_error', error);
          dispatch(contactFailed(t('settings.addressBook.syncError')));
          return;
        }
        // Outside the try block, so `error` is set for a failed local change but not for a failed
        // synchronisation. The local change stays in either case.
        await dispatch(syncContacts(pin));
      }),
    );

export const deleteContact =
  ({ address, family }: AccountKey): AppThunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      withPin(async (pin) => {
        const store = openContactsStore();
        try {
          // Awaited before the reload, so that the list is read without the deleted contact. If it
          // fails, the list stays and the server isn't contacted.
          await store.deleteByAddressAndFamily(address, family);
          dispatch(loadAllContacts(family));
        } catch (error) {
          logError('cv_delete_contact_error', error);
          alertUser('settings.addressBook.syncError');
          return;
        }
        await dispatch(syncContacts(pin));
      }),
    );
