/**
 * The coins that the wallet supports, and the fixed facts of their chains. A new coin starts here. Its app settings go
 * into `src/config/coins.ts`, and the compiler reports what else it needs.
 */

interface ChainFacts {
  /**
   * Number under which accounts and assets are stored. The app calls it `family`. As text, it is also the asset id of
   * the chain's own coin.
   */
  id: number;
  decimals: number;
  /** Derivation path of the wallet's accounts (BIP-32). # stands for the account's index. */
  path: string;
}

interface AccountChain extends ChainFacts {
  kind: 'tron' | 'xrp' | 'bnb';
}

/** A chain that is compatible with Ethereum. */
interface EvmChain extends ChainFacts {
  kind: 'evm';
  chainId: bigint;
}

/** A chain that works like Bitcoin: a balance is the sum of unspent transaction outputs (UTXOs). */
interface UtxoChain extends ChainFacts {
  kind: 'utxo';
  /**
   * Legacy addresses begin with the byte `pubKeyHash` if they pay to a key, and with `scriptHash` if they pay to a
   * script. `bech32` is the prefix of SegWit addresses, or empty if the chain has none. Bitcoin Cash uses the CashAddr
   * format instead.
   */
  addresses: { pubKeyHash: number; scriptHash: number; bech32: string } | 'cashaddr';
  /**
   * Whether the chain enforces Taproot. If it doesn't, anybody can spend the coins at a Taproot address, so the wallet
   * refuses to pay to such an address.
   */
  hasTaproot: boolean;
  /** Nodes don't relay transactions with outputs smaller than this, in base units. */
  dust: bigint;
  /** Lowest fee at which nodes relay a transaction, in base units per byte. */
  minByteFee: number;
}

/**
 * All coins. Their order matters: if an address is valid for several coins, `getFamilyByAddress` returns the first of
 * them.
 */
export const CHAINS = {
  TRX: { id: 1, kind: 'tron', decimals: 6, path: "44'/195'/#'" },
  BTC: {
    id: 2,
    kind: 'utxo',
    decimals: 8,
    path: "84'/0'/0'/0/#",
    addresses: { pubKeyHash: 0x00, scriptHash: 0x05, bech32: 'bc' },
    hasTaproot: true,
    dust: 546n,
    minByteFee: 1,
  },
  ETH: { id: 3, kind: 'evm', decimals: 18, path: "44'/60'/0'/0/#", chainId: 1n },
  XRP: { id: 4, kind: 'xrp', decimals: 6, path: "44'/144'/0'/0/#" },
  LTC: {
    id: 5,
    kind: 'utxo',
    decimals: 8,
    path: "84'/2'/0'/0/#",
    addresses: { pubKeyHash: 0x30, scriptHash: 0x32, bech32: 'ltc' },
    hasTaproot: true,
    dust: 5_460n,
    minByteFee: 1,
  },
  DASH: {
    id: 11,
    kind: 'utxo',
    decimals: 8,
    path: "44'/5'/0'/0/#",
    addresses: { pubKeyHash: 0x4c, scriptHash: 0x10, bech32: '' },
    hasTaproot: false,
    dust: 5_460n,
    minByteFee: 1,
  },
  DOGE: {
    id: 12,
    kind: 'utxo',
    decimals: 8,
    path: "44'/3'/0'/0/#",
    addresses: { pubKeyHash: 0x1e, scriptHash: 0x16, bech32: '' },
    hasTaproot: false,
    dust: 1_000_000n,
    minByteFee: 100,
  },
  DGB: {
    id: 16,
    kind: 'utxo',
    decimals: 8,
    path: "84'/20'/0'/0/#",
    addresses: { pubKeyHash: 0x1e, scriptHash: 0x3f, bech32: 'dgb' },
    hasTaproot: false,
    dust: 5_460n,
    minByteFee: 100,
  },
  BNB: { id: 17, kind: 'bnb', decimals: 8, path: "44'/714'/0'/0/#" },
  BCH: {
    id: 18,
    kind: 'utxo',
    decimals: 8,
    path: "44'/145'/0'/0/#",
    addresses: 'cashaddr',
    hasTaproot: false,
    dust: 546n,
    minByteFee: 1,
  },
  BSC: { id: 26, kind: 'evm', decimals: 18, path: "44'/60'/0'/0/#", chainId: 56n },
} as const satisfies Record<string, AccountChain | EvmChain | UtxoChain>;

type Chains = typeof CHAINS;
export type Ticker = keyof Chains;
export type ChainKind = Chains[Ticker]['kind'];
/** Tickers of the coins whose chain is of the given kind or kinds. */
export type TickerOf<Kind extends ChainKind> = {
  [Name in Ticker]: Chains[Name]['kind'] extends Kind ? Name : never;
}[Ticker];
export type CoinId<Kind extends ChainKind = ChainKind> = Chains[TickerOf<Kind>]['id'];

export const TICKERS = Object.keys(CHAINS) as readonly Ticker[];

/** Creates a record with a value for each coin, keyed by ticker. */
export const byTicker = <Value>(valueFor: (ticker: Ticker) => Value) =>
  Object.fromEntries(TICKERS.map((ticker) => [ticker, valueFor(ticker)])) as Record<Ticker, Value>;

/** Creates a record with a value for each coin, keyed by coin id. */
export const byCoin = <Value>(valueFor: (ticker: Ticker) => Value) =>
  Object.fromEntries(TICKERS.map((ticker) => [CHAINS[ticker].id, valueFor(ticker)])) as Record<CoinId, Value>;

/** Coin ids by ticker. */
export const COIN = byTicker((ticker) => CHAINS[ticker].id) as { readonly [Name in Ticker]: Chains[Name]['id'] };

export const tickerOf = (coin: number) => TICKERS.find((ticker) => COIN[ticker] === coin);

/** Returns the fixed facts of a coin's chain. Throws if there is no such coin. */
export function chainFacts<Id extends CoinId>(coin: Id): Extract<Chains[Ticker], { id: Id }> {
  const ticker = tickerOf(coin);
  if (!ticker) throw new Error('There is no such coin');
  return CHAINS[ticker] as Extract<Chains[Ticker], { id: Id }>;
}

/** Returns the kind of a coin's chain, or undefined if there is no such coin. */
export function kindOf(coin: number): ChainKind | undefined {
  const ticker = tickerOf(coin);
  return ticker && CHAINS[ticker].kind;
}

/** Returns whether a coin's chain is compatible with Ethereum: ETH and BSC. */
export const isEvm = (coin: number): coin is CoinId<'evm'> => kindOf(coin) === 'evm';

/**
 * Types of accounts, by where their keys are. The wallet supports only MNEMONIC, PRIVATEKEY and READONLY. The other
 * types are listed so that nobody uses their numbers for anything else.
 */
export const ACCOUNT_TYPE = { MNEMONIC: 0, PRIVATEKEY: 1, LEDGER: 2, TREZOR: 3, SSKEY: 4, READONLY: 5 } as const;
export type AccountType = (typeof ACCOUNT_TYPE)[keyof typeof ACCOUNT_TYPE];

/**
 * TRON operations: freezing TRX, unfreezing it, and withdrawing the rewards of votes. VOTES is used by the voting
 * screens only and isn't a request to the chain.
 */
export const OPERATION = { FREEZE: 0, UNFREEZE: 1, WITHDRAW: 2, VOTES: 1000 } as const;
export type Operation = (typeof OPERATION)[keyof typeof OPERATION];

export const RESOURCE = { BANDWIDTH: 0, ENERGY: 1 } as const;
export type Resource = (typeof RESOURCE)[keyof typeof RESOURCE];

export const Version = '1.5.20';
