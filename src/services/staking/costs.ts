/** The balance that an account needs for each staking operation. For ZEL, either the TRX or the energy is enough. */
export const TRX_STAKING_MIN_TRX_BALANCE = 0.3;

export const ZEL_STAKING_MIN_TRX_BALANCE = 20;
export const ZEL_STAKING_MIN_ENERGY = 110_000;
export const ZEL_CLAIM_MIN_TRX_BALANCE = 10;
export const ZEL_CLAIM_MIN_ENERGY = 38_500;
export const ZEL_UNFREEZE_MIN_TRX_BALANCE = 10;
export const ZEL_UNFREEZE_MIN_ENERGY = 73_700;
export const ZEL_WITHDRAW_MIN_TRX_BALANCE = 15;
export const ZEL_WITHDRAW_MIN_ENERGY = 57_200;

/** How long the staking information service needs to include a new ZEL operation, in milliseconds. */
export const ZEL_OPERATIONS_DELAY = 4000;
