/** The errors that pages hear, as EIP-1193 and EIP-1474 number them. */
/** By the user, and by nobody else: pages say nothing about it. */
const REJECTED = 4001;
export const UNAUTHORIZED = 4100;
export const UNSUPPORTED = 4200;
export const UNKNOWN_CHAIN = 4902;
export const BUSY = -32002;
/** It can't be asked like this. */
export const INVALID = -32602;
/** It was agreed to, and came to nothing. */
export const FAILED = -32003;
export const NODE_FAILED = -32603;

/** What pages hear of a refusal. */
export const REFUSAL = 'Cancel action';

/** Of the wallet's answer: a record, or a text alone. */
export function errorOf(answer: unknown): ProviderError {
  const {
    message = 'The wallet failed.',
    code,
    data,
  } = typeof answer === 'string' ? { message: answer } : Object(answer);
  return new ProviderError(code ?? (message === REFUSAL ? REJECTED : FAILED), message, data);
}

export class ProviderError extends Error {
  override name = 'ProviderRpcError';

  constructor(
    readonly code: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}
