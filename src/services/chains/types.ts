/**
 * Parameters and results of the chain services. Amounts are decimal strings in display units, such as "1.5" BTC, not in
 * base units such as satoshi.
 */
import type { CoinId, Operation, Resource, SdkBuild } from '@wallet-sdk';
import type { FeePriority } from '@/config/constants';
import type { FeeEstimate, FreezeInfo, TokenFlags } from '@/utils/assets';
import type { Stored } from '@/wallet/accounts/schema';
import type { TransactionStatus } from '@/wallet/accounts/transactionCodes';

export { FreezeResourceType, SwapStatus, TransactionStatus, TransactionType } from '@/wallet/accounts/transactionCodes';

// --- Sending ---

export interface SendToken {
  /** The coin's id as text, or the token's id on its chain. */
  id: string;
  name: string;
  abbr: string;
  amount: string;
  precision: number;
  /** The balance of the token that can be spent. */
  value: string;
  isTRC20?: boolean;
}

/** A value of a custom fee, as the user entered it. `error` marks an invalid value. */
export interface CustomFeeInput {
  value: string | number;
  error?: boolean;
}

/** A fee that the user entered. `gasPrice` is in gwei, `satsPerByte` in the coin's base unit. */
export type CustomFee = Partial<Record<'gasPrice' | 'gasLimit' | 'satsPerByte' | 'nonce', CustomFeeInput>>;

export interface SendParams {
  from: string;
  to: string;
  token: SendToken;
  /** The fee that was shown to the user, in the chain's own coin. */
  estimatedFee?: string;
  txPriority?: FeePriority;
  /**
   * The fee levels from which `estimatedFee` was calculated. The transfer uses them, so that it doesn't cost more than
   * the user saw. Without them, it uses the levels that were stored last.
   */
  feeLevels?: FeeEstimate;
  /**
   * The amount that the user was told the receiver gets. If the built transfer would deliver another amount, it isn't
   * signed.
   */
  willReceive?: string;
  /** The nonce in here is always used, the other fields only if the priority is CUSTOM. */
  customFee?: CustomFee;
  /** The memo on the BNB Beacon Chain, or the destination tag on the XRP Ledger. */
  memoCode?: string;
  description?: string;
  swap?: { isSwap: boolean; base?: string; quote?: string; broadcastId?: string };
  /**
   * TRON only: a transfer that the same sender makes just before this one, such as the fee of a swap. Its amount isn't
   * available for this transfer.
   */
  first?: Pick<SendParams, 'to' | 'token'>;
}

/**
 * Either a fee in the chain's own coin, or the failed result of the wallet SDK with its `code`, if no transfer can be
 * built at this fee.
 */
export type FeeAnswer = string | SdkBuild;

// --- Balances ---

/** An address's balance of one asset. */
export interface ChainBalance extends TokenFlags {
  /** The asset's id in the form that the wallet stores. Missing if the address doesn't hold the token. */
  id?: string;
  balance: string;
  /** The sum of all pending changes of the balance. Negative if more goes out than comes in. */
  unconfirmedBalance?: string;
  /** XRP only: the account's reserve. `balance` doesn't include it. */
  reservedBalance?: string;
  name?: string;
  abbr?: string;
  type: CoinId;
  precision?: number;
  icon?: string;
  /** Frozen TRX, bandwidth and energy on TRON. "0" on other chains. */
  freeze: FreezeInfo | '0' | undefined;
}

// --- Transactions, as stored ---

type Optional<Type, Name extends keyof Type> = Omit<Type, Name> & Partial<Pick<Type, Name>>;

export interface SwapRecord extends Stored<'Swap'> {}
export interface SmartContractRecord extends Stored<'SmartContract'> {}
export interface TrxOptions extends Optional<Stored<'TrxOptions'>, 'voteList'> {}
export interface GasOptions extends Stored<'EthOptions'> {}

/** The parts of a transaction record that exist only on some chains. */
export interface ChainOptions extends Partial<Pick<Stored<'Transaction'>, 'eth' | 'bsc' | 'btc' | 'xrp' | 'bnb'>> {
  trx?: TrxOptions | null;
}

/**
 * A transaction record, either new or read from the database. Optional fields that are missing in a new record become
 * null when it is stored.
 */
export interface Transaction
  extends ChainOptions,
    Optional<Omit<Stored<'Transaction'>, keyof ChainOptions>, 'precision' | 'handOver'> {}

export interface TransactionPage {
  list: Transaction[];
  /** The number of the next page. That page exists only if `page` isn't greater than `pageCount`. */
  page: number;
  pageCount: number;
}

// --- Transactions, as lists show them ---

export type TransactionTypeName =
  'Transfer' | 'Transfer Asset' | 'Freeze' | 'Unfreeze' | 'Vote' | 'Smart Contract' | 'Rewards Withdraw' | 'Swap' | '';

/**
 * Fee details as texts with their units. Null means that there is nothing to show. Each chain sets only the fields that
 * it uses.
 */
export type FeeTexts = Partial<
  Record<
    'networkFee' | 'gasLimit' | 'gasUsed' | 'gasPrice' | 'bandwidthUsed' | 'energyUsed' | 'trxBurned',
    string | null
  >
>;

export interface TransactionRow {
  /** The transaction's hash. */
  id: string;
  block: number | null;
  type: TransactionTypeName;
  amount: number | null;
  formatedAmount: string;
  tokenId: string;
  tokenName: string;
  timestamp: number;
  time: number;
  /** Contains only the token's id. Empty for the chain's own coin. */
  contractAddress: string[];
  /**
   * The senders: names that the wallet has for the addresses, otherwise the addresses themselves. The same goes for the
   * receivers in `to`.
   */
  from: string[];
  to: string[];
  confirmed: boolean;
  status: TransactionStatus;
  swap: Pick<SwapRecord, 'status' | 'base' | 'quote' | 'broadcastId'> | null;
  fees: FeeTexts;
  iconName: string;
  description: string;
  /** The addresses of sender and receiver, without names. */
  addresses: [from: string, to: string];
  isSend: boolean;

  /** BNB and XRP only: the memo or destination tag. */
  memoCode?: string;

  /** ETH and BSC only: the data that a transfer needs to replace this one while it is pending. */
  nonce?: number | null;
  family?: CoinId;
  tokenPrecision?: number;
  rawFee?: { fee: number; gasPrice: number; gasLimit: number };

  /** TRON only: details of contract calls, frozen amounts and votes. */
  smartContract?: (Omit<SmartContractRecord, 'internalTransactions'> & { internalTransactions: unknown[] }) | null;
  freeze?: TrxOptions['freeze'];
  trx?: TrxOptions | null;
}

// --- TRON's resources, votes and staking ---

export interface FreezeRequest {
  /** The account that owns the TRX. */
  address: string;
  amount: string;
  resource: Resource;
  /** Another account that gets the bandwidth or energy. */
  delegateTo?: string | null;
  /** In days. */
  duration?: number;
  type?: Operation;
  operation?: Operation;
  /** The local time, as DD/MM/YYYY HH:mm:ss. */
  time?: string;
}

export interface VotesRequest {
  address: string;
  /** Objects with a single key: the address of a representative. The value is its number of votes. */
  votes: Record<string, number>[];
}

export interface WithdrawRequest {
  address: string;
  withdrawAmount: string;
}

/** A frozen amount of TRX that can be unfrozen now. */
export interface UnfreezeEntry {
  resource: 'BANDWIDTH' | 'ENERGY';
  /** The account that got the bandwidth or energy. Equal to `address` if the owner kept them. */
  delegateTo: string;
  address: string;
  amount: string;
  /** When the lock time of the amount ended, in milliseconds. */
  time: number;
}

export interface StakingRequest {
  address: string;
  /** "1" for TRX, or the address of the ZEL token. */
  tokenID: string;
  family?: CoinId;
  amount?: string;
  resource?: Resource;
  /** TRX only: true if the amount is already frozen and only the vote still has to be sent. */
  isFrozen?: boolean;
  /** TRX only, for a withdrawal: the amounts to unfreeze, as the address's `StakingInfo` lists them. */
  especificInfo?: { toUnfreezeList: UnfreezeEntry[] };
}

export interface StakingBalanceEntry {
  address: string;
  stakingBalance: string;
}

/**
 * What an address can do with its stake at the moment. Times are in milliseconds, and 0 if there is none. Amounts are
 * in tokens, such as "1.5", not in base units.
 */
export interface StakingInfo {
  /** Only set for TRX. */
  address?: string;
  canStaking: boolean;
  canWithdraw: boolean;
  canClaim: boolean;
  canUnfreeze: boolean;
  stakingBalance: string;
  unfrozenBalance: string;
  /** Rewards earned so far. */
  currentInterest: string;
  availableWithdraw: string;
  availableClaim: string;
  availableUnfreeze: string;
  canWithdrawTimestamp: number;
  canUnfreezeTimestamp: number;
  nextClaimTimestamp: number;
  lastClaimTimestamp: number;
  frozenSinceTimestamp: number;
  /** The next time at which more becomes possible. The stake must then be loaded again. */
  nextChangeTimestamp: number;
  /** The staking slice calculates the earnings. The chain services set them to "0". */
  dailyEarnings: string;
  monthlyEarnings: string;
  yearlyEarnings: string;
  /**
   * TRX only: whether the account votes for the super representative of Corvane, an earlier product of the company
   * behind this wallet.
   */
  hasCorvaneVotes?: boolean;
  /**
   * TRX only: how many votes the account hasn't used yet. Each frozen TRX gives one vote, and a fraction of a TRX gives
   * none.
   */
  frozenWithoutVote?: string;
  especificInfo?: { toUnfreezeList: UnfreezeEntry[] };
  /**
   * ZEL only: the address's interest rate in percent per year. `isOldApr` is true if the contract's current rate is
   * different.
   */
  addressApr?: number;
  isOldApr?: boolean;
  delegateToAddress?: string;
}
