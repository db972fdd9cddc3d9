/**
 * The coins that the wallet knows, with what is fixed of their chains. A new coin begins here; the app's own record of
 * it stands in `src/config/coins.ts`, and the compiler asks for the rest.
 */

interface ChainFacts {
  /** The number under which accounts and assets are stored. As text it is the asset id of the chain's own coin. */
  id: number;
  decimals: number;
  /** Where the wallet's accounts stand in the tree of keys; # is the account's number. */
  path: string;
}

interface AccountChain extends ChainFacts {
  kind: 'tron' | 'xrp' | 'bnb';
}

/** Of Ethereum's kind. */
interface EvmChain extends ChainFacts {
  kind: 'evm';
  chainId: bigint;
}

/** Of Bitcoin's kind: it counts in unspent outputs. */
interface UtxoChain extends ChainFacts {
  kind: 'utxo';
  /** First byte of an older address, for keys and for scripts; first letters of a SegWit one, if the chain has any. */
  addresses: { pubKeyHash: number; scriptHash: number; bech32: string } | 'cashaddr';
  /** Where Taproot isn't in force, anybody could take what such an address gets. */
  hasTaproot: boolean;
  /** Smaller outputs are not relayed. */
  dust: bigint;
  /** In base units for a byte: for less, nodes pass no transfer on. */
  leastByteFee: number;
}

/** In the order in which an address is tried. */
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
    leastByteFee: 1,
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
    leastByteFee: 1,
  },
  DASH: {
    id: 11,
    kind: 'utxo',
    decimals: 8,
    path: "44'/5'/0'/0/#",
    addresses: { pubKeyHash: 0x4c, scriptHash: 0x10, bech32: '' },
    hasTaproot: false,
    dust: 5_460n,
    leastByteFee: 1,
  },
  DOGE: {
    id: 12,
    kind: 'utxo',
    decimals: 8,
    path: "44'/3'/0'/0/#",
    addresses: { pubKeyHash: 0x1e, scriptHash: 0x16, bech32: '' },
    hasTaproot: false,
    dust: 1_000_000n,
    leastByteFee: 100,
  },
  DGB: {
    id: 16,
    kind: 'utxo',
    decimals: 8,
    path: "84'/20'/0'/0/#",
    addresses: { pubKeyHash: 0x1e, scriptHash: 0x3f, bech32: 'dgb' },
    hasTaproot: false,
    dust: 5_460n,
    leastByteFee: 100,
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
    leastByteFee: 1,
  },
  BSC: { id: 26, kind: 'evm', decimals: 18, path: "44'/60'/0'/0/#", chainId: 56n },
} as const satisfies Record<string, AccountChain | EvmChain | UtxoChain>;

type Chains = typeof CHAINS;
export type Ticker = keyof Chains;
export type ChainKind = Chains[Ticker]['kind'];
/** The tickers of one kind, or of some. */
export type TickerOf<Kind extends ChainKind> = {
  [Name in Ticker]: Chains[Name]['kind'] extends Kind ? Name : never;
}[Ticker];
export type CoinId<Kind extends ChainKind = ChainKind> = Chains[TickerOf<Kind>]['id'];

export const TICKERS = Object.keys(CHAINS) as readonly Ticker[];

/** Something of every coin, by its ticker. */
export const byTicker = <Value>(valueFor: (ticker: Ticker) => Value) =>
  Object.fromEntries(TICKERS.map((ticker) => [ticker, valueFor(ticker)])) as Record<Ticker, Value>;

/** The same by its id. */
export const byCoin = <Value>(valueFor: (ticker: Ticker) => Value) =>
  Object.fromEntries(TICKERS.map((ticker) => [CHAINS[ticker].id, valueFor(ticker)])) as Record<CoinId, Value>;

/** Ticker to coin id. */
export const COIN = byTicker((ticker) => CHAINS[ticker].id) as { readonly [Name in Ticker]: Chains[Name]['id'] };

export const tickerOf = (coin: number) => TICKERS.find((ticker) => COIN[ticker] === coin);

/** Fails when there is no such coin. */
export function chainFacts<Id extends CoinId>(coin: Id): Extract<Chains[Ticker], { id: Id }> {
  const ticker = tickerOf(coin);
  if (!ticker) throw new Error('There is no such coin');
  return CHAINS[ticker] as Extract<Chains[Ticker], { id: Id }>;
}

/** Nothing for a number without a coin. */
export function kindOf(coin: number): ChainKind | undefined {
  const ticker = tickerOf(coin);
  return ticker && CHAINS[ticker].kind;
}

/** Whether a coin's chain is of Ethereum's kind. */
export const isEvm = (coin: number): coin is CoinId<'evm'> => kindOf(coin) === 'evm';

/** The wallet makes MNEMONIC, PRIVATEKEY and READONLY accounts; the other values only keep their numbers. */
export const ACCOUNT_TYPE = { MNEMONIC: 0, PRIVATEKEY: 1, LEDGER: 2, TREZOR: 3, SSKEY: 4, READONLY: 5 } as const;
export type AccountType = (typeof ACCOUNT_TYPE)[keyof typeof ACCOUNT_TYPE];

/** Codes of TRON resource requests; VOTES is only a mode of the vote screens. */
export const OPERATION = { FREEZE: 0, UNFREEZE: 1, WITHDRAW: 2, VOTES: 1000 } as const;
export type Operation = (typeof OPERATION)[keyof typeof OPERATION];

export const RESOURCE = { BANDWIDTH: 0, ENERGY: 1 } as const;
export type Resource = (typeof RESOURCE)[keyof typeof RESOURCE];

export const Version = '1.5.20';
