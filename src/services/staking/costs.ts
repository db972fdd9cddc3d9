/** What an account needs for each staking operation: so much TRX, or for ZEL so much energy. */
export const TRX_STAKING_MIN_TRX_BALANCE = 0.3;

export const ZEL_STAKING_MIN_TRX_BALANCE = 20;
export const ZEL_STAKING_MIN_ENERGY = 110_000;
export const ZEL_CLAIM_MIN_TRX_BALANCE = 10;
export const ZEL_CLAIM_MIN_ENERGY = 38_500;
export const ZEL_UNFREEZE_MIN_TRX_BALANCE = 10;
export const ZEL_UNFREEZE_MIN_ENERGY = 73_700;
export const ZEL_WITHDRAW_MIN_TRX_BALANCE = 15;
export const ZEL_WITHDRAW_MIN_ENERGY = 57_200;

/** Milliseconds until the staking information service knows of a ZEL operation. */
export const ZEL_OPERATIONS_DELAY = 4000;
