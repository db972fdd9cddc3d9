/** The records of the accounts file, as its readers see them. */
import type { TokenFlags } from '@/utils/assets';

/** One account of the user; its id is the family and the address, joined by a hyphen. */
export interface Account2 {
  id: string;
  address: string;
  name: string;
  alias: string | null;
  /** `ACCOUNT_TYPE`. */
  type: number;
  family: number;
  hide: boolean;
  showOnHome: boolean;
  /** Milliseconds; account lists are ordered by it. */
  createdAt: number;
}

/** Accounts of older versions, whose key was the address alone. */
export type Account = Omit<Account2, 'id'>;

export interface AssetOptions {
  assetID: string;
  key: keyof TokenFlags | null;
  /** JSON. */
  value: string | null;
}

/** A coin or token. */
export interface Asset {
  /** A coin's id as text, or a token's id on its chain; lower case on ETH and BSC. */
  id: string;
  name: string;
  family: number;
  precision: number;
  abbr: string;
  icon: string | null;
  hide: boolean | null;
  /** One of the wallet's own assets, always listed. */
  fixed: boolean | null;
  price: number | null;
  priceChange: number | null;
  currency: string | null;
  canFreeze: boolean;
  canStake: boolean;
  canVotes: boolean;
  hasTokens: boolean;
  hidePortfolio: boolean | null;
  /** The asset's one token-standard flag. */
  readonly options: AssetOptions | null;
  readonly link: readonly Balance[];
  readonly snapshotLink: readonly Snapshot[];
  readonly isTRC20: boolean;
  readonly isERC20: boolean;
  readonly isBEP2: boolean;
  readonly isBEP20: boolean;
}

/** An address's holding of an asset, in display units; its id is the address and the asset's id, joined by a hyphen. */
export interface Balance {
  id: string;
  value: string;
  unconfirmedValue: string | null;
  reservedValue: string | null;
  address: string;
  frozen: string;
  readonly asset: Asset | null;
}

export interface FreezeObject {
  id: string;
  amount: string;
  frozen: string;
  expires: string;
  delegated: string;
}

/** The TRON resources of an address. */
export interface Freeze {
  id: string;
  address: string;
  readonly bandwidth: FreezeObject | null;
  readonly energy: FreezeObject | null;
}

export interface Vote {
  id: string;
  voteAddress: string;
  voteAmount: string;
}

export type BalanceFilter = 'AMOUNT' | 'NAME';

/** The list settings: one record, with the id 1. */
export interface Configs {
  id: number;
  family: number | null;
  selectedAccount: string | null;
  filter: BalanceFilter;
}

/** What the portfolio showed for an asset at one moment. */
export interface Snapshot {
  assetId: string;
  amount: number;
  totalPrice: number;
  updated_at: number;
  price: number;
  currency: string | null;
  readonly asset: Asset | null;
}

export interface PaymentAmount {
  amount: number;
  currency: string;
}

/** An order of a card payment. */
export interface SimplexPayments {
  paymentId: string;
  eventName: string;
  createdAt: string;
  updatedAt: string;
  fiatTotalAmount: PaymentAmount | null;
  cryptoTotalAmount: PaymentAmount | null;
  partnerEndUserId: string;
  destinationWallet: { currency: string; address: string; tag: string } | null;
  timestamp: string;
}
