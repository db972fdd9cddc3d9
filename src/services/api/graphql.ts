/**
 * The queries to the wallet maker's GraphQL back ends. The result is in the answer's `data`, in a field with the name
 * of the operation. Deposit addresses and fee estimates are queried in wallet/swapBackEnd.ts.
 */
import type { SdkTransaction } from '@wallet-sdk';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { type SettingName, setting } from '@/config/settings';
import { runGraphql } from '@/utils/graphql';
import { buildNetworkObject, type PortfolioNetwork } from './networks';

/**
 * Values for a query's `$` parameters, by name. Each key has to match a parameter that the query's
 * text declares.
 */
type Variables = Record<string, unknown>;

/**
 * Binds a query function to one back end. The endpoint is given as the name of a setting, and
 * `setting` is called for each query instead of once when the module loads, so no URL is kept
 * here. `Data` only describes the expected answer for the compiler. Nothing in this function
 * checks that the answer has that shape, which is why most fields in the types below are optional.
 */
const on =
  (endpoint: SettingName) =>
  <Data = Record<string, unknown>>(query: string, variables?: Variables) =>
    runGraphql<Data>(setting(endpoint), query, variables);

const onSwap = on('SWAP_GRAPHQL');
const onWalletDatabase = on('CORVANE_DB_GRAPHQL');
const onCurrencies = on('CURRENCIES_GRAPHQL');
const onFeed = on('TWEETS_GRAPHQL');

// --- Swap ---

/**
 * A signed transfer of a swap: either the deposit or the separate payment of the fee. For a swap without a separate fee
 * payment, the back end expects these fields with empty values.
 */
export type SwapPayload = Readonly<Record<keyof SdkTransaction, unknown>>;

/**
 * What a caller supplies for a swap, as one flat object. `submitSwap` regroups some of it: the
 * four fields about the device and the app become one nested object, and both payloads get other
 * keys. The remaining fields are sent under the names they have here, so renaming one of them also
 * means changing the mutation.
 */
export interface RunSwapInput {
  quoteAddress: string;
  base: string;
  quote: string;
  baseTokenId: string;
  quoteTokenId: string;
  baseFamily: string;
  quoteFamily: string;
  baseAddress: string;
  deviceId: string;
  device: string;
  appVersion: string;
  coreVersion: string;
  os: string;
  /** The signed transfer to the deposit address. */
  txPayload: SwapPayload;
  /** The signed transfer of the fee, if there is one. */
  feeTxPayload: SwapPayload;
  quoteTag: string;
}

/**
 * Renames the fields of a signed transfer to the capitalised keys of the back end's input type.
 * The fields are listed one by one, so a property that isn't named here is not sent. A new field
 * has to be added both to the parameter and to the result.
 */
const toWire = ({ address, coin, txID, rawTX, signature, specific, result, resultMessage }: SwapPayload) => ({
  Address: address,
  Coin: coin,
  TxID: txID,
  RawTX: rawTX,
  Signature: signature,
  Specific: specific,
  Result: result,
  ResultMessage: resultMessage,
});

/**
 * Takes out the fields that need another shape and passes the others on through `rest`. A field
 * that is added to `RunSwapInput` therefore lands in the variables by itself, but it has no effect
 * until the mutation's text declares it and hands it to `runSwap`.
 */
export function submitSwap({ device, appVersion, coreVersion, os, txPayload, feeTxPayload, ...rest }: RunSwapInput) {
  return onSwap<{ runSwap?: { executionId?: string; hash?: string; ruxFeeHash?: string; broadcastId?: string } }>(
    `mutation runSwap($quoteAddress: String!, $base: String!, $quote: String!, $baseTokenId: String,
      $quoteTokenId: String, $baseFamily: String, $quoteFamily: String, $baseAddress: String!, $deviceId: String!,
      $sourceProfile: SourceProfileInput, $txPayload: TxPayloadInput, $feeTxPayload: TxPayloadInput, $quoteTag: String) {
      runSwap(quoteAddress: $quoteAddress, base: $base, quote: $quote, baseTokenId: $baseTokenId,
        quoteTokenId: $quoteTokenId, baseFamily: $baseFamily, quoteFamily: $quoteFamily, deviceId: $deviceId,
        baseAddress: $baseAddress, sourceProfile: $sourceProfile, txPayload: $txPayload, feeTxPayload: $feeTxPayload,
        quoteTag: $quoteTag) { executionId hash ruxFeeHash broadcastId }
    }`,
    {
      ...rest,
      sourceProfile: { device, appVersion, coreVersion, os },
      txPayload: toWire(txPayload),
      feeTxPayload: toWire(feeTxPayload),
    },
  );
}

/** @public */
export const getOrderByHash = (hash: string) =>
  onSwap('query getOrder($hash: String!) { orders(hash: $hash) { executionId error { error cause } status } }', {
    hash,
  });

// --- Prices ---

export interface PricePoint {
  time: number;
  open: number;
  close: number;
  high: number;
  low: number;
  volume: number;
}

/**
 * The points are in `data.history`, after the field that is queried. The name behind `query` is
 * only a label for the operation. `history` can be missing or null, so callers need a fallback.
 */
export const fetchPriceHistory = (network: string, id: string, range: string) =>
  onCurrencies<{ history?: PricePoint[] | null }>(
    `query FechPriceHistory($network: String!, $id: String!, $range: String!) {
      history(network: $network, id: $id, range: $range) { time open close high low volume }
    }`,
    { network, id, range },
  );

/**
 * One request covers every combination: each coin in the answer carries a list of currencies, and
 * each of those its own price and changes by range. No `Data` type is given, so callers get
 * unknown values and have to check them before use.
 */
export const fetchTokensPriceInCurrency = (coins: string[], currencies: string[]) =>
  onCurrencies(
    `query fetchTokensPriceInCurrency($coins: [String!]!, $currencies: [String!]!) {
      prices(coins: $coins, currencies: $currencies) {
        coin currencies { coin price changes { range percent price } } timestamp
      }
    }`,
    { coins, currencies },
  );

/**
 * Asks the wallet database, unlike the two queries above, and takes a single coin. The entries are
 * typed as unknown because their fields aren't read here.
 */
export const fetchPriceByCurrencies = (coin: string, currencies: string[]) =>
  onWalletDatabase<{ coinPrices?: unknown[] }>(
    `query FetchPriceByCurrency($coin: String!, $currencies: [String]!) {
      coinPrices(coin: $coin, currencies: $currencies) { name price coin volume_24h market_cap circulating_supply }
    }`,
    { coin, currencies },
  );

/**
 * The part of a `tokensDB` entry that the wallet reads; the query below also asks for older prices
 * and prices in TRX. `tokenID` and `priceV2` can be null, and `fetchAllPrices` in tronMarket.ts
 * skips such entries. Prices can arrive as strings, so they need a conversion before any
 * arithmetic.
 */
export interface TokenPrice {
  tokenID?: string | null;
  decimals: number;
  priceV2?: { priceNow: string | number; priceChange: string | number | null } | null;
}

export const fetchPricesToPortfolio = () =>
  onWalletDatabase<{ tokensDB?: TokenPrice[] }>(
    `query FetchTokenPrices {
      tokensDB {
        tokenID decimals priceV2 { priceThen priceNow priceChange priceTrxThen priceTrxNow priceTrxChange }
      }
    }`,
  );

// --- Tokens and portfolios ---

export const fetchTokenDetail = (tokenID: string) =>
  onWalletDatabase<{ tokensDB?: unknown[] }>(
    `query TokensDB($tokenID: String!) {
      tokensDB(tokenID: $tokenID) { tokenID symbol tokenType decimals prices { priceNow } }
    }`,
    { tokenID },
  );

/**
 * The id travels as a string, even though ids of TRC10 tokens consist of digits.
 */
export const fetchAssetInfo = (assetId: string) =>
  onWalletDatabase(
    `query AssetInfo($assetId: String!) {
      assetInfo(assetId: $assetId) { ownerAddress name abbr startTime endTime description url id price precision }
    }`,
    { assetId },
  );

/**
 * Shared by both portfolio queries. `fields` is pasted into the query's text, so it must be a
 * constant from this file and never a value from outside; networks and addresses go through the
 * variables instead. `snapshot` and `fields` belong together: the callers select `snapshot { … }`
 * with true and `data { … }` with false.
 */
const askPortfolio = (network: PortfolioNetwork[], snapshot: boolean, fields: string) =>
  onWalletDatabase(
    `query FechPortfolioQuery($network: [Network]!, $snapshot: Boolean!) {
      portfolio(network: $network, snapshot: $snapshot) { id name ${fields} }
    }`,
    { network, snapshot },
  );

/** @public */
export const fetchPortfolio = (assets: Parameters<typeof buildNetworkObject>[0]) =>
  askPortfolio(
    buildNetworkObject(assets),
    true,
    'snapshot { id amount totalFrozen precision priceUsd totalUsd timeStamp }',
  );

/** @public */
export const fetchAllBalancesByFamily = (network: PortfolioNetwork) =>
  askPortfolio([network], false, 'data { address balances { id amount totalFrozen precision } }');

// --- TRON transactions ---

const OUTCOME = `
  votesList { voteAddress voteCount }
  transactionInfo {
    receipt { originEnergyUsage energyUsageTotal netFee result } fee blockNumber blockTimeStamp contractAddress
  }
  internalTransactions { transferToAddress callValueInfo { callValue } note callerAddress hash }
  invokeDetails { contract timestamp name result { key value } }`;

/**
 * Fields for lists of transactions. Only this selection asks for `swap`.
 */
const LIST_FIELDS = `
  swap { isSwap status error { cause error } }
  ownerAddress toAddress contractType hash amount block { number } assetId precision assetName contractAddress time
  frozenBalance frozenDuration exchangeId expected ${OUTCOME}`;

/**
 * Fields for a single transaction. Compared with the list, it adds `witnessId`, `createdAt`,
 * `resource` and `quant`, and leaves out `swap`. Code that handles both kinds of answers can't
 * rely on these fields.
 */
const DETAIL_FIELDS = `
  ownerAddress toAddress contractType hash amount block { number witnessId } assetId createdAt precision assetName
  contractAddress time resource frozenBalance frozenDuration exchangeId quant expected ${OUTCOME}`;

/**
 * The filters that `transactions` accepts, with their GraphQL types. This table is used twice:
 * `fetchTransactions` reads it at run time to declare the variables, and `TransactionFilter` is
 * derived from it. `as const` keeps the literal types that the derivation needs. A new filter
 * takes one more line here.
 */
const FILTERS = {
  address: 'String',
  ownerAddress: 'String',
  toAddress: 'String',
  assetId: 'String',
  limit: 'Int',
  skip: 'Int',
  contractType: 'Int',
  applyPrecision: 'Boolean',
} as const;

/**
 * Maps the GraphQL type names in `FILTERS` to TypeScript types. A new type name there needs an
 * entry here, or `TransactionFilter` no longer compiles.
 */
interface Types {
  String: string;
  Int: number;
  Boolean: boolean;
}

/**
 * Looks up each filter's type in two steps: `limit` is 'Int' in `FILTERS`, and `Int` is number in
 * `Types`, so `limit` is an optional number.
 */
export type TransactionFilter = { [Name in keyof typeof FILTERS]?: Types[(typeof FILTERS)[Name]] };

/**
 * Names just the fields with a known type. Others can be read too, but as unknown.
 */
export interface TronTransaction extends Record<string, unknown> {
  contractType?: number;
  time?: number | string;
}

/**
 * Fetches transactions. The filter's values are sent as variables and never become part of the query. Otherwise a
 * manipulated value could change what the query does.
 */
export function fetchTransactions(filter: TransactionFilter) {
  // Unlike the values, the names do become part of the query. The cast doesn't check them, so the
  // object's keys have to be ones that `FILTERS` contains. At least one is needed, since GraphQL
  // doesn't allow empty parentheses.
  const names = Object.keys(filter) as (keyof TransactionFilter)[];
  // For `{ address, limit: 10 }` this gives `$address: String, $limit: Int`, and the next line
  // gives `address: $address, limit: $limit`.
  const variables = names.map((name) => `$${name}: ${FILTERS[name]}`).join(', ');
  const parameters = names.map((name) => `${name}: $${name}`).join(', ');
  return onWalletDatabase<{ transactions?: TronTransaction[] | null }>(
    `query (${variables}) { transactions(${parameters}) { ${LIST_FIELDS} } }`,
    filter,
  );
}

/**
 * The fixed type 44 is the one that tronHistory.ts calls 'Exchange'. The selection leaves out
 * `contractType`, so a name can't be looked up from these answers.
 */
export const fetchExchangeTransactions = (exchangeId: number, limit: number) =>
  onWalletDatabase<{ transactions?: TronTransaction[] | null }>(
    `query FindTransactionsExchange($exchangeId: Int!, $limit: Int) {
      transactions(exchangeId: $exchangeId, limit: $limit, contractType: 44) {
        ownerAddress hash exchangeId quant expected assetId createdAt precision assetName time
      }
    }`,
    { exchangeId, limit },
  );

/**
 * With `onlyConfirmation`, the query selects nothing but `ret` and ignores the `applyPrecision`
 * argument. The full query doesn't select `ret`, so `ret` can only be present in the short answer,
 * although the type allows it in both.
 */
export function fetchTransactionHash(hash: string, onlyConfirmation = false, applyPrecision = true) {
  type Answer = { transaction?: (TronTransaction & { ret?: { contractRet?: string }[] }) | null };
  return onlyConfirmation
    ? onWalletDatabase<Answer>(
        `query FindTransactionByParams($hash: String!) {
          transaction(hash: $hash, applyPrecision: true, useGrpc: true) { ret { contractRet } }
        }`,
        { hash },
      )
    : onWalletDatabase<Answer>(
        `query FindTransactionByParams($hash: String!, $applyPrecision: Boolean) {
          transaction(hash: $hash, applyPrecision: $applyPrecision) { ${DETAIL_FIELDS} }
        }`,
        { hash, applyPrecision },
      );
}

// --- Social feed ---

export const fetchTweetsFeed = (skip = 0, limit = PAGINATION_LIST_SIZE) =>
  onFeed(
    `query fetchTweetsFeed($skip: Int, $limit: Int) {
      tweets(skip: $skip, limit: $limit) { preview { url image } user { name profile } createdAt tweetId text }
    }`,
    { skip, limit },
  );
