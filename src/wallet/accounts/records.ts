/** The records of the accounts file by their names. Their fields stand in its schema. */
import type { Stored } from './schema';

/** One account of the user; its id is the family and the address, joined by a hyphen. */
export interface Account2 extends Stored<'Account2'> {}
export interface Account extends Stored<'Account'> {}
export interface AssetOptions extends Stored<'AssetOptions'> {}
/** A coin or token. */
export interface Asset extends Stored<'Asset'> {}
/** An address's holding of an asset, in display units; its id is the address and the asset's id, joined by a hyphen. */
export interface Balance extends Stored<'Balance'> {}
/** The TRON resources of an address. */
export interface Freeze extends Stored<'Freeze'> {}
export interface Vote extends Stored<'Vote'> {}
/** The list settings: one record, with the id 1. */
export interface Configs extends Stored<'Configs'> {}
export type BalanceFilter = Configs['filter'];
/** What the portfolio showed for an asset at one moment. */
export interface Snapshot extends Stored<'Snapshot'> {}
/** An order of a card payment. */
export interface SimplexPayments extends Stored<'SimplexPayments'> {}
export interface PaymentAmount extends Stored<'FiatTotalAmount'> {}
