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

/** `onChoice` is told of each new recipient, and when there is none any more. */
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
    // It stays in sight, and nothing goes to it or to the recipient before it.
    if (validateId(address, sender)) {
      return showToast(t('send.step1.error.sameAddress'), { position: 'top', isSpoken: false });
    }
    warnOfContract(address, isLatest);
    checkAccountStatus();
  }

  async function warnOfContract(address: string, isLatest: () => boolean) {
    const isContract = await walletSdk.isContract(family, address).catch(() => false);
    if (!isContract || !isLatest()) return;
    showAlert({ title: t('send.step2.contractAlert.title'), message: t('send.step2.contractAlert.message') });
  }

  /** Only the XRP Ledger knows accounts that must get a first amount of some size. */
  async function checkAccountStatus() {
    const isLatest = beginCheck();
    const { contact, amountToSend } = state.get();
    const isAsked = contact.address !== '' && new BigNumber(amountToSend).lt(XRP_RESERVED_BALANCE);
    change({ checkingAccount: isAsked, errorCheckingAccount: false, blockSend: false });
    if (!isAsked) return;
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

  /** Takes what was pasted or scanned, unless another choice was made while it was read. */
  async function take(reading: Promise<string>) {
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
    /** Given by whoever opened the screen; its account is checked when the amount is known. */
    preset: setRecipient,
    paste: () => take(readClipboard()),
    scan: (text: string) => take(Promise.resolve(text)),

    /** Takes a typed address; false when the text is none, so that it may be a contact's name. */
    async type(text: string): Promise<boolean> {
      const isLatest = beginChoice();
      const isAddress = await walletSdk.validateAddress(family, text);
      const isOvertaken = !isLatest();
      if (isAddress && !isOvertaken) choose(text);
      return isAddress || isOvertaken;
    },

    toggleContact,

    /** Who is a contact by now needn't become one. */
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

    /** Asks for the PIN, which also seals the copy of the address book. */
    async saveContact() {
      const { contact, error } = state.get();
      const { name, address, alias } = contact;
      if (!name || !address || !alias || error.name) return;
      change({ savingContact: true });
      await askPin(async (pin) => {
        try {
          await saveContact({ name, address, alias, family });
        } catch (failure) {
          logError('cv_add_contact_error', failure);
          showError(t('settings.addressBook.syncError'));
          return;
        }
        openContactsStore().syncContacts(pin);
        showToast(t('send.contact.toast'), { duration: TOAST_LONG });
      });
      change({ savingContact: false });
    },

    /** The amount is changed, or the screen is gone: answers to come are of no use. */
    stopChecks() {
      beginChoice();
      beginCheck();
      change({ checkingAccount: false });
    },
  };
}
