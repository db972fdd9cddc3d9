/**
 * The state of a transfer on the send screen, and what follows from that state: whether the main button can be pressed,
 * and what will be signed.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { FEES_PRIORITY } from '@/config/constants';
import { type TextKey, t } from '@/i18n/translator';
import {
  ALERT_TYPES,
  type AlertType,
  amountAfterFee,
  canSend,
  isTryingToSendMax,
  validateMemo,
} from '@/services/chains/sendRules';
import type { SendToken } from '@/services/chains/types';
import type { SendContract } from '@/store/transactionStore';
import { validateId } from '@/utils/texts';
import type { Contact2 } from '@/wallet/contactsStore';
import { type EnteredAmount, NO_AMOUNT } from '../shared/amountEntry';
import { chosenFee, estimatedFeeOf, type FeeChoice, isCustomFeeValid } from '../shared/fees/feeChoice';

interface SelectedToken extends Omit<SendToken, 'amount'> {
  price: number;
  icon: string;
  /** True if the balance was never read, so it is unknown. `value` is "0" then. */
  isUnread: boolean;
}

/** The chain's own coin, such as ETH. Fees are paid in this coin, also for transfers of tokens. */
export interface FeeToken {
  id: string;
  abbr: string;
  precision: number;
  /** Spendable balance. */
  value: string;
  /** As in `SelectedToken`. */
  isUnread: boolean;
}

interface Recipient {
  /** Empty until a recipient is chosen. */
  address: string;
  /** Name under which the recipient will be saved as a new contact. */
  name: string;
  alias: string;
}

export const STEPS = { AMOUNT: 0, RECIPIENT: 1, SUMMARY: 2 } as const;

export interface SendState extends EnteredAmount {
  family: CoinId;
  sender: string;
  index: (typeof STEPS)[keyof typeof STEPS];
  /**
   * True for a moment after a step has appeared. The step's button is disabled then, so that a double tap on the
   * previous step doesn't press it.
   */
  isArriving: boolean;
  selectedToken: SelectedToken;
  feeToken: FeeToken;
  /** Whether the last attempt to refresh the balances failed. False while the first attempt is running. */
  hasRefreshFailed: boolean;
  contact: Recipient;
  error: { name: string };
  /** True if the user wants to save the recipient as a contact. */
  newContact: boolean;
  /** The user's contacts on this chain, sorted by name. */
  contacts: readonly Contact2[];
  checkingAccount: boolean;
  errorCheckingAccount: boolean;
  /** Lowest amount, in XRP, that the recipient's address must receive to become an account. */
  openingAmount: string;
  /**
   * True if the recipient's address isn't an account yet and the amount is too low to open one, or if that couldn't be
   * checked. The user can't send then.
   */
  blockSend: boolean;
  memoCode: string;
  alertVisible: AlertType;
  savingContact: boolean;
  /** True while the balance and the fee are being checked again before the summary opens. */
  isConfirming: boolean;
  /**
   * The transfer that the summary shows. Exactly this transfer is signed, even if the other state changes afterwards.
   * Null before the summary.
   */
  contract: SendContract | null;
  /** True while the transfer is being signed and broadcast, so that the user can't go back or submit it again. */
  block: boolean;
}

const NO_RECIPIENT: Recipient = { address: '', name: '', alias: '' };

/**
 * Returns the state with another recipient, or with none if `address` is empty. Resets the checks and the contact name
 * that belonged to the previous recipient.
 */
export const withRecipient = (state: SendState, address: string): SendState => ({
  ...state,
  contact: { ...NO_RECIPIENT, address },
  error: { name: '' },
  newContact: false,
  checkingAccount: false,
  errorCheckingAccount: false,
  blockSend: false,
});

export const initialState = (
  given: Pick<SendState, 'family' | 'sender' | 'selectedToken' | 'feeToken'>,
): SendState => ({
  ...given,
  ...NO_AMOUNT,
  index: STEPS.AMOUNT,
  isArriving: false,
  hasRefreshFailed: false,
  contact: NO_RECIPIENT,
  error: { name: '' },
  newContact: false,
  contacts: [],
  checkingAccount: false,
  errorCheckingAccount: false,
  openingAmount: '0',
  blockSend: false,
  memoCode: '',
  alertVisible: ALERT_TYPES.CLOSED,
  savingContact: false,
  isConfirming: false,
  contract: null,
  block: false,
});

export const memoErrorOf = ({ family, memoCode, contact }: SendState) =>
  validateMemo(family, memoCode, contact.address);

interface Named {
  address: string;
  name: string;
}

/** Returns the user's own account or the contact with this address. */
export const ownerOf = (address: string, accounts: readonly Named[], contacts: readonly Named[]) =>
  [...accounts, ...contacts].find((known) => known.address === address);

/** Returns whether the balances cover the amount and the fee. */
export function isPayable({ amountToSend, selectedToken, feeToken }: SendState, fees: FeeChoice) {
  const { id, value } = selectedToken;
  return canSend(amountToSend, estimatedFeeOf(fees), value, feeToken.value, id, feeToken.id);
}

/**
 * Returns whether a custom fee was typed that has no estimate yet. The user needn't wait for this estimate: the fee is
 * estimated when the recipient step is confirmed.
 */
const hasUnestimatedFee = ({ txPriority, isEstimateDue }: FeeChoice) =>
  txPriority === FEES_PRIORITY.CUSTOM && isEstimateDue;

const isFeeLoading = (fees: FeeChoice) => fees.loadingFee && !hasUnestimatedFee(fees);

function isFeeSettled(state: SendState, fees: FeeChoice) {
  const isCustom = fees.txPriority === FEES_PRIORITY.CUSTOM;
  if (isCustom && !isCustomFeeValid(fees.customFee, state.family, state.selectedToken.id)) return false;
  return hasUnestimatedFee(fees) || (!new BigNumber(estimatedFeeOf(fees)).isZero() && isPayable(state, fees));
}

function canLeaveRecipient(state: SendState, fees: FeeChoice) {
  const { contact, error, newContact, checkingAccount, savingContact, sender } = state;
  if (error.name || checkingAccount || memoErrorOf(state) || savingContact || !contact.address) return false;
  if (newContact) return contact.name !== '' && contact.alias !== '';
  if (validateId(contact.address, sender) || isFeeLoading(fees) || fees.errorMessage) return false;
  return isFeeSettled(state, fees);
}

/** Returns whether the amount exceeds the balance. Ignores the fee, which is only estimated in the next step. */
export const isTooMuch = ({ amountToSend, selectedToken }: SendState) =>
  new BigNumber(amountToSend).gt(selectedToken.value);

/**
 * Returns the error message of a step: `tooLow`, or another one if the balance of `token` was never read, because the
 * account may well have enough then. Returns an empty text while that balance is being read for the first time.
 */
export function balanceProblem(
  { hasRefreshFailed }: SendState,
  { isUnread }: Pick<FeeToken, 'isUnread'>,
  tooLow: string,
) {
  if (!isUnread) return tooLow;
  return hasRefreshFailed ? t('error.notUpdated') : '';
}

/** Returns the label and the state of the main button below the steps. */
export function nextButton(state: SendState, fees: FeeChoice): { text: TextKey; disabled: boolean; loading: boolean } {
  const { text, isReady } = mainAction(state, fees);
  const loading = state.checkingAccount || isFeeLoading(fees) || state.isConfirming || state.block;
  return { text, disabled: !isReady || state.isArriving, loading };
}

function mainAction(state: SendState, fees: FeeChoice): { text: TextKey; isReady: boolean } {
  const { index, amountToSend, newContact, savingContact, block } = state;
  if (index === STEPS.AMOUNT) {
    return { text: 'send.step1.submitButton', isReady: new BigNumber(amountToSend).gt(0) && !isTooMuch(state) };
  }
  if (index === STEPS.SUMMARY) return { text: 'send.details.submitButton', isReady: !block };
  const saveText = newContact ? 'send.contact.submitButton' : 'send.step2.submitButton';
  const text = savingContact ? 'send.step1.newContact.savingContact' : saveText;
  return { text, isReady: canLeaveRecipient(state, fees) };
}

/** Builds the transfer that the summary shows and that is then signed. */
export function toContract(state: SendState, fees: FeeChoice): SendContract {
  const { sender, contact, selectedToken, amountToSend, memoCode } = state;
  const { id, name, abbr, precision, value, isTRC20 } = selectedToken;
  const contract: SendContract = {
    from: { address: sender },
    to: { address: contact.address },
    tokens: [{ id, name, abbr, precision, value, isTRC20, amount: amountToSend }],
    description: ' ',
    ...chosenFee(fees),
    isSwap: false,
    memoCode,
  };
  return { ...contract, willReceive: calculateReceived(contract, state.feeToken).willReceive };
}

/**
 * Returns the amount that the recipient will get. If the whole balance of the chain's own coin is sent, the fee is
 * subtracted from the amount.
 */
export function calculateReceived(
  { tokens, estimatedFee, customFee }: SendContract,
  feeToken: Pick<FeeToken, 'id' | 'value'>,
) {
  const [{ amount, value, id }] = tokens;
  // A transfer with a custom nonce replaces a pending one, so the pending amount becomes available again. That amount
  // covers the fee, so the fee isn't subtracted from the new amount.
  const isReplacing = Boolean(customFee?.nonce?.value);
  const transfer = [amount, estimatedFee, value, feeToken.value, id, feeToken.id] as const;
  const tryToSendMax = !isReplacing && isTryingToSendMax(...transfer);
  return { tryToSendMax, willReceive: tryToSendMax ? BigNumber.max(amountAfterFee(...transfer), 0).toFixed() : amount };
}

export const routeTitle = (index: SendState['index']) =>
  index === STEPS.SUMMARY ? '' : t(index === STEPS.AMOUNT ? 'send.stepOne' : 'send.stepTwo');
