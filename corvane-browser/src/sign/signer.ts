/** What the sign card knows of a request: what to show, and how to sign it. */
import type { SignedField, Unlimited } from '@wallet-sdk/evm/typedData';
import type { DappReply, DappRequest } from '../types';

export type { SignedField, Unlimited };

/** Wei for a unit of gas. */
export interface FeeOptions {
  economy: number;
  regular: number;
  fast: number;
}

export interface Signer {
  /** Of the page that asks; null when the view has no address that can be read. */
  url: URL | null;
  buildType: DappRequest['type'] | '';
  /** False for what can't be read, or isn't what the page says it is. It is neither shown nor signed. */
  isReadable: boolean;
  /** Whether the user may let later requests like this one through without the card. */
  canAutoSign: boolean;
  /** The contract or the recipient. */
  contractAddress: string | null;
  /** The method called, or the kind of transaction. */
  contractMethod: string;
  /** All else that is signed. Texts in it are the page's, as they came. */
  details: readonly SignedField[];
  message: string;
  /** What leaves the account: decimal text of `asset`. */
  amount: string | null;
  asset(): { abbr: string; id: string } | null;
  feeOptions: FeeOptions | null;
  gasLimit: number;
  /** Looks up what makes the request easier to read. Never fails, and never takes long. */
  prepare(): Promise<void>;
  setFee?(weiPerGas: number): void;
  sign(pin: string, address: string): Promise<DappReply>;
}

export const INVALID_TX = 'invalid tx data';
export const UNKNOWN_TYPE = 'unknow contract type.';

/** A failure's own words, unless they could give the PIN or a key away. */
export function messageOf(error: unknown, pin: string, otherwise: string): string {
  const message = error instanceof Error ? error.message : String(error ?? '');
  const isSecret = message.includes(pin) || /[\da-f]{64}/i.test(message);
  return isSecret || !message ? otherwise : message;
}
