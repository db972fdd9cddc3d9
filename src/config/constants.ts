/** Constants that the whole wallet shares: limits, fees, and sets of named values. */

/** Base units per coin: sun per TRX, and satoshi per BTC. */
export const ONE_TRX = 1_000_000;
export const ONE_BTC = 100_000_000;

/**
 * The reserve in XRP that the wallet's translated texts name. An account on the XRP Ledger needs less today, so the
 * wallet replaces this number with the current reserve before it shows such a text.
 */
export const XRP_RESERVED_BALANCE = 20;
/** Largest XRP destination tag. */
export const XRP_MAX_TAG = '4294967295';

export const FIRST_PAGE = 1;
export const PAGINATION_LIST_SIZE = 20;
/**
 * Highest number that a transaction row shows for further addresses. The row shows the first address, and the number of
 * the others as "3+".
 */
export const TRANSACTION_LIST_MAX_LABEL = 9;
export const WEEK_IN_MILLISECONDS = 604_800_000;

export const DEFAULT_AMOUNT_VISIBLE = true;
export const DEFAULT_HOME_ORDER_BY = 'RELEVANCE';
export const NO_FAMILY = 0;

/** Duration of a freeze on TRON, in days. */
export const FREEZE_PERIOD = 3;
/** Energy and bandwidth that cover a TRON transaction. An account that has more than this needs no TRX for fees. */
export const ZEL_TX_ENERGY_COST = 20_000;
export const BANDWIDTH_COST = 500;
/** Fee limit of TRON contract calls, in sun. */
export const FEE_LIMIT_TRON = 40_000_000;
/** TRX that an account needs for fees if its energy or bandwidth isn't enough. Also the fee that is shown for TRON. */
export const TRX_TO_BURN = 5;
/** The ZEL staking contract returns this time or a later one if no time is set. In milliseconds since 1970. */
export const MAX_STAKING_TIMESTAMP = 2_000_000_000_000;

export const MIN_TRX_SWAP = 1000;
export const DEFAULT_SPREAD = 0.02;
export const SWAP_MAX_PRECISION = 8;
/** Maximum number of decimals for prices in the display currency. */
export const USDT_PRECISION = 6;

/**
 * When the user returns to the app after at least this time in the background, in milliseconds, the wallet asks for the
 * PIN.
 */
export const ASK_PIN_TIME_LIMIT = 20_000;

/** Maximum number of inputs in a transaction of Bitcoin or a similar coin. */
export const OPTIMIZE_FEE_INPUTS = 1000;
export const GAS_LIMIT_ETH_MIN = 21_000;
export const GAS_LIMIT_ETH_TOKENS_MIN = 60_000;
/** ETH and BSC refuse transactions with a higher gas limit. */
export const GAS_LIMIT_ETH_MAX = 16_777_216;
/** Lowest gas price that users can choose, in gwei. */
export const GAS_PRICE_ETH_MIN = 1;
/**
 * Highest fee that users can choose for Bitcoin and similar coins, in base units per byte. Nodes refuse higher fees as
 * probable mistakes.
 */
export const BYTE_FEE_MAX = 10_000;
/** The fee of a transaction that replaces a pending one must be at least the old fee times this factor. */
export const FEE_REPLACE_MULTIPLIER = 1.15;

/** Modes of the contact form. */
export const ADD = 'ADD';
export const EDIT = 'EDIT';

export const THEMES = { dark: 'DARK', light: 'LIGHT' } as const;
export type ThemeName = (typeof THEMES)[keyof typeof THEMES];

export const FEES_PRIORITY = { LOW: 1, STANDARD: 2, HIGH: 3, CUSTOM: 4 } as const;
export type FeePriority = (typeof FEES_PRIORITY)[keyof typeof FEES_PRIORITY];

/** Reasons why the user should choose a lower fee for a transfer. `DEFAULT` means that there is none. */
export const FEE_GREATER_THAN_AMOUNT = 'feeGreaterThanAmount';
export const AMOUNT_LESS_THAN_ZERO = 'amountLessThanZero';
export const FEE_GREATER_THAN_BALANCE = 'feeGreaterThanBalance';
export const DEFAULT = '';

/** Tabs of the balance screen. */
export const SWIPER_TABS_IDS = { TRANSACTIONS_TAB: 0, TOKENS_TAB: 1, PRICE_TAB: 2, INFO_TAB: 3 } as const;
/** Names of the banners on the home screen, which decide what a tap on a banner opens. */
export const PORTFOLIO_SWIPER = { BUY_CRYPTO: 'buy', STAKING: 'staking' } as const;

export const BANDWIDTH = 'BANDWIDTH';
export const ENERGY = 'ENERGY';

export const SWAP_PROVIDER = { TRX: 'QUILLDEX', BTC: 'BINANCE' } as const;

export const DEFAULT_CURRENCY = 'USD';
export const DEFAULT_CURRENCY_SYMBOL = '$';

export const SYSTEM_CONTENT = '4pKx7QmZt2VbN9sWcR6yLd';

/**
 * Database rows that are deleted together with an account: those whose `column` contains the account's address,
 * followed by `addressComplement`. In `Account2`, the coin's id and a hyphen come before the address.
 */
export const accountSchemasToDelete = [
  { schema: 'Account2', column: 'id', addressComplement: '' },
  { schema: 'Balance', column: 'address', addressComplement: '' },
  { schema: 'Freeze', column: 'id', addressComplement: '' },
  { schema: 'FreezeObject', column: 'id', addressComplement: 'bandwidth' },
  { schema: 'FreezeObject', column: 'id', addressComplement: 'energy' },
] as const;
