/** The way of a transfer from the first digit to its network. The screen draws where it stands, and passes on presses. */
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
import { type SendContract, type TransactionOutcome, transactionStore } from '@/store/transactionStore';
import { retryUntilRead } from '@/utils/untilRead';
import { openAccountsStore } from '@/wallet/accountsStore';
import { openContactsStore } from '@/wallet/contactsStore';
import { deleteKey, NOTHING, shareOfBalance, typeKey } from '../shared/amountEntry';
import { createFeeChoice } from '../shared/fees/feeChoice';
import { createRecipientChoice } from './recipientChoice';
import { initialState, isTooMuch, nextButton, type SendState, STEPS, toContract } from './sendState';

interface Options {
  family: CoinId;
  /** The sending address. */
  sender: string;
  selectedAsset: SelectedAsset;
  /** Recipient to begin with. */
  address?: string;
  dispatch: AppDispatch;
  /** With the reason of a failure, where that can be told. */
  onOutcome: (outcome: TransactionOutcome, reason?: string) => void;
}

/** Milliseconds for which a new step's button can't be pressed: the second tap on the last one would land there. */
const DOUBLE_TAP = 300;

export function createSend({ family, sender, selectedAsset, address = '', dispatch, onOutcome }: Options) {
  const coinId = String(family);
  const assetId = selectedAsset.get('id') ?? coinId;
  const spendable = (id: string) => openAccountsStore().getBalancesController(sender, family).withStaking(id).value;

  function readFeeToken() {
    const coin = openAccountsStore().getAsset(coinId);
    return { id: coinId, abbr: coin?.abbr ?? '', precision: coin?.precision ?? 0, value: spendable(coinId) };
  }
  const asset = {
    id: assetId,
    name: selectedAsset.get('name') ?? '',
    abbr: selectedAsset.get('abbr') ?? '',
    price: selectedAsset.get('price') ?? 0,
    icon: selectedAsset.get('icon') ?? '',
    isTRC20: selectedAsset.get('isTRC20'),
  };
  /** With the decimals that the balance is counted in: those of the selection may be older. */
  const readBalances = () => {
    const precision = openAccountsStore().getAsset(assetId)?.precision ?? 0;
    return { selectedToken: { ...asset, precision, value: spendable(assetId) }, feeToken: readFeeToken() };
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
    // What one recipient's transfer lacks, another's may not.
    if (fees.get().errorMessage) fees.retry();
  });
  let arrival: ReturnType<typeof setTimeout> | undefined;
  let refresh: Promise<boolean> | undefined;
  let isOpen = false;

  /** The stored balances may be a minute old. Who sends all there is sends less when there is less. */
  async function refreshBalances() {
    const ids = [...new Set([assetId, coinId])];
    const areRead = await Promise.all(
      ids.map((id) => dispatch(syncBalance(sender, family, id, { forceUpdate: true }))),
    );
    const { index, selectedToken: before, amount, amountToSend } = state.get();
    const balances = readBalances();
    // What was typed beside another balance stays counted as that was.
    if (index !== STEPS.AMOUNT) balances.selectedToken.precision = before.precision;
    const isAll = new BigNumber(amountToSend).eq(before.value) && new BigNumber(amountToSend).gt(0);
    const isLess = new BigNumber(balances.selectedToken.value).lt(before.value);
    const isFiat = amount !== amountToSend;
    change({ ...balances, ...(isAll && isLess && shareOfBalance(1, isFiat, balances.selectedToken)) });
    return areRead.every(Boolean);
  }

  function showStep(index: SendState['index'], changes: Partial<SendState> = {}) {
    clearTimeout(arrival);
    arrival = setTimeout(() => change({ isArriving: false }), DOUBLE_TAP);
    change({ index, isArriving: true, ...(index === STEPS.AMOUNT && readBalances()), ...changes });
  }

  function openRecipientStep() {
    showStep(STEPS.RECIPIENT, { feeToken: readFeeToken() });
    recipient.checkAccountStatus();
    fees.estimateAll();
  }

  async function openSummary() {
    const { contact, memoCode } = state.get();
    change({ isConfirming: true });
    await refresh;
    await fees.confirm(contact.address);
    change({ isConfirming: false });
    const now = state.get();
    // What was changed meanwhile wants to be looked at, and confirmed, once more.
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

  /** The PIN signs the transfer that is on the screen now. */
  const submit = (contract: SendContract) =>
    askPin((pin) => {
      if (state.get().block) return;
      change({ block: true });
      transactionStore.submit(contract, pin, family).then(({ kind, reason }) => {
        if (!isOpen) return;
        if (kind === 'success') dispatch(tryToOpenReview());
        onOutcome(kind, reason);
      });
    });

  return {
    get: state.get,
    subscribe: state.subscribe,
    fees,
    recipient,

    /** Answers the function that ends it. */
    open() {
      const contacts = openContactsStore().addListener((all) =>
        recipient.setContacts(all.filtered('family == $0', family).sorted('name').records),
      );
      recipient.preset(address);
      const value = openAccountsStore().getBalancesController(sender, family).value(assetId, true);
      dispatch(updateStoreSelectedAssetPrice({ assetId, value }));
      isOpen = true;
      retryUntilRead(
        () => {
          refresh = refreshBalances();
          return refresh;
        },
        () => isOpen,
      );
      return () => {
        isOpen = false;
        contacts.remove();
        clearTimeout(arrival);
        recipient.stopChecks();
        fees.stop();
      };
    },

    onChangeAmount: (isFiat: boolean, key: string) =>
      change(typeKey(state.get(), key, isFiat, state.get().selectedToken)),
    onDeleteAmount: (isFiat: boolean) => change(deleteKey(state.get(), isFiat, state.get().selectedToken)),
    onClearAmount: () => change(NOTHING),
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

    /** False on the first step, which is left for good. */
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
