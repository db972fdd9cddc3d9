/** What a contract is told to do, as far as its data can be read. */
import { bytesToHex } from '@noble/hashes/utils.js';
import { readTokenCall } from '@wallet-sdk/abi';
import { shortHex } from './messages';
import type { SignedField } from './signer';
import { groupDigits, type TokenInfo, tokenAmount, UNLIMITED } from './tokens';

export interface CallText {
  /** Nothing when only the page could name it. */
  method?: string;
  details: SignedField[];
  /** What of the contract's own token goes, or may be taken, in its smallest units. */
  tokens?: bigint;
}

const GIVING = /^(transfer|safeTransfer|approve|increase)/;

/** `spell` writes the 20 bytes of an address in its chain's way. */
export function describeCall(
  data: Uint8Array,
  spell: (address: Uint8Array) => string,
  token: TokenInfo | null,
): CallText {
  const { method, parameters } = readTokenCall(data) ?? {};
  if (!method || !parameters) {
    return { details: data.length ? [{ name: 'data', value: shortHex(bytesToHex(data)) }] : [] };
  }
  const read = (value: Uint8Array | bigint | boolean) => {
    if (value instanceof Uint8Array) return spell(value);
    return typeof value === 'bigint' ? tokenText(value, token) : String(value);
  };
  const amount = parameters.at(-1)?.value;
  return {
    method,
    details: parameters.map(({ name, value }) => ({ name, value: read(value) })),
    tokens: typeof amount === 'bigint' && GIVING.test(method) ? amount : undefined,
  };
}

function tokenText(units: bigint, token: TokenInfo | null): SignedField['value'] {
  const { abbr = '', precision = 0 } = token ?? {};
  const amount = tokenAmount(units, precision);
  return amount === UNLIMITED ? { unlimitedToken: abbr } : `${groupDigits(amount)} ${abbr}`.trim();
}
