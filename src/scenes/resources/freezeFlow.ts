/** How much to freeze, what for, and for whom. The screen draws where it stands, and passes on presses. */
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
import { untilRead } from '@/utils/untilRead';
import { openAccountsStore } from '@/wallet/accountsStore';
import { type FreezePayload, timeOfNow } from '../shared/tronOperation';
import type { ResourceName } from './resourceChoice';

export interface FreezeForm {
  /** Whose TRX it is about. */
  address: string;
  isWatchOnly: boolean;
  trxBalance: string;
  /** Whole TRX; empty at first. */
  amount: string;
  resource: ResourceName;
  /** The address book's chosen contact has the use of the resource. */
  isForAnother: boolean;
  /** Whether anything can be frozen for that contact is being asked. */
  isChecking: boolean;
}

interface Options extends Pick<FreezeForm, 'address' | 'isWatchOnly'> {
  family: CoinId;
  /** Shows it for a last look. */
  onConfirm: (payload: FreezePayload) => void;
}

const { dispatch, getState } = store;

/** Whether the button can be pressed. */
export function freezeButton(
  { amount, trxBalance, isWatchOnly, isForAnother, isChecking, address }: FreezeForm,
  receiver: string | null,
) {
  const isAffordable = new BigNumber(amount || 0).gt(0) && new BigNumber(trxBalance).gte(amount);
  const isReady = !isWatchOnly && isAffordable && !(isForAnother && !receiver);
  const isToOneself = isReady && isForAnother && receiver === address;
  return { isToOneself, disabled: !isReady || isToOneself || isChecking };
}

/** Why nothing can be frozen for an address. The network has the last word, also when it can't be asked now. */
async function findProblem(receiver: string): Promise<TextKey | null> {
  if (!isAddress(COIN.TRX, receiver)) return 'freeze.error.invalidContactAddress';
  return (await isOnTron(receiver).catch(() => true)) ? null : 'freeze.notOnChain';
}

export function createFreeze({ family, address, isWatchOnly, onConfirm }: Options) {
  const readBalance = () => openAccountsStore().getBalancesController(address, family).value(String(COIN.TRX), true);
  const form = observedValue<FreezeForm>({
    ...{ address, isWatchOnly, trxBalance: readBalance() },
    ...{ amount: '', resource: 'BANDWIDTH', isForAnother: false, isChecking: false },
  });
  const change = (changes: Partial<FreezeForm>) => form.set({ ...form.get(), ...changes });
  const changeAmount = (text: string) => change({ amount: text.replace(/^0(?=\d)/, '') });

  return {
    get: form.get,
    subscribe: form.subscribe,

    /** Reads what is there, and what is frozen. Answers the function that ends it. */
    open() {
      let isOpen = true;
      const read = async () => {
        const isRead = await dispatch(syncBalance(address, family, String(COIN.TRX), { forceUpdate: true }));
        change({ trxBalance: readBalance() });
        return isRead;
      };
      untilRead(read, () => isOpen);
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
        if (problem) return showAlert({ title: t('settings.warning'), message: t(problem) });
      }
      onConfirm({
        ...{ family, address, amount, duration: FREEZE_PERIOD, type: OPERATION.FREEZE },
        resource: RESOURCE[resource],
        time: timeOfNow(),
        ...(isForAnother && { delegateTo: receiver }),
      });
    },
  };
}
