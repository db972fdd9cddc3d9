/** The types of the records in the accounts database. Their fields are described in `schema.ts`. */
import type { Stored } from './schema';

/** An account of the user. Its id is the family (the coin's numeric id) and the address, joined by a hyphen. */
export interface Account2 extends Stored<'Account2'> {}
/** A coin or token. */
export interface Asset extends Stored<'Asset'> {}
/**
 * An address's balance of an asset, in coins or tokens, not in base units. Its id is the address and the asset's id,
 * joined by a hyphen.
 */
export interface Balance extends Stored<'Balance'> {}
/** The bandwidth and energy of a TRON address. */
export interface Freeze extends Stored<'Freeze'> {}
export interface Vote extends Stored<'Vote'> {}
/** The selected account, and the order of the balance lists. There is only one record, with the id 1. */
export interface Configs extends Stored<'Configs'> {}
export type BalanceFilter = Configs['filter'];
/** An asset's total amount in all accounts on the home screen, and the value of that amount, at a certain time. */
export interface Snapshot extends Stored<'Snapshot'> {}
/** An order that the user has paid by card. */
export interface SimplexPayments extends Stored<'SimplexPayments'> {}
export interface PaymentAmount extends Stored<'FiatTotalAmount'> {}
