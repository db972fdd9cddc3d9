/** Numbers, limits and small code tables that the whole wallet shares. */

/** Sun per TRX and satoshi per BTC. */
export const ONE_TRX = 1_000_000;
export const ONE_BTC = 100_000_000;

/** The most that the XRP Ledger ever asked of an account for its opening. What it asks today, its nodes tell. */
export const XRP_RESERVED_BALANCE = 20;
/** Largest XRP destination tag. */
export const XRP_MAX_TAG = '4294967295';

export const FIRST_PAGE = 1;
export const PAGINATION_LIST_SIZE = 20;
/** Cap of the count of further addresses behind an address of a transaction row. */
export const TRANSACTION_LIST_MAX_LABEL = 9;
export const WEEK_IN_MILLISECONDS = 604_800_000;

export const DEFAULT_AMOUNT_VISIBLE = true;
export const DEFAULT_HOME_ORDER_BY = 'RELEVANCE';
export const NO_FAMILY = 0;

/** Days of a TRON freeze. */
export const FREEZE_PERIOD = 3;
/** Energy and bandwidth above which a TRON transfer needs no TRX for fees. */
export const ZEL_TX_ENERGY_COST = 20_000;
export const BANDWIDTH_COST = 500;
/** Fee limit of TRON contract calls, in sun. */
export const FEE_LIMIT_TRON = 40_000_000;
/** TRX that must remain when resources are short; also the TRON fee shown. */
export const TRX_TO_BURN = 5;
/** ZEL staking times not below it mean "not set". */
export const MAX_STAKING_TIMESTAMP = 2_000_000_000_000;

export const MIN_TRX_SWAP = 1000;
export const DEFAULT_SPREAD = 0.02;
export const SWAP_MAX_PRECISION = 8;
/** Decimals of fiat totals. */
export const USDT_PRECISION = 6;

/** Milliseconds in the background after which the PIN is asked on return. */
export const ASK_PIN_TIME_LIMIT = 20_000;

/** Most inputs of a UTXO transfer. */
export const OPTIMIZE_FEE_INPUTS = 1000;
export const GAS_LIMIT_ETH_MIN = 21_000;
export const GAS_LIMIT_ETH_TOKENS_MIN = 60_000;
/** More than this the networks give no transaction. */
export const GAS_LIMIT_ETH_MAX = 16_777_216;
/** Gwei. */
export const GAS_PRICE_ETH_MIN = 1;
/** Base units for a byte, on chains that count bytes: more their nodes take for a mistake. */
export const BYTE_FEE_MAX = 10_000;
/** A replacing transfer pays at least the old fee times this. */
export const FEE_REPLACE_MULTIPLIER = 1.15;

/** Modes of the contact form. */
export const ADD = 'ADD';
export const EDIT = 'EDIT';

export const THEMES = { dark: 'DARK', light: 'LIGHT' } as const;
export type ThemeName = (typeof THEMES)[keyof typeof THEMES];

export const FEES_PRIORITY = { LOW: 1, STANDARD: 2, HIGH: 3, CUSTOM: 4 } as const;
export type FeePriority = (typeof FEES_PRIORITY)[keyof typeof FEES_PRIORITY];

/** Answers of the check before a transfer; DEFAULT means that it may go out. */
export const FEE_GREATER_THAN_AMOUNT = 'feeGreaterThanAmount';
export const AMOUNT_LESS_THAN_ZERO = 'amountLessThanZero';
export const FEE_GREATER_THAN_BALANCE = 'feeGreaterThanBalance';
export const DEFAULT = '';

/** Tabs of the balance screen. */
export const SWIPER_TABS_IDS = { TRANSACTIONS_TAB: 0, TOKENS_TAB: 1, PRICE_TAB: 2, INFO_TAB: 3 } as const;
/** Actions of the home banners. */
export const PORTFOLIO_SWIPER = { BUY_CRYPTO: 'buy', STAKING: 'staking' } as const;

export const BANDWIDTH = 'BANDWIDTH';
export const ENERGY = 'ENERGY';

export const SWAP_PROVIDER = { TRX: 'QUILLDEX', BTC: 'BINANCE' } as const;

export const DEFAULT_CURRENCY = 'USD';
export const DEFAULT_CURRENCY_SYMBOL = '$';

export const SYSTEM_CONTENT = '4pKx7QmZt2VbN9sWcR6yLd';

/** Rows that go with an account: those whose column equals its address with the complement behind it. */
export const accountSchemasToDelete = [
  { schema: 'Account2', column: 'id', addressComplement: '' },
  { schema: 'Balance', column: 'address', addressComplement: '' },
  { schema: 'Freeze', column: 'id', addressComplement: '' },
  { schema: 'FreezeObject', column: 'id', addressComplement: 'bandwidth' },
  { schema: 'FreezeObject', column: 'id', addressComplement: 'energy' },
] as const;
