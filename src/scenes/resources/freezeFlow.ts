/** State of the form for freezing TRX: how much, for which resource, and who gets the resource. */
import { isAddress } from '@wallet-sdk/addresses';
import { COIN, type CoinId, OPERATION, RESOURCE } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { FREEZE_PERIOD } from '@/config/constants';
import { type TextKey, t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { observedValue } from '@/platform/observedValue';
import { isOnTron } from '@/services/chains/accountOpening';
import { syncBalance } from '@/store/slices/accounts';
import { store } from '@/store/store';
import { retryUntilRead } from '@/utils/retryUntilRead';
import { openAccountsStore } from '@/wallet/accountsStore';
import { type FreezePayload, timeOfNow } from '../shared/tronOperation';
import type { ResourceName } from './resourceChoice';

export interface FreezeForm {
  /** Account whose TRX will be frozen. */
  address: string;
  isWatchOnly: boolean;
  trxBalance: string;
  /** True if the balance was never read, so it is unknown. `trxBalance` is "0" then. */
  isUnread: boolean;
  /** Whether the last attempt to refresh the balance failed. False while the first attempt is running. */
  hasRefreshFailed: boolean;
  /** Whole TRX. Empty until the user enters an amount. */
  amount: string;
  resource: ResourceName;
  /** True if the resource goes to the contact that is selected in the address book, instead of to this account. */
  isForAnother: boolean;
  /** True while the app checks whether the selected contact's address can receive resources. */
  isChecking: boolean;
}

interface Options extends Pick<FreezeForm, 'address' | 'isWatchOnly'> {
  family: CoinId;
  /** Opens the screen on which the user confirms the operation. */
  onConfirm: (payload: FreezePayload) => void;
}

const { dispatch, getState } = store;

/**
 * Returns whether the "Freeze" button is disabled. `isToOneself` is true if the user wants to freeze TRX for another
 * account, but has chosen the address of this account. The screen then shows an error message.
 */
export function freezeButton(
  { amount, trxBalance, isWatchOnly, isForAnother, isChecking, address }: FreezeForm,
  receiver: string | null,
) {
  const isAffordable = new BigNumber(amount || 0).gt(0) && new BigNumber(trxBalance).gte(amount);
  const isReady = !isWatchOnly && isAffordable && !(isForAnother && !receiver);
  const isToOneself = isReady && isForAnother && receiver === address;
  return { isToOneself, disabled: !isReady || isToOneself || isChecking };
}

/**
 * Returns the text that says why TRX can't be frozen for an address, or null if they can. Also returns null if the
 * chain can't be reached, because the network checks the address again when the transaction is sent.
 */
async function findProblem(receiver: string): Promise<TextKey | null> {
  if (!isAddress(COIN.TRX, receiver)) return 'freeze.error.invalidContactAddress';
  return (await isOnTron(receiver).catch(() => true)) ? null : 'freeze.notOnChain';
}

export function createFreeze({ family, address, isWatchOnly, onConfirm }: Options) {
  function readBalance() {
    const { value, isUnread } = openAccountsStore().getBalancesController(address, family).holding(String(COIN.TRX));
    return { trxBalance: value, isUnread };
  }
  const form = observedValue<FreezeForm>({
    address,
    isWatchOnly,
    ...readBalance(),
    hasRefreshFailed: false,
    amount: '',
    resource: 'BANDWIDTH',
    isForAnother: false,
    isChecking: false,
  });
  const change = (changes: Partial<FreezeForm>) => form.set({ ...form.get(), ...changes });
  let isOpen = false;
  const changeAmount = (text: string) => change({ amount: text.replace(/^0(?=\d)/, '') });

  return {
    get: form.get,
    subscribe: form.subscribe,

    /** Refreshes the balance, and retries until that succeeds. Returns a function that stops the retries. */
    open() {
      isOpen = true;
      const read = async () => {
        const isRead = await dispatch(syncBalance(address, family, String(COIN.TRX), { forceUpdate: true }));
        change({ ...readBalance(), hasRefreshFailed: !isRead });
        return isRead;
      };
      void retryUntilRead(read, () => isOpen);
      return () => {
        isOpen = false;
      };
    },

    changeAmount,
    changeToShare: (share: number) =>
      changeAmount(new BigNumber(form.get().trxBalance).times(share).toFixed(0, BigNumber.ROUND_DOWN)),
    chooseResource: (resource: ResourceName) => change({ resource }),
    toggleReceiver: () => change({ isForAnother: !form.get().isForAnother }),

    async next() {
      const { amount, resource, isForAnother } = form.get();
      const receiver = getState().addressbook.contact.address;
      if (freezeButton(form.get(), receiver).disabled) return;
      if (isForAnother) {
        change({ isChecking: true });
        const problem = await findProblem(receiver ?? '');
        change({ isChecking: false });
        if (!isOpen) return;
        if (problem) return showAlert({ title: t('settings.warning'), message: t(problem) });
      }
      onConfirm({
        family,
        address,
        amount,
        duration: FREEZE_PERIOD,
        type: OPERATION.FREEZE,
        resource: RESOURCE[resource],
        time: timeOfNow(),
        ...(isForAnother && { delegateTo: receiver }),
      });
    },
  };
}
