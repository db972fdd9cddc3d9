/**
 * The interface between the SDK and the chains. Each kind of chain implements `Chain` and is created with a
 * `ChainContext`.
 *
 * The SDK checks all arguments before it calls a chain. Amounts are whole numbers of base units, and addresses are
 * valid for the coin and normalised. The transaction to sign was built successfully, and the key belongs to its
 * address.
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
  /** Base URL of the chain's node, without a slash at the end. */
  node: string;
  request: JsonRequest;
  /**
   * Returns the transactions that were sent from an address, oldest first. The address's next transaction uses the
   * nonce after theirs, or spends their change. The wallet keeps this list itself, because nodes and indexers may not
   * have received these transactions yet.
   */
  sent(address: string): readonly SignedTransaction[];
  /**
   * Returns the transactions that were sent from an address but that the network has lost or never received. The
   * address's next transaction reuses their nonces or UTXOs, so that only one of them can be mined and nothing is paid
   * twice.
   */
  lost(address: string): readonly SignedTransaction[];
}

interface Transfer {
  from: string;
  to: string;
  amount: bigint;
  options: SdkSendOptions;
}

export interface SignedTransaction {
  /** Hexadecimal, in the form that `broadcast` and the swap service expect. */
  rawTX: string;
  signature: string;
}

/** A transaction that was found on the network: in a block, or still pending. */
export interface Found {
  /** The number of the block that contains the transaction, or null while the transaction is pending. */
  block: number | null;
  /** True if the transaction is in a block but didn't succeed there, such as a contract call that was reverted. */
  isFailed: boolean;
}

export const WAITING: Found = { block: null, isFailed: false };

export interface Chain {
  /**
   * Builds an unsigned transfer and calculates its fee. If that isn't possible, resolves with `success` false and a
   * code instead of throwing.
   */
  build(transfer: Transfer): Promise<SdkBuild>;
  /**
   * Signs a `rawTX` that `build` or `call` returned. Throws if the bytes can't be decoded. The caller wipes the key.
   */
  sign(rawTX: string, key: Uint8Array): SignedTransaction;
  /** Returns the id that a signed transaction has on the network. */
  transactionId(signed: SignedTransaction): string;
  /**
   * Broadcasts a signed transaction. Resolves if the network accepts the transaction or already has it. If the network
   * refuses the transaction, throws an error that `isRefusal` recognises. After any other error, the outcome is
   * unknown.
   */
  submit(signed: SignedTransaction): Promise<void>;
  /**
   * Finds a transaction by its id. Resolves with undefined if the network doesn't know it, which doesn't prove that it
   * will never be mined. Throws if no server answers.
   */
  find(id: string): Promise<Found | undefined>;
  /**
   * Returns whether a transaction's nonce is still unused, which proves that the network doesn't have the transaction.
   * Only needed on chains whose servers can't find a pending transaction.
   */
  isUnused?(signed: SignedTransaction): Promise<boolean>;
  /**
   * Returns the nonce of a transaction, or the UTXOs that it spends. If two transactions share one of these values,
   * only one of them can be mined. Empty on TRON, where transactions never conflict.
   */
  uses(signed: SignedTransaction): string[];
  /**
   * Returns why a transaction can't be mined any more, or undefined if it still can.
   *
   * - "replaced": another transaction with the same nonce or UTXOs has been mined, so this one has failed.
   * - "late": the transaction has expired, or its nonce is used. This doesn't prove that it has failed: the transaction
   *   itself may have been mined, and a server that is behind can't find it yet.
   */
  ending(signed: SignedTransaction, from: string): Promise<'replaced' | 'late' | undefined>;
  /**
   * Returns the time of the newest block, in milliseconds. Chains whose `ending` can return "late" need this function
   * to measure how long a transaction has been missing. A phone's clock may be wrong.
   */
  now?(): Promise<number>;
  /**
   * Returns a transaction's age in milliseconds by the chain's clock. The age is calculated from the time at which the
   * transaction expires, and not from the time at which it was built. So a transaction that expires later than usual
   * counts as younger. Otherwise it could count as lost while it can still be mined. Only for chains whose transactions
   * expire at a fixed time.
   */
  age?(signed: SignedTransaction): Promise<number>;
  account(address: string): Promise<NetworkAccount>;
  isContract?(address: string): Promise<boolean>;
  /**
   * Builds an unsigned contract call. `method` is a signature such as "approve(address,uint256)". If `method` is empty,
   * `options.contractData` contains the encoded call, or nothing for a plain transfer.
   */
  call?(
    from: string,
    contract: string,
    method: string,
    parameters: ContractParameter[],
    options: ContractOptions,
  ): Promise<SdkBuild>;
  /**
   * Signs bytes as a message. The chain's prefix before the bytes keeps the signature from being valid for a
   * transaction.
   */
  signMessage?(message: Uint8Array, key: Uint8Array, options?: MessageOptions): string;
  /** Signs a structured message (EIP-712), given as JSON. */
  signTypedData?(data: string, key: Uint8Array): string;
}

/** Returns the result of a successful `build`: an unsigned transaction. */
export function built(coin: CoinId, address: string, rawTX: string, specific: SdkBuild['specific']): SdkBuild {
  return { address, coin, txID: '', rawTX, signature: null, specific, result: false, resultMessage: '', success: true };
}

/** Returns the result of a `build` that failed, with the reason. `BuildErrorCode` explains the values of `code`. */
export function notBuilt(
  coin: CoinId,
  address: string,
  reason: Pick<SdkBuild, 'code' | 'sendAll' | 'missing'>,
): SdkBuild {
  return { ...built(coin, address, '', null), success: false, ...reason };
}
