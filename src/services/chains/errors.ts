/** Errors of the chain services. Callers distinguish them by `type` or `name`. */
import type { SdkBuild } from '@wallet-sdk';
import { type CoinId, chainFacts, tickerOf } from '@wallet-sdk/coins';
import { type TextKey, t } from '@/i18n/translator';
import { satoshiToNumber, sunToNumber } from '@/utils/amounts';

/** @public */
export const REQUEST_ERROR = 1;

/** A transfer couldn't be built, signed or broadcast. `cause` is the original error. */
export class RequestError extends Error {
  readonly type = REQUEST_ERROR;
  override readonly name = 'TransactionRequestError';
}

/**
 * The balance of a token can't be calculated, because the wallet doesn't know the token's decimals. `isHeld` is true if
 * the account holds any of the token.
 */
export class UnknownDecimals extends Error {
  constructor(readonly isHeld: boolean) {
    super("The token's decimals are unknown");
  }
}

export const ERROR_TYPES = {
  PENDING_TRANSACTIONS: 'error@pendingtransactions',
  CALC_FEE: 'error@calcFee',
  MISSING_TRX: 'error@missingTrx',
  CONTRACT: 'error@contract',
  DUST: 'error@dust',
  DECIMALS: 'error@decimals',
  FREEZE_CLOSED: 'error@freezeClosed',
  NOT_SUPPORTED_COUNTRY: 'error@simplexSupportedCountry',
  SIMPLEX_UNKOWN: 'error@simplexGeneralError',
  NO_ROOM: 'error@noRoom',
  NOT_UPDATED: 'error@notUpdated',
} as const;

/** Values of `code` in the result of the wallet SDK's `send` when no transfer could be built. */
export const ERROR_SDK = { CALC_FEE: 1, PENDING_TRANSACTIONS: 2, CONTRACT: 3, DUST: 4 } as const;

const MESSAGES: Readonly<Record<string, TextKey>> = {
  [ERROR_TYPES.PENDING_TRANSACTIONS]: 'send.details.pendingTrasactionsError',
  [ERROR_TYPES.CALC_FEE]: 'scanPayment.makePayment.error.calcFeeError',
  [ERROR_TYPES.CONTRACT]: 'send.refusedByContract',
  [ERROR_TYPES.DECIMALS]: 'send.unsureAmount',
  [ERROR_TYPES.FREEZE_CLOSED]: 'freeze.closed',
  [ERROR_TYPES.NOT_SUPPORTED_COUNTRY]: 'buyCrypto.quoteOrder.countryError',
  [ERROR_TYPES.SIMPLEX_UNKOWN]: 'buyCrypto.quoteOrder.error',
  [ERROR_TYPES.NO_ROOM]: 'send.noRoom',
  [ERROR_TYPES.NOT_UPDATED]: 'error.notUpdated',
};

/**
 * An error with a message for the user. `name` is the code, usually one of `ERROR_TYPES`, and the message is the text
 * for that code. A code without a text gets `fallback` as its message.
 */
export class OperationError extends Error {
  constructor(code: string, fallback = '') {
    const key = Object.hasOwn(MESSAGES, code) ? MESSAGES[code] : undefined;
    super(key ? t(key) : fallback);
    this.name = code;
  }
}

function minAmount(coin: CoinId) {
  const chain = chainFacts(coin);
  return chain.kind === 'utxo' ? `${satoshiToNumber(String(chain.dust))} ${tickerOf(coin)}` : '';
}

/** Returns the error that explains why the wallet SDK couldn't build a transaction. */
export function refusalOf({ coin, code, missing }: Pick<SdkBuild, 'coin' | 'code' | 'missing'>) {
  if (missing) {
    return new OperationError(ERROR_TYPES.MISSING_TRX, t('send.missingTrx', { amount: sunToNumber(missing, 6) }));
  }
  if (code === ERROR_SDK.DUST) {
    return new OperationError(ERROR_TYPES.DUST, t('send.tooSmall', { amount: minAmount(coin) }));
  }
  if (code === ERROR_SDK.CONTRACT) return new OperationError(ERROR_TYPES.CONTRACT);
  const isPending = code === ERROR_SDK.PENDING_TRANSACTIONS;
  return new OperationError(isPending ? ERROR_TYPES.PENDING_TRANSACTIONS : ERROR_TYPES.CALC_FEE);
}

/** Returns the text that explains an error to the user. Most errors have none; then the result is undefined. */
export function reasonOf(error: unknown): string | undefined {
  if (error instanceof OperationError) return error.message;
  return error instanceof Error ? reasonOf(error.cause) : undefined;
}
