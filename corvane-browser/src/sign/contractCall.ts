/** Describes a contract call to the user, as far as its data can be read. */
import { bytesToHex } from '@noble/hashes/utils.js';
import { readTokenCall } from '@wallet-sdk/abi';
import { shortHex } from './messages';
import type { SignedField } from './signer';
import { groupDigits, type TokenInfo, tokenAmount, UNLIMITED } from './tokens';

export interface CallText {
  /** The called method. Undefined if the wallet doesn't know it. */
  method?: string;
  details: SignedField[];
  /**
   * How much of the contract's own token the call transfers or lets somebody else spend, in the token's smallest unit.
   */
  tokens?: bigint;
}

const SPENDING_METHODS = /^(transfer|safeTransfer|approve|increase)/;

/** Describes a call by its data. `formatAddress` converts the 20 bytes of an address to the text form of the chain. */
export function describeCall(
  data: Uint8Array,
  formatAddress: (address: Uint8Array) => string,
  token: TokenInfo | null,
): CallText {
  const { method, parameters } = readTokenCall(data) ?? {};
  if (!method || !parameters) {
    return { details: data.length ? [{ name: 'data', value: shortHex(bytesToHex(data)) }] : [] };
  }
  const read = (value: Uint8Array | bigint | boolean) => {
    if (value instanceof Uint8Array) return formatAddress(value);
    return typeof value === 'bigint' ? tokenText(value, token) : String(value);
  };
  const amount = parameters.at(-1)?.value;
  return {
    method,
    details: parameters.map(({ name, value }) => ({ name, value: read(value) })),
    tokens: typeof amount === 'bigint' && SPENDING_METHODS.test(method) ? amount : undefined,
  };
}

function tokenText(units: bigint, token: TokenInfo | null): SignedField['value'] {
  const { abbr = '', precision = 0 } = token ?? {};
  const amount = tokenAmount(units, precision);
  return amount === UNLIMITED ? { unlimitedToken: abbr } : `${groupDigits(amount)} ${abbr}`.trim();
}
