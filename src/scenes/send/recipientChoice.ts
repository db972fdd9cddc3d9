import { BigNumber } from 'bignumber.js';
import { XRP_RESERVED_BALANCE } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { askPin } from '@/navigation/pin';
import { readClipboard } from '@/platform/clipboard';
import { showAlert } from '@/platform/dialogs';
import type { observedValue } from '@/platform/observedValue';
import { showToast, TOAST_LONG } from '@/platform/toast';
import { findOpeningAmount } from '@/services/chains/accountOpening';
import { ALERT_TYPES } from '@/services/chains/sendRules';
import { latest } from '@/utils/latest';
import { formatAlias, validateId } from '@/utils/texts';
import { type Contact2, openContactsStore } from '@/wallet/contactsStore';
import { saveContact } from '@/wallet/saveContact';
import { walletSdk } from '@/wallet/sdk';
import { contactNameError } from '../shared/contactNameError';
import { readAddress } from '../shared/recipient/readAddress';
import { type SendState, withRecipient } from './sendState';

type State = ReturnType<typeof observedValue<SendState>>;

/**
 * Handles the recipient of a transfer: typed, pasted, scanned or chosen from a list. `onChoice` is called whenever the
 * recipient changes or is cleared.
 */
export function createRecipientChoice(state: State, onChoice: () => void) {
  const { sender, family } = state.get();
  const change = (changes: Partial<SendState>) => state.set({ ...state.get(), ...changes });
  const beginChoice = latest();
  const beginCheck = latest();

  const setRecipient = (address: string) => {
    const isLatest = beginChoice();
    beginCheck();
    state.set(withRecipient(state.get(), address));
    onChoice();
    return isLatest;
  };
  const showError = (message: string) => showToast(message, { position: 'top' });

  function choose(address: string) {
    const isLatest = setRecipient(address);
    // The user's own address stays visible in the input, with an error message. The transfer can't be confirmed with
    // this address as the recipient.
    if (validateId(address, sender)) {
      return showToast(t('send.step1.error.sameAddress'), { position: 'top', isSpoken: false });
    }
    void warnOfContract(address, isLatest);
    void checkAccountStatus();
  }

  async function warnOfContract(address: string, isLatest: () => boolean) {
    const isContract = await walletSdk.isContract(family, address).catch(() => false);
    if (!isContract || !isLatest()) return;
    showAlert({ title: t('send.step2.contractAlert.title'), message: t('send.step2.contractAlert.message') });
  }

  /**
   * Checks whether the recipient's address can receive the amount. Only the XRP Ledger needs this: the first payment to
   * a new address must be large enough to open an account.
   */
  async function checkAccountStatus() {
    const isLatest = beginCheck();
    const { contact, amountToSend } = state.get();
    const isCheckNeeded = contact.address !== '' && new BigNumber(amountToSend).lt(XRP_RESERVED_BALANCE);
    change({ checkingAccount: isCheckNeeded, errorCheckingAccount: false, blockSend: false });
    if (!isCheckNeeded) return;
    let result: Partial<SendState>;
    try {
      const openingAmount = await findOpeningAmount(family, contact.address);
      const isEnough = new BigNumber(amountToSend).gte(openingAmount);
      result = isEnough ? {} : { openingAmount, blockSend: true, alertVisible: ALERT_TYPES.UNITIALIZED_ACCOUNT };
    } catch {
      result = { blockSend: true, errorCheckingAccount: true, alertVisible: ALERT_TYPES.FETCH_ERROR };
    }
    if (isLatest()) change({ ...result, checkingAccount: false });
  }

  const toggleContact = (newContact: boolean) =>
    change({ newContact, contact: { ...state.get().contact, name: '', alias: '' }, error: { name: '' } });

  /** Chooses the pasted or scanned address, unless the user chose another recipient while the text was being read. */
  async function chooseFrom(reading: Promise<string>) {
    const isLatest = beginChoice();
    const address = await readAddress(reading, family);
    if (!isLatest()) return;
    if (address) choose(address);
    else showError(t('send.step1.error.clipboard'));
  }

  return {
    choose,
    checkAccountStatus,
    clear: () => setRecipient(''),
    /**
     * Sets the recipient with which the screen was opened. No check of the account starts yet, because that check
     * depends on the amount.
     */
    preset: setRecipient,
    paste: () => chooseFrom(readClipboard()),
    scan: (text: string) => chooseFrom(Promise.resolve(text)),

    /**
     * Chooses the typed text if it is a valid address. Resolves with false if it isn't, so that the caller can search
     * for a contact with this name.
     */
    async type(text: string): Promise<boolean> {
      const isLatest = beginChoice();
      const isAddress = await walletSdk.validateAddress(family, text);
      const isOvertaken = !isLatest();
      if (isAddress && !isOvertaken) choose(text);
      return isAddress || isOvertaken;
    },

    toggleContact,

    /** Updates the list of contacts. If the recipient is in the list now, the form for a new contact closes. */
    setContacts(contacts: readonly Contact2[]) {
      change({ contacts });
      const { contact, newContact } = state.get();
      if (newContact && contacts.some(({ address }) => address === contact.address)) toggleContact(false);
    },

    changeName: (name: string) =>
      change({
        contact: { ...state.get().contact, name, alias: formatAlias(name) ?? '' },
        error: { name: contactNameError(name, family) },
      }),

    /**
     * Saves the recipient as a contact after the user has entered the PIN. The PIN also encrypts the backup of the
     * address book.
     */
    async saveContact() {
      const { contact, error } = state.get();
      const { name, address, alias } = contact;
      if (!name || !address || !alias || error.name) return;
      await askPin(async (pin) => {
        change({ savingContact: true });
        try {
          await saveContact({ name, address, alias, family });
          void openContactsStore().syncContacts(pin);
          showToast(t('send.contact.toast'), { duration: TOAST_LONG });
        } catch (failure) {
          logError('cv_add_contact_error', failure);
          showError(t('settings.addressBook.syncError'));
        } finally {
          change({ savingContact: false });
        }
      });
    },

    /**
     * Ignores the results of checks that are still running. Called when the user goes back to the amount, or when the
     * screen closes.
     */
    stopChecks() {
      beginChoice();
      beginCheck();
      change({ checkingAccount: false });
    },
  };
}
