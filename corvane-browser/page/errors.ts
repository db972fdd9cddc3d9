/** The errors that pages hear, as EIP-1193 and EIP-1474 number them. */
export const REJECTED = 4001;
export const UNAUTHORIZED = 4100;
export const UNSUPPORTED = 4200;
export const UNKNOWN_CHAIN = 4902;
export const BUSY = -32002;
export const NODE_FAILED = -32603;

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
