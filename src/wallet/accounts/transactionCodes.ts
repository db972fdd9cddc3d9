/** The numeric codes for types and states in stored transactions. */

export const TransactionType = {
  TRANSFER: 1,
  TRANSFER_ASSSET: 2,
  VOTE: 4,
  SWAP: 8,
  FREEZE: 11,
  UNFREEZE: 12,
  REWARDS_WITHDRAW: 13,
  SMART_CONTRACT: 31,
  /** A swap of RUX for ZEL with the swap contract on TRON. */
  SWAP_SPECIAL: 201,
} as const;
export type TransactionType = (typeof TransactionType)[keyof typeof TransactionType];

export const TransactionStatus = { SUCCEED: 1, UNCONFIRMED: 2, FAILED: 3 } as const;
export type TransactionStatus = (typeof TransactionStatus)[keyof typeof TransactionStatus];

export const SwapStatus = { SUCCEED: 1, RUNNING: 2, FAILED: 3 } as const;
export type SwapStatus = (typeof SwapStatus)[keyof typeof SwapStatus];

/** The kinds of TRON resources. Each number is one higher than in the wallet SDK's `RESOURCE`. */
export const FreezeResourceType = { BANDWITH: 1, ENERGY: 2 } as const;
export type FreezeResourceType = (typeof FreezeResourceType)[keyof typeof FreezeResourceType];
