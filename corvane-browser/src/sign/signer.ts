/** The interface through which the sign card shows and signs a request of any chain. */
import type { SignedField, Unlimited } from '@wallet-sdk/evm/typedData';
import type { DappReply, DappRequest } from '../types';

export type { SignedField, Unlimited };

/** Fees in wei per unit of gas. */
export interface FeeOptions {
  economy: number;
  regular: number;
  fast: number;
}

export interface Signer {
  /** URL of the page that asks. Null if it can't be read. */
  url: URL | null;
  buildType: DappRequest['type'] | '';
  /**
   * False if the request can't be read. Also false if a TRON page describes the transaction differently from the bytes
   * to be signed, because the page may want to hide what the user signs. Such a request is neither shown nor signed.
   */
  isReadable: boolean;
  /** Whether the user can allow later requests of this kind to be signed automatically. */
  canAutoSign: boolean;
  /** Address of the contract or the recipient. */
  contractAddress: string | null;
  /** The called method or the type of the transaction. */
  contractMethod: string;
  /** All other fields of the request. Texts from the page are unchanged and must be made safe before they are shown. */
  details: readonly SignedField[];
  message: string;
  /** The amount that leaves the account, as a decimal text in units of `asset`. */
  amount: string | null;
  asset(): { abbr: string; id: string } | null;
  feeOptions: FeeOptions | null;
  gasLimit: number;
  /** The fee at which the transaction will be sent, in wei per unit of gas. Undefined if the user can't choose it. */
  readonly gasPrice?: number;
  /**
   * Fetches information that makes the request easier to read, such as the token's name. Never throws, and stops after
   * a short time.
   */
  prepare(): Promise<void>;
  setFee?(weiPerGas: number): void;
  sign(pin: string, address: string): Promise<DappReply>;
}

export const INVALID_TX = 'invalid tx data';
export const UNKNOWN_TYPE = 'unknow contract type.';

/** Returns the message of an error. Returns `otherwise` if the message could contain the PIN or a private key. */
export function messageOf(error: unknown, pin: string, otherwise: string): string {
  const message = error instanceof Error ? error.message : String(error ?? '');
  const isSecret = message.includes(pin) || /[\da-f]{64}/i.test(message);
  return isSecret || !message ? otherwise : message;
}
