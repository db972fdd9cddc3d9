/**
 * What every family of chains offers to the SDK, and what it is given.
 *
 * The SDK checks before it calls: amounts are whole, addresses are valid for the coin and in their one spelling,
 * the record to sign was built successfully, and the key is that of its address.
 */
import type { CoinId } from './coins.ts';
import type { JsonRequest } from './http.ts';
import type {
  ContractOptions,
  ContractParameter,
  MessageOptions,
  NetworkAccount,
  SdkBuild,
  SdkSendOptions,
} from './types.ts';

export interface ChainContext {
  /** Base address of the chain's node, without a slash at the end. */
  node: string;
  request: JsonRequest;
  /** What this address handed over, oldest first, and the next one is built on: nodes and indexers may not know it yet. */
  sent(address: string): readonly SignedTransaction[];
  /** What it handed over and the network doesn't have: the next one takes their places, so that only one can count. */
  lost(address: string): readonly SignedTransaction[];
}

interface Transfer {
  from: string;
  to: string;
  amount: bigint;
  options: SdkSendOptions;
}

export interface SignedTransaction {
  /** Hexadecimal, as `broadcast` and the swap back end take it. */
  rawTX: string;
  signature: string;
}

/** Where a network has a transaction. */
export interface Found {
  /** Null while it waits for one. */
  block: number | null;
  /** In its block it didn't do what it should. */
  isFailed: boolean;
}

export const WAITING: Found = { block: null, isFailed: false };

export interface Chain {
  /** Plans and prices a transfer without signing it. What can't be built is `success` false with its code, no failure. */
  build(transfer: Transfer): Promise<SdkBuild>;
  /** Signs the `rawTX` that `build` or `call` answered; fails when it can't be decoded. The caller wipes the key. */
  sign(rawTX: string, key: Uint8Array): SignedTransaction;
  /** The id under which the network will know a signed transaction. */
  transactionId(signed: SignedTransaction): string;
  /**
   * Hands a signed transaction to the network, which may have it already. Fails with a refusal when the network says
   * that it won't take it; any other failure tells nothing of its fate.
   */
  submit(signed: SignedTransaction): Promise<void>;
  /** Nothing for a transaction that the network doesn't know, which proves nothing. Fails when nobody tells. */
  find(id: string): Promise<Found | undefined>;
  /**
   * Of networks that may know a transaction only once it is in a block: whether its number is still free. Then they have
   * it nowhere.
   */
  isUnused?(signed: SignedTransaction): Promise<boolean>;
  /** What only one transaction can use up: the number in its account, or the coins that it spends. */
  uses(signed: SignedTransaction): string[];
  /**
   * Why it can't get into a block any more. "replaced": another one that uses what it uses was seen in one. "late": its
   * time is over or its number used, maybe by itself: whoever looks for it may be told by a server that is behind.
   */
  ending(signed: SignedTransaction, from: string): Promise<'replaced' | 'late' | undefined>;
  /** Where a transaction can be late: the time of the newest block in milliseconds. Phones' clocks are wrong at times. */
  now?(): Promise<number>;
  /** Of networks whose transactions end by the clock: its milliseconds since then, as the blocks count them. */
  age?(signed: SignedTransaction): Promise<number>;
  account(address: string): Promise<NetworkAccount>;
  isContract?(address: string): Promise<boolean>;
  /** Plans a contract call; `method` is a text such as "approve(address,uint256)", empty for a bare transfer or ready data. */
  call?(
    from: string,
    contract: string,
    method: string,
    parameters: ContractParameter[],
    options: ContractOptions,
  ): Promise<SdkBuild>;
  /** Signs bytes as a message, under the chain's prefix. */
  signMessage?(message: Uint8Array, key: Uint8Array, options?: MessageOptions): string;
  /** Signs a structured message (EIP-712), given as JSON. */
  signTypedData?(data: string, key: Uint8Array): string;
}

/** The record of a transaction that could be built. */
export function built(coin: CoinId, address: string, rawTX: string, specific: SdkBuild['specific']): SdkBuild {
  return { address, coin, txID: '', rawTX, signature: null, specific, result: false, resultMessage: '', success: true };
}

/** The record of one that couldn't. */
export function notBuilt(
  coin: CoinId,
  address: string,
  reason: Pick<SdkBuild, 'code' | 'sendAll' | 'missing'>,
): SdkBuild {
  return { ...built(coin, address, '', null), success: false, ...reason };
}
