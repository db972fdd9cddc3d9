/**
 * State and actions of the send screen: amount, recipient and fee, the summary, and the signing. `SendScreen` draws
 * this state and calls these functions.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import { askPin } from '@/navigation/pin';
import { observedValue } from '@/platform/observedValue';
import { showToast } from '@/platform/toast';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';
import { syncBalance } from '@/store/slices/accounts';
import { type SelectedAsset, updateStoreSelectedAssetPrice } from '@/store/slices/assetControl';
import { tryToOpenReview } from '@/store/slices/review';
import type { AppDispatch } from '@/store/thunk';
import { type SendContract, transactionStore } from '@/store/transactionStore';
import { retryUntilRead } from '@/utils/retryUntilRead';
import { openAccountsStore } from '@/wallet/accountsStore';
import { openContactsStore } from '@/wallet/contactsStore';
import { deleteKey, NO_AMOUNT, shareOfBalance, typeKey } from '../shared/amountEntry';
import { createFeeChoice } from '../shared/fees/feeChoice';
import { type TransactionResult, transferResultOf } from '../shared/resultOf';
import { createRecipientChoice } from './recipientChoice';
import { initialState, isTooMuch, nextButton, type SendState, STEPS, toContract } from './sendState';

interface Options {
  family: CoinId;
  /** Address of the account that sends. */
  sender: string;
  selectedAsset: SelectedAsset;
  /** Preselected recipient. */
  address?: string;
  dispatch: AppDispatch;
  /** Called after the transfer was broadcast or has failed, unless the screen was closed in the meantime. */
  onOutcome: (result: TransactionResult) => void;
}

/**
 * After a step appears, its button is disabled for this many milliseconds. Otherwise, a double tap on the button of the
 * previous step would also press the new one.
 */
const DOUBLE_TAP_TIME = 300;

export function createSend({ family, sender, selectedAsset, address = '', dispatch, onOutcome }: Options) {
  const coinId = String(family);
  const assetId = selectedAsset.get('id') ?? coinId;
  function readBalance(id: string) {
    const { value, isUnread } = openAccountsStore().getBalancesController(sender, family).holding(id);
    return { value, isUnread };
  }

  function readFeeToken() {
    const coin = openAccountsStore().getAsset(coinId);
    return { id: coinId, abbr: coin?.abbr ?? '', precision: coin?.precision ?? 0, ...readBalance(coinId) };
  }
  const asset = {
    id: assetId,
    name: selectedAsset.get('name') ?? '',
    abbr: selectedAsset.get('abbr') ?? '',
    price: selectedAsset.get('price') ?? 0,
    icon: selectedAsset.get('icon') ?? '',
    isTRC20: selectedAsset.get('isTRC20'),
  };
  /**
   * Returns the stored balances of the asset and of the coin that pays the fee. Uses the asset's stored decimals,
   * because those in `selectedAsset` may be out of date.
   */
  const readBalances = () => {
    const precision = openAccountsStore().getAsset(assetId)?.precision ?? 0;
    return { selectedToken: { ...asset, precision, ...readBalance(assetId) }, feeToken: readFeeToken() };
  };

  const state = observedValue<SendState>(initialState({ family, sender, ...readBalances() }));
  const change = (changes: Partial<SendState>) => state.set({ ...state.get(), ...changes });
  const fees = createFeeChoice({
    family,
    assetId,
    getTransfer: () => {
      const { selectedToken, amountToSend } = state.get();
      return { from: sender, to: sender, token: { ...selectedToken, amount: amountToSend } };
    },
    errorEvent: 'pe_send_calc_all_fees',
  });
  const recipient = createRecipientChoice(state, () => {
    // A fee estimate may have failed only because of the previous recipient, so the estimate is repeated for the new
    // one.
    if (fees.get().errorMessage) void fees.retry();
  });
  let arrivalTimer: ReturnType<typeof setTimeout> | undefined;
  let refresh: Promise<boolean> | undefined;
  let isOpen = false;

  /**
   * Shows the stored balances. If the user sends the whole balance and the balance turns out to be lower, the amount is
   * lowered, too.
   */
  function updateBalances() {
    const { index, selectedToken: before, amount, amountToSend } = state.get();
    const balances = readBalances();
    // After the amount step, keep the `precision` that applied when the amount was typed. If the newly fetched
    // precision differs, the fee estimate fails with a request to check the amount, so that no wrong amount is sent.
    if (index !== STEPS.AMOUNT) balances.selectedToken.precision = before.precision;
    const isAll = new BigNumber(amountToSend).eq(before.value) && new BigNumber(amountToSend).gt(0);
    const isLess = new BigNumber(balances.selectedToken.value).lt(before.value);
    const isFiat = amount !== amountToSend;
    change({ ...balances, ...(isAll && isLess && shareOfBalance(1, isFiat, balances.selectedToken)) });
  }

  /**
   * Fetches the balances from the network, because the stored ones may be a minute old. Resolves with whether all
   * balances could be fetched.
   */
  async function refreshBalances() {
    const ids = [...new Set([assetId, coinId])];
    const areRead = await Promise.all(
      ids.map(async (id) => {
        const isRead = await dispatch(syncBalance(sender, family, id, { forceUpdate: true }));
        updateBalances();
        return isRead;
      }),
    );
    const hasRefreshFailed = areRead.includes(false);
    change({ hasRefreshFailed });
    return !hasRefreshFailed;
  }

  function showStep(index: SendState['index'], changes: Partial<SendState> = {}) {
    clearTimeout(arrivalTimer);
    arrivalTimer = setTimeout(() => change({ isArriving: false }), DOUBLE_TAP_TIME);
    change({ index, isArriving: true, ...(index === STEPS.AMOUNT && readBalances()), ...changes });
  }

  function openRecipientStep() {
    showStep(STEPS.RECIPIENT, { feeToken: readFeeToken() });
    void recipient.checkAccountStatus();
    void fees.estimateAll();
  }

  async function openSummary() {
    const { contact, memoCode } = state.get();
    change({ isConfirming: true });
    await refresh;
    await fees.confirm(contact.address);
    change({ isConfirming: false });
    const now = state.get();
    // The user changed the recipient or the memo while the fee was being estimated. The summary doesn't open, so that
    // the user can check the change and press the button again.
    if (now.index !== STEPS.RECIPIENT || now.contact !== contact || now.memoCode !== memoCode) return;
    if (isTooMuch(now)) {
      showStep(STEPS.AMOUNT);
      showToast(t('send.error.insufficientBalance'));
    } else if (!nextButton(now, fees.get()).disabled) {
      showStep(STEPS.SUMMARY, { contract: toContract(now, fees.get()) });
    }
  }

  function leaveRecipientStep() {
    const { blockSend, errorCheckingAccount, newContact } = state.get();
    if (!blockSend) return newContact ? recipient.saveContact() : openSummary();
    change({ alertVisible: ALERT_TYPES[errorCheckingAccount ? 'FETCH_ERROR' : 'UNITIALIZED_ACCOUNT'] });
  }

  /** Asks for the PIN, then signs and broadcasts `contract`: exactly the transfer that the summary shows. */
  const submit = (contract: SendContract) =>
    askPin(async (pin) => {
      if (state.get().block) return;
      change({ block: true });
      const { kind, reason } = await transactionStore.submit(contract, pin, family);
      if (!isOpen) return;
      if (kind === 'success') void dispatch(tryToOpenReview());
      onOutcome(transferResultOf(kind, reason, contract));
    });

  return {
    get: state.get,
    subscribe: state.subscribe,
    fees,
    recipient,

    /**
     * Follows changes of the user's contacts and starts to refresh the balances. Returns a function that stops both.
     */
    open() {
      const contacts = openContactsStore().addListener((all) =>
        recipient.setContacts(all.filtered('family == $0', family).sorted('name').records),
      );
      recipient.preset(address);
      const value = openAccountsStore().getBalancesController(sender, family).value(assetId, true);
      dispatch(updateStoreSelectedAssetPrice({ assetId, value }));
      isOpen = true;
      void retryUntilRead(
        () => {
          refresh = refreshBalances();
          return refresh;
        },
        () => isOpen,
      );
      return () => {
        isOpen = false;
        contacts.remove();
        clearTimeout(arrivalTimer);
        recipient.stopChecks();
        fees.stop();
      };
    },

    onChangeAmount: (isFiat: boolean, key: string) =>
      change(typeKey(state.get(), key, isFiat, state.get().selectedToken)),
    onDeleteAmount: (isFiat: boolean) => change(deleteKey(state.get(), isFiat, state.get().selectedToken)),
    onClearAmount: () => change(NO_AMOUNT),
    setPercentage: (fraction: number, isFiat: boolean) =>
      change(shareOfBalance(fraction, isFiat, state.get().selectedToken)),

    onChangeMemo: (memoCode: string) => change({ memoCode }),
    showAlert: (alertVisible: AlertType) => change({ alertVisible }),

    async next() {
      const { index, contract } = state.get();
      const { disabled, loading } = nextButton(state.get(), fees.get());
      if (disabled || loading) return;
      if (index === STEPS.AMOUNT) openRecipientStep();
      else if (index === STEPS.RECIPIENT) await leaveRecipientStep();
      else if (contract) await submit(contract);
    },

    /** Goes back by one step. Returns false on the first step, where the screen has to close instead. */
    back() {
      const { index, block } = state.get();
      if (block) return true;
      if (index === STEPS.AMOUNT) return false;
      if (index === STEPS.RECIPIENT) {
        recipient.stopChecks();
        fees.stop();
      }
      showStep(index === STEPS.SUMMARY ? STEPS.RECIPIENT : STEPS.AMOUNT, { contract: null });
      return true;
    },
  };
}

export type Send = ReturnType<typeof createSend>;
