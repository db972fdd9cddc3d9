/** The errors that pages receive, with the codes of EIP-1193 and EIP-1474. */
/** The user refused the request. No other error may have this code, because pages show no message for it. */
const REJECTED = 4001;
export const UNAUTHORIZED = 4100;
export const UNSUPPORTED = 4200;
export const UNKNOWN_CHAIN = 4902;
export const BUSY = -32002;
/** The parameters of the request are wrong. */
export const INVALID = -32602;
/** Signing or sending failed, and not because the user refused. */
export const FAILED = -32003;
export const NODE_FAILED = -32603;

/** The message that the wallet sends when the user refuses. */
export const REFUSAL = 'Cancel action';

/** Converts the error from the wallet's reply, an object or just a message, to a `ProviderError`. */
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
