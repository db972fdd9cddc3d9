/** The file of accounts, balances, assets and transactions. */

import { COIN, type CoinId } from '@wallet-sdk/coins';
import { DEFAULT_CURRENCY } from '@/config/constants';
import {
  type DatabaseDescriptor,
  double,
  flag,
  int,
  only,
  optional,
  type Records,
  type RecordType,
  text,
} from '@/platform/database';
import type { TokenFlags } from '@/utils/assets';
import type { FreezeResourceType, SwapStatus, TransactionStatus, TransactionType } from './transactionCodes';

const LOAD_TIME = Date.now();

const accountFields = {
  address: 'text',
  name: 'text',
  alias: optional('text', ''),
  /** `ACCOUNT_TYPE`. */
  type: 'int',
  family: only<CoinId>()('int'),
  hide: flag(true),
  showOnHome: flag(false),
  /** Milliseconds; account lists are ordered by it. */
  createdAt: int(LOAD_TIME),
} as const;

const resourceFields = { amount: text('0'), frozen: text('0'), expires: text('0'), delegated: text('0') } as const;

/** ETH and BSC; the gas price is in gwei. */
const gasFields = {
  nonce: optional('int'),
  gasLimit: optional('int'),
  gasUsed: optional('int'),
  gasPrice: optional('double'),
  fee: optional('double'),
} as const;

interface Flagged {
  options: { key: string | null; value: string | null } | null;
}

/** An asset carries at most one flag: its name and, as JSON, its value. */
const readFlag = (name: keyof TokenFlags) => (asset: Flagged) =>
  asset.options?.key === name && asset.options.value === 'true';

const Schemas = [
  /** Accounts of older versions, whose key was the address alone. */
  { name: 'Account', primaryKey: 'address', fields: accountFields },
  { name: 'Account2', primaryKey: 'id', fields: { id: 'text', ...accountFields } },
  {
    name: 'Balance',
    primaryKey: 'id',
    fields: {
      id: 'text',
      value: text('0'),
      unconfirmedValue: optional('text', '0'),
      reservedValue: optional('text', '0'),
      address: text(''),
      frozen: text('0'),
      /** When it was last read, in milliseconds. A new account's zero was never read. */
      readAt: optional('int'),
      /** ZEL that is staked beside it; null while that was never read. */
      staked: optional('text'),
      asset: { link: 'Asset' },
    },
  },
  {
    name: 'Asset',
    primaryKey: 'id',
    fields: {
      /** A coin's id as text, or a token's id on its chain; lower case on ETH and BSC. */
      id: 'text',
      name: 'text',
      family: only<CoinId>()('int'),
      precision: int(6),
      abbr: 'text',
      icon: optional('text', ''),
      hide: optional('bool', false),
      /** One of the wallet's own assets, always listed. */
      fixed: optional('bool', false),
      price: optional('double', 0),
      priceChange: optional('double'),
      currency: optional('text', DEFAULT_CURRENCY),
      canFreeze: flag(false),
      canStake: flag(false),
      canVotes: flag(false),
      hasTokens: flag(false),
      hidePortfolio: optional('bool', true),
      link: { backlinks: 'Balance', of: 'asset' },
      snapshotLink: { backlinks: 'Snapshot', of: 'asset' },
      /** The asset's one token-standard flag. */
      options: { link: 'AssetOptions' },
    },
    accessors: {
      isTRC20: readFlag('isTRC20'),
      isERC20: readFlag('isERC20'),
      isBEP2: readFlag('isBEP2'),
      isBEP20: readFlag('isBEP20'),
    },
  },
  {
    name: 'Freeze',
    primaryKey: 'id',
    fields: { id: 'text', address: 'text', bandwidth: { link: 'FreezeObject' }, energy: { link: 'FreezeObject' } },
  },
  { name: 'FreezeObject', primaryKey: 'id', fields: { id: 'text', ...resourceFields } },
  { name: 'Vote', primaryKey: 'id', fields: { id: 'text', voteAddress: 'text', voteAmount: text('0') } },
  {
    name: 'AssetOptions',
    primaryKey: 'assetID',
    fields: {
      assetID: 'text',
      key: only<keyof TokenFlags>()(optional('text')),
      /** JSON. */
      value: optional('text'),
    },
  },
  {
    name: 'Configs',
    primaryKey: 'id',
    fields: {
      id: 'int',
      family: only<CoinId>()(optional('int', COIN.TRX)),
      selectedAccount: optional('text', ''),
      filter: only<'AMOUNT' | 'NAME'>()(text('AMOUNT')),
    },
  },
  {
    name: 'Snapshot',
    fields: {
      assetId: 'text',
      amount: double(0),
      totalPrice: double(0),
      updated_at: int(LOAD_TIME),
      price: double(0),
      currency: optional('text', ''),
      /** The stored balances of the accounts are known to make up what there is: they count, not this amount. */
      isSum: flag(false),
      asset: { link: 'Asset' },
    },
  },
  {
    name: 'TrxOptions',
    fields: {
      bandwidth: optional('int'),
      energyUsed: optional('int'),
      trxBurned: optional('double'),
      voteList: { list: 'VotesTxObject' },
      freeze: { link: 'TxFreezeObject' },
    },
  },
  { name: 'VotesTxObject', fields: { voteAddress: 'text', amount: 'int' } },
  {
    name: 'TxFreezeObject',
    fields: { days: optional('int'), resourceType: only<FreezeResourceType>()('int') },
  },
  { name: 'EthOptions', fields: gasFields },
  { name: 'BtcOptions', fields: { fee: optional('double') } },
  { name: 'XrpOptions', fields: { type: optional('text'), tag: optional('text'), fee: optional('double') } },
  {
    name: 'BnbOptions',
    fields: { type: optional('text'), memo: optional('text'), fees: optional('double'), code: optional('int') },
  },
  { name: 'BscOptions', fields: gasFields },
  {
    name: 'Swap',
    fields: {
      /** Milliseconds. */
      startedTime: 'int',
      finishedTime: optional('int'),
      status: only<SwapStatus>()('int'),
      base: 'text',
      quote: 'text',
      broadcastId: optional('text'),
    },
  },
  {
    name: 'SmartContract',
    fields: {
      result: optional('text'),
      /** JSON of a list. */
      internalTransactions: optional('text'),
      functionCalled: optional('text'),
      params: { list: 'SmartContractParams' },
    },
  },
  { name: 'SmartContractParams', fields: { paramName: 'text', value: 'text' } },
  {
    /** What was signed, for as long as the network may have to be given it once more. */
    name: 'HandOver',
    fields: {
      /** Whose it is. */
      address: 'text',
      rawTX: 'text',
      signature: 'text',
      /** The network has it, or had it once. Until then nobody knows. */
      isTaken: flag(false),
      /** Nobody answered for it at first, and its user was told so. */
      wasUnanswered: flag(false),
      /** An exchange hands it over, never this wallet. */
      isEntrusted: flag(false),
      /** Another one has taken its place: nobody hands it over any more. */
      isYielding: flag(false),
      /** Its time was over by then, in milliseconds, and nobody knew it. */
      missedAt: optional('int'),
    },
  },
  {
    name: 'Transaction',
    primaryKey: 'hash',
    fields: {
      hash: 'text',
      assetId: 'text',
      assetName: 'text',
      type: only<TransactionType>()('int'),
      /** Null while pending; -1 for a swap that never came. */
      block: optional('int'),
      /** Display units. */
      amount: optional('double'),
      status: only<TransactionStatus>()('int'),
      /** UTXO chains: several, separated by commas. */
      toAddress: 'text',
      fromAddress: 'text',
      /** Milliseconds. */
      timestamp: 'int',
      confirmations: 'int',
      /** The decimals that the amount was counted with, when they are known. */
      precision: optional('int'),
      smartContract: { link: 'SmartContract' },
      family: only<CoinId>()('int'),
      swap: { link: 'Swap' },
      btc: { link: 'BtcOptions' },
      eth: { link: 'EthOptions' },
      trx: { link: 'TrxOptions' },
      xrp: { link: 'XrpOptions' },
      bnb: { link: 'BnbOptions' },
      bsc: { link: 'BscOptions' },
      /** Of this wallet's own, until the history shows them in a block. */
      handOver: { link: 'HandOver' },
    },
  },
  /** Of 0 tokens, and handed over by this wallet: others of their kind are fakes. */
  { name: 'OwnEmptyTransfer', primaryKey: 'hash', fields: { hash: 'text' } },
  {
    name: 'SimplexPayments',
    primaryKey: 'paymentId',
    fields: {
      paymentId: 'text',
      eventName: 'text',
      createdAt: 'text',
      updatedAt: 'text',
      fiatTotalAmount: { link: 'FiatTotalAmount' },
      cryptoTotalAmount: { link: 'CryptoTotalAmount' },
      partnerEndUserId: 'text',
      destinationWallet: { link: 'DestinationWallet' },
      timestamp: 'text',
    },
  },
  { name: 'FiatTotalAmount', fields: { amount: 'double', currency: 'text' } },
  { name: 'CryptoTotalAmount', fields: { amount: 'double', currency: 'text' } },
  { name: 'DestinationWallet', fields: { currency: 'text', address: 'text', tag: 'text' } },
] as const satisfies readonly RecordType[];

/** A record of the file, as its readers see it. */
export type Stored<Name extends keyof Records<typeof Schemas>> = Records<typeof Schemas>[Name];

export const accountsDatabase: DatabaseDescriptor = {
  Schemas,
  SchemaRef: 'Account2',
  path: 'Realm.accounts2',
  schemaVersion: 111,
};
