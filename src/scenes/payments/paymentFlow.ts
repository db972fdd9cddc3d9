/** State and actions of the screen that pays an invoice. `QRCodePayment` draws this state and calls these functions. */
import type { CoinId } from '@wallet-sdk/coins';
import { inTime } from '@wallet-sdk/inTime';
import { BigNumber } from 'bignumber.js';
import { FEES_PRIORITY, NO_FAMILY } from '@/config/constants';
import { type TextKey, t } from '@/i18n/translator';
import { askPin } from '@/navigation/pin';
import { showAlert } from '@/platform/dialogs';
import { observedValue } from '@/platform/observedValue';
import { hasFee } from '@/services/chains/sendRules';
import { isUnread } from '@/store/slices/accounts';
import {
  loadTokenData,
  type PaymentToken,
  type QrCodePaymentState,
  refreshPayer,
  resetReducer,
  validateAddress,
} from '@/store/slices/qrCodePayment';
import { store } from '@/store/store';
import { type SendContract, transactionStore } from '@/store/transactionStore';
import type { InvoiceData } from '@/utils/invoice';
import { validateId } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { chosenFee, createFeeChoice, estimatedFeeOf, type FeeChoice, isCustomFeeValid } from '../shared/fees/feeChoice';
import { type TransactionResult, transferResultOf } from '../shared/resultOf';

export interface PaymentState {
  /** True while the invoice and the balances of the account that pays are being loaded. */
  isLoading: boolean;
  /** Address of the account that pays. Empty until the user has chosen one. */
  addressWillPay: string;
  /** True once the account that pays is chosen. The main button then confirms the payment. */
  isConfirmation: boolean;
  /** True while the payment is being signed and broadcast. The user can't go back, and can't pay a second time. */
  isSubmitting: boolean;
}

interface Options {
  invoice: InvoiceData;
  payer?: string;
  /** Called when the user has closed the alert that explains why the invoice can't be paid from any account. */
  onRefused: () => void;
  /** Called after the payment was broadcast or has failed, unless the screen was closed in the meantime. */
  onOutcome: (result: TransactionResult) => void;
}

const { dispatch, getState } = store;

/** How long the user waits for new balances if the stored balance is enough for the payment, in milliseconds. */
const REFRESH_TIME_LIMIT = 5_000;

const isLoaded = (token: Partial<PaymentToken>): token is PaymentToken => token.id !== undefined;

/**
 * Returns the invoice's asset. Throws while the asset isn't loaded, because its decimals decide how much is paid.
 */
function assetOf({ token }: QrCodePaymentState): PaymentToken {
  if (!isLoaded(token)) throw new Error("The invoice's asset isn't loaded");
  return token;
}

interface Costs extends Pick<QrCodePaymentState, 'address' | 'amount' | 'feeToken'> {
  token: Pick<PaymentToken, 'id' | 'family' | 'value'>;
}

/** Returns the text key of the reason why this account can't pay the invoice. Returns null if the account can pay. */
export function findProblem(
  { address, amount, token, feeToken }: Costs,
  payer: string,
  estimatedFee: string,
): TextKey | null {
  const fee = new BigNumber(estimatedFee);
  const balance = new BigNumber(token.value ?? 0);
  if (validateId(payer, address)) return 'scanPayment.makePayment.error.receiver';
  if (balance.lt(amount)) return 'scanPayment.makePayment.error.amount';
  // Transfers on TRON use bandwidth and energy instead of a fee in coins.
  if (!hasFee(token.family)) return null;
  const isCoin = token.id === feeToken.id;
  // For a payment in the chain's own coin, a fee that takes more than half of the balance is refused, because it is
  // probably a mistake.
  const isAffordable = isCoin
    ? balance.minus(fee).gte(BigNumber.max(fee, amount))
    : new BigNumber(feeToken.value ?? 0).gte(fee);
  return fee.gt(0) && isAffordable ? null : 'scanPayment.makePayment.error.fee';
}

function toContract(payment: QrCodePaymentState, payer: string, description: string, fees: FeeChoice): SendContract {
  const { address, amount } = payment;
  const { id, name, abbr, precision, isTRC20, value = '0' } = assetOf(payment);
  return {
    from: { address: payer },
    to: { address },
    tokens: [{ id, name, abbr, precision, isTRC20, value, amount: String(amount) }],
    description,
    ...chosenFee(fees),
    isSwap: false,
    willReceive: String(amount),
  };
}

export function createPayment({ invoice, payer = '', onRefused, onOutcome }: Options) {
  const { qrCodeAddress, qrCodeAmount, description, qrCodeCurrency } = invoice;
  const assetId = invoice.tokenId ?? '';
  const family = (openAccountsStore().getAsset(assetId)?.family ?? NO_FAMILY) as CoinId;
  const state = observedValue<PaymentState>({
    isLoading: true,
    addressWillPay: '',
    isConfirmation: payer !== '',
    isSubmitting: false,
  });
  const change = (changes: Partial<PaymentState>) => state.set({ ...state.get(), ...changes });
  const fees = createFeeChoice({
    family,
    assetId,
    getTransfer: () => {
      const payment = getState().qrCodePayment;
      const { address, amount } = payment;
      const { value = '0', ...asset } = assetOf(payment);
      return { from: state.get().addressWillPay, to: address, token: { ...asset, value, amount: String(amount) } };
    },
    errorEvent: 'pe_make_payment_calc_all_fees',
  });
  let isOpen = false;

  /**
   * Fetches the balances of the account that pays. If the stored balance is enough, waits only a few seconds for that.
   * Resolves with an error message, or with null if there is none.
   */
  function refresh(address: string) {
    const refreshed = dispatch(refreshPayer(assetId, address));
    const { token, amount } = getState().qrCodePayment;
    return new BigNumber(token.value ?? 0).gte(amount) ? inTime(refreshed, REFRESH_TIME_LIMIT) : refreshed;
  }

  async function load(amount: string | number, address: string, currency = '') {
    // Another invoice may be shown by now, and must not be paid in this invoice's asset.
    if (!isOpen) return;
    change({ isLoading: true });
    let problem = await dispatch(loadTokenData(assetId, amount, address, currency));
    if (isOpen && address && !problem) {
      // The account is shown at once, because refreshing its balances may take seconds.
      change({ addressWillPay: address, isConfirmation: true });
      problem = await refresh(address);
    }
    if (!isOpen) return;
    if (problem) {
      const buttons = [{ text: t('scanPayment.error.okButtonAlert'), onPress: onRefused }];
      return showAlert({ title: t('settings.warning'), message: problem, buttons });
    }
    if (address && getState().qrCodePayment.isValidAddress) void fees.estimateAll();
    change({ isLoading: false });
  }

  /** Asks for the PIN, then signs and broadcasts `contract`: exactly the payment that the user confirmed. */
  const submit = (contract: SendContract) =>
    askPin(async (pin) => {
      if (state.get().isSubmitting) return;
      change({ isSubmitting: true });
      const { kind, reason } = await transactionStore.submit(contract, pin, family);
      if (isOpen) onOutcome(transferResultOf(kind, reason, contract));
    });

  return {
    get: state.get,
    subscribe: state.subscribe,
    family,
    fees,

    /** Starts loading the invoice. Returns a function that must be called when the screen closes. */
    open() {
      isOpen = true;
      dispatch(resetReducer());
      void dispatch(validateAddress(assetId, qrCodeAddress)).then(() => load(qrCodeAmount, payer, qrCodeCurrency));
      return () => {
        isOpen = false;
        fees.stop();
        dispatch(resetReducer());
      };
    },

    /** Sets the account that pays. The amount stays as it was shown, even if exchange rates have changed since. */
    choosePayer: (address: string) => load(getState().qrCodePayment.amount, address),

    confirm() {
      const payment = getState().qrCodePayment;
      const { addressWillPay } = state.get();
      const problem = findProblem({ ...payment, token: assetOf(payment) }, addressWillPay, estimatedFeeOf(fees.get()));
      if (!problem) return submit(toContract(payment, addressWillPay, description, fees.get()));
      const isFeeProblem = problem === 'scanPayment.makePayment.error.fee';
      const isUnknown =
        problem !== 'scanPayment.makePayment.error.receiver' &&
        isUnread(addressWillPay, isFeeProblem ? String(family) : assetId);
      // If only the fee can't be paid, the user can choose a lower one. After any other problem, the main button lets
      // the user choose another account, or the same one again, which fetches its balances.
      change({ isConfirmation: isFeeProblem && !isUnknown });
      showAlert({ title: t('settings.warning'), message: t(isUnknown ? 'error.notUpdated' : problem) });
    },
  };
}

/** Returns whether the main button is disabled, and whether it shows a spinner. */
export function payButton(
  { loading, isValidAddress, token }: QrCodePaymentState,
  { isLoading, isSubmitting }: PaymentState,
  fees: FeeChoice,
) {
  const isCustom = fees.txPriority === FEES_PRIORITY.CUSTOM;
  const isFeeValid = !isCustom || (isLoaded(token) && isCustomFeeValid(fees.customFee, token.family, token.id));
  const isWaiting = loading || isLoading || fees.loadingFee || (isCustom && fees.isEstimateDue) || isSubmitting;
  return { loading: isWaiting, disabled: isWaiting || !isValidAddress || !isFeeValid || fees.errorMessage !== '' };
}
