/** Where a transfer stands on its way through the three steps, and what follows from that. */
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
import { type EnteredAmount, NOTHING } from '../shared/amountEntry';
import { chosenFee, estimatedFeeOf, type FeeChoice, isCustomFeeValid } from '../shared/fees/feeChoice';

interface SelectedToken extends Omit<SendToken, 'amount'> {
  price: number;
  icon: string;
}

/** The chain's own coin, which pays the fee. */
export interface FeeToken {
  id: string;
  abbr: string;
  precision: number;
  /** What can be spent. */
  value: string;
}

interface Recipient {
  /** Empty while nobody is chosen. */
  address: string;
  /** Of a contact that is being made of the address. */
  name: string;
  alias: string;
}

export const STEPS = { AMOUNT: 0, RECIPIENT: 1, SUMMARY: 2 } as const;

export interface SendState extends EnteredAmount {
  family: CoinId;
  sender: string;
  index: (typeof STEPS)[keyof typeof STEPS];
  /** The step has only just appeared: nobody has seen it yet. */
  isArriving: boolean;
  selectedToken: SelectedToken;
  feeToken: FeeToken;
  contact: Recipient;
  error: { name: string };
  /** The recipient is to be saved as a contact. */
  newContact: boolean;
  /** Those of the chain, by name. */
  contacts: readonly Contact2[];
  checkingAccount: boolean;
  errorCheckingAccount: boolean;
  /** What the chosen address must get to become an account. */
  openingAmount: string;
  /** The chosen account can't take the amount, or nobody knows whether it can. */
  blockSend: boolean;
  memoCode: string;
  alertVisible: AlertType;
  savingContact: boolean;
  /** The transfer is looked over before it is shown for the last time. */
  isConfirming: boolean;
  /** The transfer as the summary shows it. It is signed as it stands, whatever changes around it. */
  contract: SendContract | null;
  /** Handed over: there is no way back. */
  block: boolean;
}

const NOBODY: Recipient = { address: '', name: '', alias: '' };

/** Another recipient, or none: what was found out or typed about the last one is void. */
export const withRecipient = (state: SendState, address: string): SendState => ({
  ...state,
  ...{ contact: { ...NOBODY, address }, error: { name: '' }, newContact: false },
  ...{ checkingAccount: false, errorCheckingAccount: false, blockSend: false },
});

export const initialState = (
  given: Pick<SendState, 'family' | 'sender' | 'selectedToken' | 'feeToken'>,
): SendState => ({
  ...given,
  ...NOTHING,
  ...{ index: STEPS.AMOUNT, isArriving: false, contact: NOBODY, error: { name: '' }, newContact: false, contacts: [] },
  ...{ checkingAccount: false, errorCheckingAccount: false, openingAmount: '0', blockSend: false },
  ...{ memoCode: '', alertVisible: ALERT_TYPES.CLOSED, savingContact: false },
  ...{ isConfirming: false, contract: null, block: false },
});

export const memoErrorOf = ({ family, memoCode, contact }: SendState) =>
  validateMemo(family, memoCode, contact.address);

interface Named {
  address: string;
  name: string;
}

/** The account or contact whom an address belongs to. */
export const ownerOf = (address: string, accounts: readonly Named[], contacts: readonly Named[]) =>
  [...accounts, ...contacts].find((known) => known.address === address);

/** Whether the balances cover the transfer and its fee. */
export function isPayable({ amountToSend, selectedToken, feeToken }: SendState, fees: FeeChoice) {
  const { id, value } = selectedToken;
  return canSend(amountToSend, estimatedFeeOf(fees), value, feeToken.value, id, feeToken.id);
}

/** What was typed a moment ago is estimated when it is confirmed, also when an estimate is on its way by then. */
const isTyped = ({ txPriority, isEstimateDue }: FeeChoice) => txPriority === FEES_PRIORITY.CUSTOM && isEstimateDue;

const isAwaited = (fees: FeeChoice) => fees.loadingFee && !isTyped(fees);

function isFeeSettled(state: SendState, fees: FeeChoice) {
  const isCustom = fees.txPriority === FEES_PRIORITY.CUSTOM;
  if (isCustom && !isCustomFeeValid(fees.customFee, state.family, state.selectedToken.id)) return false;
  return isTyped(fees) || (!new BigNumber(estimatedFeeOf(fees)).isZero() && isPayable(state, fees));
}

function canLeaveRecipient(state: SendState, fees: FeeChoice) {
  const { contact, error, newContact, checkingAccount, savingContact, sender } = state;
  if (error.name || checkingAccount || memoErrorOf(state) || savingContact || !contact.address) return false;
  if (newContact) return contact.name !== '' && contact.alias !== '';
  if (validateId(contact.address, sender) || isAwaited(fees) || fees.errorMessage) return false;
  return isFeeSettled(state, fees);
}

/** Beside the fee, which the next step asks for. */
export const isTooMuch = ({ amountToSend, selectedToken }: SendState) =>
  new BigNumber(amountToSend).gt(selectedToken.value);

/** What the button below the steps says, and whether it can be pressed. */
export function nextButton(state: SendState, fees: FeeChoice): { text: TextKey; disabled: boolean; loading: boolean } {
  const { text, isReady } = mainAction(state, fees);
  const loading = state.checkingAccount || isAwaited(fees) || state.isConfirming || state.block;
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

/** The transfer that the user is shown, and then signs. */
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
  return { ...contract, willReceive: whatArrives(contract, state.feeToken).willReceive };
}

/** What the receiver gets: of the whole balance, what the fee leaves. */
export function whatArrives({ tokens, estimatedFee, customFee }: SendContract, feeToken: FeeToken) {
  const { amount, value, id } = tokens[0] as SendToken;
  // A transfer that takes the place of a waiting one gets that one's money back, so that its amount goes out whole.
  const isReplacing = Boolean(customFee?.nonce?.value);
  const transfer = [amount, estimatedFee, value, feeToken.value, id, feeToken.id] as const;
  const tryToSendMax = !isReplacing && isTryingToSendMax(...transfer);
  return { tryToSendMax, willReceive: tryToSendMax ? BigNumber.max(amountAfterFee(...transfer), 0).toFixed() : amount };
}

export const routeTitle = (index: SendState['index']) =>
  index === STEPS.SUMMARY ? '' : t(index === STEPS.AMOUNT ? 'send.stepOne' : 'send.stepTwo');
