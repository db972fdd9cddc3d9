/**
 * The arguments and results of the wallet SDK. Amounts are whole numbers of base units, such as satoshi or wei, written
 * as decimal text.
 */
import type { AccountType, CoinId, Operation, Resource, Ticker } from './coins.ts';

/** Storage of the encrypted key store. `set` resolves only when the value is safely written. */
export interface SdkStorage {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/**
 * A secret that never leaves the device. `derive` returns the HMAC-SHA256 of `input` under this secret, 32 bytes long.
 */
export interface DeviceSecret {
  derive(input: Uint8Array): Promise<Uint8Array>;
}

/**
 * Derives 32 bytes from the PIN, using PBKDF2 with HMAC-SHA256. The app passes in a native implementation, because
 * JavaScript would need minutes on a phone.
 */
export type StretchPin = (pin: string, salt: Uint8Array, iterations: number) => Promise<Uint8Array>;

/**
 * Base URLs of the chains' nodes and of the wallet maker's services, without a slash at the end. The URL for TRON ends
 * in /wallet, the path of the node's API. `services` stores user configurations, ratings, reviews and community votes.
 */
export type NodeAddresses = Record<Ticker | 'services', string>;

export interface KeyStoreReply {
  /** Twelve words, separated by single spaces. */
  mnemonic: string;
  initialized: boolean;
}

export interface SdkTransaction {
  address: string;
  coin: CoinId;
  /** Empty before the broadcast. */
  txID: string;
  /** Hexadecimal. */
  rawTX: string;
  /** Null until the transaction is signed. Base64 for TRON, hexadecimal for all other chains. */
  signature: string | null;
  /**
   * Details that depend on the chain, with amounts in base units:
   * - `fees`: the fee.
   * - `amount`: what the receiver gets, on UTXO chains. That is less than requested if everything is sent, because the
   *   fee is taken from it.
   * - `nonce`: the nonce, on ETH and BSC.
   * - `isReplacing`: true if the transaction is meant to replace a pending one with the same nonce.
   */
  specific:
    | ({ fees?: string; amount?: string; nonce?: string; isReplacing?: boolean } & Record<string, unknown>)
    | null;
  result: boolean;
  resultMessage: string;
}

/**
 * Why a transaction couldn't be built:
 * - 1: the fee is invalid, or can't be paid.
 * - 2: the address has pending transactions, and the new transaction has to wait until they are mined.
 * - 3: the token's contract would refuse the transfer.
 * - 4: the amount is below the minimum that the network transfers (dust).
 */
export type BuildErrorCode = 1 | 2 | 3 | 4;

/** The result of `send`: the unsigned transaction, or the reason why it couldn't be built. */
export interface SdkBuild extends SdkTransaction {
  success: boolean;
  code?: BuildErrorCode;
  /**
   * True if the amount plus the fee exceeds the spendable balance. Sending everything may still succeed, because the
   * fee is then taken from the amount.
   */
  sendAll?: boolean;
  /** TRON: the TRX, in sun, that the sender's balance lacks to pay for a token transfer. */
  missing?: string;
}

export interface SdkSendOptions {
  /**
   * UTXO chains: `satsPerBytes` is the fee rate in base units per byte. `sendAll` sends the whole balance. `optimize` is
   * the highest number of UTXOs that the transaction may spend. `noDust` has no effect: the SDK never creates an output
   * that is too small for the network.
   */
  satsPerBytes?: number;
  sendAll?: boolean;
  optimize?: number;
  noDust?: boolean;
  /**
   * Which token to send instead of the chain's own coin: a TRC10 or TRC20 id, a contract address, a BEP2 symbol, or
   * currency and issuer on XRP.
   */
  tokenID?: string;
  /** TRON: the most that a contract call may burn, in sun. */
  feeLimit?: number;
  /**
   * TRON: another transfer that the sender makes just before this one. The TRX, tokens and resources that the earlier
   * transfer uses up aren't available for this one.
   */
  first?: { to: string; amount: string; tokenID?: string; feeLimit?: number };
  /**
   * ETH and BSC: the gas limit, the gas price in wei, and the nonce, as decimal text. If `nonce` is given, the
   * transaction replaces the pending one with the same nonce.
   */
  gasLimit?: string;
  gasPrice?: string;
  nonce?: string;
  /** BNB: a note to the receiver, which is public on the chain. */
  memo?: string;
  /** XRP: the fee in drops, and the destination tag. */
  fee?: number;
  tag?: string;
}

export interface SdkSendRequest {
  from: string;
  to: string;
  amount: string;
  coin: CoinId;
  jsonOptions?: SdkSendOptions;
}

export interface AddAccountOptions {
  /** MNEMONIC accounts: the account's index, from 0. A `path` replaces the coin's usual derivation path. */
  vaultNumber?: number;
  path?: string;
  /** PRIVATEKEY accounts: the key in hexadecimal. */
  privateKey?: string;
  /** READONLY accounts: the address to watch. */
  address?: string;
}

export interface SdkAccount {
  address: string;
  privateKey: string;
  type: AccountType;
  chain: CoinId;
}

export interface NetworkAccount {
  /** In base units. */
  balance: string;
  /**
   * How much pending transactions change the balance, in base units. Negative while outgoing transfers are unconfirmed.
   */
  unconfirmedBalance: string;
  unconfirmedTxs: number;
  tokens: Record<string, { id: string; balance: string }>;
  decimals: number;
  /**
   * XRP: the reserve in drops, and whether the account exists on the ledger. An account exists once it has received its
   * reserve.
   */
  specific?: { reserve_balance?: string; Active?: boolean } & Record<string, unknown>;
}

/** A TRON freeze, unfreeze or withdrawal of vote rewards. */
export interface ResourceRequest {
  operation?: Operation;
  /** In sun, the base unit of TRX. */
  amount?: number | string;
  resource?: Resource;
  /** In days. */
  duration?: number;
  type?: number;
  time?: string;
  address?: string;
  family?: number;
  /** Address of another account that gets the resource. By default, the sender gets it. */
  delegateTo?: string;
}

export interface VoteRequest {
  address?: string;
  /** Each record has a single key: a representative's address, with the number of votes for it. */
  votes?: Record<string, number>[];
}

/**
 * A parameter of a contract call. The record's single key is the ABI type, and the value is text, such as `{ uint256:
 * "5" }`.
 */
export type ContractParameter = Record<string, string>;

export interface ContractOptions {
  feeLimit?: number;
  /**
   * TRON: if true, the node simulates the call first, and a call that would fail isn't built. Without the simulation,
   * such a call would fail on the chain and still cost its fee. Only for calls that send no TRX, because the simulation
   * doesn't include any.
   */
  isSimulated?: boolean;
  callValue?: string;
  contractData?: string;
  gasPrice?: string;
  gasLimit?: string;
}

export interface MessageOptions {
  /**
   * TRON: with version 2, the prefix before the signed message contains the message's real length. Without `version`,
   * the prefix always says 32, which older web pages expect.
   */
  version?: 2;
}

export interface Witness {
  address: string;
  rank: number;
  name: string;
  url: string;
  votes: number;
}

export interface WitnessList {
  tronWitenesses: Witness[];
  totalVotes: number;
  totalPages: number;
}
