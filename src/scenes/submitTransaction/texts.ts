/** Labels for the fields of a transaction, and messages for the error codes of TRON nodes. */
import { type TextKey, t } from '@/i18n/translator';

/**
 * Contains both field names and contract types, because `labelOf` is used with either. The type is
 * partial, so a lookup can give undefined and the caller has to handle it.
 */
const FIELDS: Partial<Record<string, TextKey>> = {
  contractType: 'submitTransaction.dic.contractType',
  ownerAddress: 'submitTransaction.dic.ownerAddress',
  toAddress: 'submitTransaction.dic.toAddress',
  ParticipateAssetIssueContract: 'submitTransaction.dic.ParticipateAssetIssueContract',
  TransferAssetContract: 'submitTransaction.dic.TransferAssetContract',
  TransferContract: 'submitTransaction.dic.TransferContract',
  UnfreezeBalanceContract: 'submitTransaction.dic.UnfreezeBalanceContract',
  FreezeBalanceContract: 'submitTransaction.dic.FreezeBalanceContract',
  AssetIssueContract: 'submitTransaction.dic.AssetIssueContract',
  VoteWitnessContract: 'submitTransaction.dic.VoteWitnessContract',
  frozenDuration: 'submitTransaction.dic.frozenDuration',
  frozenBalance: 'submitTransaction.dic.frozenBalance',
};

/** Returns the label of a field in capital letters. Without a translation, the label is the field's own name. */
export function labelOf(name: string): string {
  // Only own keys count. Without this check, a field named `constructor` would find the function
  // inherited from Object.prototype and pass it to `t` as a key. With it, the label is
  // CONSTRUCTOR.
  const key = Object.hasOwn(FIELDS, name) ? FIELDS[name] : undefined;
  return (key ? t(key) : name).toUpperCase();
}

/** @public */
export const firstLetterCapitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/**
 * The codes are matched exactly, including case and spaces. BANDWITH_ERROR has to keep this
 * spelling, since TRON's protocol spells it so.
 */
const ERRORS: Partial<Record<string, TextKey>> = {
  CONTRACT_VALIDATE_ERROR: 'submitTransaction.error.contractValidate',
  SIGERROR: 'submitTransaction.error.signature',
  DUP_TRANSACTION_ERROR: 'submitTransaction.error.duplicate',
  CONTRACT_EXE_ERROR: 'submitTransaction.error.contractValidateCee',
  BANDWITH_ERROR: 'submitTransaction.error.bandwith',
  TAPOS_ERROR: 'submitTransaction.error.contractValidateTapos',
  TOO_BIG_TRANSACTION_ERROR: 'submitTransaction.error.transactionTooBig',
  TRANSACTION_EXPIRATION_ERROR: 'submitTransaction.error.transactionExpiration',
  SERVER_BUSY: 'submitTransaction.error.serverBusy',
  'AccountResourceInsufficient error': 'submitTransaction.error.resource',
};

/**
 * Accepts a value of unknown type, so callers can pass on a node's answer unchecked. Undefined,
 * numbers and unlisted codes all lead to the default message.
 */
export function translateError(code: unknown): string {
  const key = typeof code === 'string' && Object.hasOwn(ERRORS, code) ? ERRORS[code] : undefined;
  return t(key ?? 'submitTransaction.error.default');
}
