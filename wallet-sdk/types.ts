/** What goes in and out of the wallet SDK. Amounts are whole base units as decimal text. */
import type { AccountType, CoinId, Operation, Resource, Ticker } from './coins.ts';

/** Where the encrypted key store lies. `set` completes only when the value is safely written. */
export interface SdkStorage {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}

/** A secret that never leaves the device: answers HMAC-SHA256 of `input` under it, 32 bytes. */
export interface DeviceSecret {
  derive(input: Uint8Array): Promise<Uint8Array>;
}

/** PBKDF2 with HMAC-SHA256, 32 bytes long: computed natively, since a script would take a phone minutes. */
export type StretchPin = (pin: string, salt: Uint8Array, iterations: number) => Promise<Uint8Array>;

/**
 * Base addresses of the chains' nodes and of the maker's services, without a slash at the end. TRON's ends in /wallet,
 * where the node's calls lie; `services` keeps user configurations, ratings, reviews and community votes.
 */
export type NodeAddresses = Record<Ticker | 'services', string>;

export interface KeyStoreReply {
  /** Twelve words, separated by single blanks. */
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
  /** Null until signed; Base64 for TRON. */
  signature: string | null;
  /**
   * Chain-specific details, in base units: `fees` is the fee, and `amount` what the receiver gets on UTXO chains, where
   * a transfer of everything loses its fee; `nonce` is the number of an ETH or BSC transaction in its account, and
   * `isReplacing` marks one that is meant to take the place of another with that number.
   */
  specific:
    | ({ fees?: string; amount?: string; nonce?: string; isReplacing?: boolean } & Record<string, unknown>)
    | null;
  result: boolean;
  resultMessage: string;
}

/**
 * 1: the fee cannot be computed; 2: the address has pending transactions; 3: the token's contract refuses; 4: the network
 * passes on no amount as small as that.
 */
export type BuildErrorCode = 1 | 2 | 3 | 4;

/** The answer of `send`: the unsigned transaction and whether it could be built. */
export interface SdkBuild extends SdkTransaction {
  success: boolean;
  code?: BuildErrorCode;
  /** The amount plus the fee exceeds what the address can spend: sending everything may still succeed. */
  sendAll?: boolean;
  /** TRON: the sun that the sender lacks for what the transfer of a token burns. */
  missing?: string;
}

export interface SdkSendOptions {
  /** UTXO coins. */
  satsPerBytes?: number;
  sendAll?: boolean;
  optimize?: number;
  noDust?: boolean;
  /** Tokens: TRC10 or TRC20 id, contract address, BEP2 symbol, XRP currency. */
  tokenID?: string;
  /** TRON, in sun. */
  feeLimit?: number;
  /** TRON: the sender's transfer just before this one, which takes TRX, tokens and resources that are gone then. */
  first?: { to: string; amount: string; tokenID?: string; feeLimit?: number };
  /** ETH and BSC: wei and units as text. */
  gasLimit?: string;
  gasPrice?: string;
  nonce?: string;
  /** BNB. */
  memo?: string;
  /** XRP: drops, destination tag. */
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
  /** MNEMONIC: derivation index from 0, and TRON's path. */
  vaultNumber?: number;
  path?: string;
  /** PRIVATEKEY: hexadecimal. */
  privateKey?: string;
  /** READONLY. */
  address?: string;
}

export interface SdkAccount {
  address: string;
  privateKey: string;
  type: AccountType;
  chain: CoinId;
}

export interface NetworkAccount {
  /** Base units. */
  balance: string;
  /** Base units; negative while outgoing transfers are unconfirmed. */
  unconfirmedBalance: string;
  unconfirmedTxs: number;
  tokens: Record<string, { id: string; balance: string }>;
  decimals: number;
  /** XRP: the reserve in drops, and whether the account exists on the ledger. It does once it has got its reserve. */
  specific?: { reserve_balance?: string; Active?: boolean } & Record<string, unknown>;
}

/** A TRON freeze, unfreeze or withdrawal of vote rewards. */
export interface ResourceRequest {
  operation?: Operation;
  /** Sun. */
  amount?: number | string;
  resource?: Resource;
  /** Days. */
  duration?: number;
  type?: number;
  time?: string;
  address?: string;
  family?: number;
  /** The receiver of the resource, when it is another account. */
  delegateTo?: string;
}

export interface VoteRequest {
  address?: string;
  /** One-key records: representative's address to whole votes. */
  votes?: Record<string, number>[];
}

/** One-key record: an ABI type word to its value as text. */
export type ContractParameter = Record<string, string>;

export interface ContractOptions {
  feeLimit?: number;
  /** TRON: the call, which brings no value along, is tried first. What would fail, and cost its fee, isn't built. */
  isTried?: boolean;
  callValue?: string;
  contractData?: string;
  gasPrice?: string;
  gasLimit?: string;
}

export interface MessageOptions {
  /** TRON: 2 has the message's real length in the prefix. Without it the prefix says 32, as older web pages expect. */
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
