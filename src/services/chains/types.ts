/** What every chain service takes and answers. Amounts are decimal texts in display units. */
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
  /** What can be spent of it. */
  value: string;
  isTRC20?: boolean;
}

/** One input of the fee that a user enters; `error` marks an unacceptable value. */
export interface CustomFeeInput {
  value: string | number;
  error?: boolean;
}

/** `gasPrice` in gwei, `satsPerByte` in the coin's smallest unit. */
export type CustomFee = Partial<Record<'gasPrice' | 'gasLimit' | 'satsPerByte' | 'nonce', CustomFeeInput>>;

export interface SendParams {
  from: string;
  to: string;
  token: SendToken;
  /** The fee that the user saw, in the chain's own coin. */
  estimatedFee?: string;
  txPriority?: FeePriority;
  /** The levels that `estimatedFee` was worked out from, so that no later ones are paid. Else the latest known count. */
  feeLevels?: FeeEstimate;
  /** What the user was told that arrives. Nothing is signed by which another amount would. */
  willReceive?: string;
  /** Read when the priority is CUSTOM; its nonce always. */
  customFee?: CustomFee;
  /** Memo of the BNB Beacon Chain, destination tag of XRP. */
  memoCode?: string;
  description?: string;
  swap?: { isSwap: boolean; base?: string; quote?: string; broadcastId?: string };
  /** TRON: the sender's transfer just before this one. What it takes is gone then. */
  first?: Pick<SendParams, 'to' | 'token'>;
}

/** A fee in the chain's own coin, or the wallet SDK's refusal with its `code`: no transfer can be built at this fee. */
export type FeeAnswer = string | SdkBuild;

// --- Reading ---

/** An address's holding of one asset. */
export interface ChainBalance extends TokenFlags {
  /** As the wallet stores it; absent when the address doesn't hold the token. */
  id?: string;
  balance: string;
  /** The signed sum of what isn't confirmed yet. */
  unconfirmedBalance?: string;
  /** XRP: the account's reserve, which `balance` is without. */
  reservedBalance?: string;
  name?: string;
  abbr?: string;
  type: CoinId;
  precision?: number;
  icon?: string;
  /** TRON's resources; "0" elsewhere. */
  freeze: FreezeInfo | '0' | undefined;
}

// --- Transactions, as stored ---

type Optional<Type, Name extends keyof Type> = Omit<Type, Name> & Partial<Pick<Type, Name>>;

export interface SwapRecord extends Stored<'Swap'> {}
export interface SmartContractRecord extends Stored<'SmartContract'> {}
export interface TrxOptions extends Optional<Stored<'TrxOptions'>, 'voteList'> {}
export interface GasOptions extends Stored<'EthOptions'> {}

/** The part that only one family of chains has. */
export interface ChainOptions extends Partial<Pick<Stored<'Transaction'>, 'eth' | 'bsc' | 'btc' | 'xrp' | 'bnb'>> {
  trx?: TrxOptions | null;
}

/** A record to be, and one that was read: what may be left out is null then. */
export interface Transaction
  extends ChainOptions,
    Optional<Omit<Stored<'Transaction'>, keyof ChainOptions>, 'precision' | 'handOver'> {}

export interface TransactionPage {
  list: Transaction[];
  /** The page to ask for next; it exists while it isn't above `pageCount`. */
  page: number;
  pageCount: number;
}

// --- Transactions, as lists show them ---

export type TransactionTypeName =
  'Transfer' | 'Transfer Asset' | 'Freeze' | 'Unfreeze' | 'Vote' | 'Smart Contract' | 'Rewards Withdraw' | 'Swap' | '';

/** Texts with their units; null for nothing. Each family fills in its own. */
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
  /** The token's id; empty for the chain's own coin. */
  contractAddress: string[];
  /** Addresses, or the names that the wallet knows them by. */
  from: string[];
  to: string[];
  confirmed: boolean;
  status: TransactionStatus;
  swap: Pick<SwapRecord, 'status' | 'base' | 'quote' | 'broadcastId'> | null;
  fees: FeeTexts;
  iconName: string;
  description: string;
  /** Sender and receiver as stored. */
  addresses: [from: string, to: string];
  isSend: boolean;

  /** BNB and XRP. */
  memoCode?: string;

  /** ETH and BSC: what a replacing transfer needs. */
  nonce?: number | null;
  family?: CoinId;
  tokenPrecision?: number;
  rawFee?: { fee: number; gasPrice: number; gasLimit: number };

  /** TRON. */
  smartContract?: (Omit<SmartContractRecord, 'internalTransactions'> & { internalTransactions: unknown[] }) | null;
  freeze?: TrxOptions['freeze'];
  trx?: TrxOptions | null;
}

// --- TRON's resources, votes and staking ---

export interface FreezeRequest {
  /** The owner of the TRX. */
  address: string;
  amount: string;
  resource: Resource;
  /** Another account that gets the resource. */
  delegateTo?: string | null;
  /** Days. */
  duration?: number;
  type?: Operation;
  operation?: Operation;
  /** Local time, DD/MM/YYYY HH:mm:ss. */
  time?: string;
}

export interface VotesRequest {
  address: string;
  /** One-key records: a representative's address to whole votes. */
  votes: Record<string, number>[];
}

export interface WithdrawRequest {
  address: string;
  withdrawAmount: string;
}

/** A frozen amount whose time is over. */
export interface UnfreezeEntry {
  resource: 'BANDWIDTH' | 'ENERGY';
  /** The owner itself, or the account that got the resource. */
  delegateTo: string;
  address: string;
  amount: string;
  /** When it could first be unfrozen, in milliseconds. */
  time: number;
}

export interface StakingRequest {
  address: string;
  /** "1" for TRX, or the ZEL token's address. */
  tokenID: string;
  family?: CoinId;
  amount?: string;
  resource?: Resource;
  /** TRX: the amount is frozen already, and only its vote is missing. */
  isFrozen?: boolean;
  /** Of the address's `StakingInfo`, to withdraw TRX. */
  especificInfo?: { toUnfreezeList: UnfreezeEntry[] };
}

export interface StakingBalanceEntry {
  address: string;
  stakingBalance: string;
}

/** What one address may do with its stake now. Times are milliseconds, 0 for none; amounts in whole tokens. */
export interface StakingInfo {
  /** TRX only. */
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
  /** The staking slice works them out. */
  dailyEarnings: string;
  monthlyEarnings: string;
  yearlyEarnings: string;
  /** TRX: the account votes for the former product's representative. */
  hasCorvaneVotes?: boolean;
  /** TRX: whole ones that are frozen and vote for nobody. */
  frozenWithoutVote?: string;
  especificInfo?: { toUnfreezeList: UnfreezeEntry[] };
  /** ZEL: percent per year, and whether it is another than the contract's own of today. */
  addressApr?: number;
  isOldApr?: boolean;
  delegateToAddress?: string;
}
