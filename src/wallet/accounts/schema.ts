/** The record types of the database for accounts, balances, assets and transactions. */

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
  /** The account's type, a value of `ACCOUNT_TYPE`. */
  type: 'int',
  family: only<CoinId>()('int'),
  /** True if the user has hidden the account in the address book. */
  hide: flag(true),
  /** True if the home screen counts the account's balances. */
  showOnHome: flag(false),
  /** Time in milliseconds. All lists of accounts are sorted by it. */
  createdAt: int(LOAD_TIME),
} as const;

const resourceFields = { amount: text('0'), frozen: text('0'), expires: text('0'), delegated: text('0') } as const;

/** Fields of transactions on ETH and BSC. The gas price is in gwei. */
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

/**
 * Returns a function that reads one of an asset's token flags, such as `isTRC20`. An asset stores at most one flag: its
 * name and, as JSON, its value.
 */
const readFlag = (name: keyof TokenFlags) => (asset: Flagged) =>
  asset.options?.key === name && asset.options.value === 'true';

const Schemas = [
  /** Accounts of older versions, whose key was only the address. `Account2` has replaced this type. */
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
      /**
       * When the balance was last read from the chain, in milliseconds. Null for a new account, whose balance of 0 was
       * never read.
       */
      readAt: optional('int'),
      /** The staked ZEL, which isn't included in `value`. Null if it was never read. */
      staked: optional('text'),
      asset: { link: 'Asset' },
    },
  },
  {
    name: 'Asset',
    primaryKey: 'id',
    fields: {
      /** The coin's id as text, or the token's id on its chain. In lower case on ETH and BSC. */
      id: 'text',
      name: 'text',
      family: only<CoinId>()('int'),
      precision: int(6),
      abbr: 'text',
      icon: optional('text', ''),
      /** True if the lists of an account's balances leave out the asset. For the home screen, see `hidePortfolio`. */
      hide: optional('bool', false),
      /** True for the assets that every wallet has. The lists always show them. */
      fixed: optional('bool', false),
      price: optional('double', 0),
      priceChange: optional('double'),
      currency: optional('text', DEFAULT_CURRENCY),
      canFreeze: flag(false),
      canStake: flag(false),
      canVotes: flag(false),
      hasTokens: flag(false),
      /** True if the home screen leaves out the asset. */
      hidePortfolio: optional('bool', true),
      link: { backlinks: 'Balance', of: 'asset' },
      snapshotLink: { backlinks: 'Snapshot', of: 'asset' },
      /** The flag that says which token standard the asset follows. */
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
      /** The value of the flag as JSON. */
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
      /**
       * True if the home screen shows the sum of the stored account balances instead of `amount`, the total from the
       * back end. That is the case if both are equal, or if the sum is more recent.
       */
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
      /** `startedTime` and `finishedTime` are in milliseconds. */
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
      /** A list as JSON. */
      internalTransactions: optional('text'),
      functionCalled: optional('text'),
      params: { list: 'SmartContractParams' },
    },
  },
  { name: 'SmartContractParams', fields: { paramName: 'text', value: 'text' } },
  {
    /**
     * A transaction that was signed by this wallet, with everything that is needed to broadcast it again. The wallet
     * SDK describes the states of such transactions in `wallet-sdk/broadcast.ts`.
     */
    name: 'HandOver',
    fields: {
      /** The address that the transaction is sent from. */
      address: 'text',
      rawTX: 'text',
      signature: 'text',
      /**
       * Asset, amount and receiver as the user confirmed them, by which a repeated payment is recognised. The server's
       * record of the pending transaction replaces the other fields, and may contain the receiver in another form.
       */
      payment: text(''),
      /**
       * True if the network has accepted the transaction, even if it has dropped it since. False if no server has
       * confirmed that the network got it.
       */
      isTaken: flag(false),
      /**
       * True if the user may believe that the payment was never made, and pay again. `Sent` in `wallet-sdk/journal.ts`
       * lists the cases.
       */
      wasUnanswered: flag(false),
      /** True if an exchange broadcasts the transaction instead of this wallet. */
      isEntrusted: flag(false),
      /** True if another transaction replaces this one, so the wallet doesn't broadcast this one any more. */
      isYielding: flag(false),
      /**
       * When the wallet first noticed that the transaction is missing on the network and can't be mined any more, in
       * milliseconds. Null if that hasn't happened.
       */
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
      /**
       * The number of the block. Null while the transaction is pending, and -1 for a failed swap that never appeared on
       * the chain.
       */
      block: optional('int'),
      /** The amount in coins or tokens, not in base units. */
      amount: optional('double'),
      status: only<TransactionStatus>()('int'),
      /** On Bitcoin and similar chains, this field can contain several addresses, separated by commas. */
      toAddress: 'text',
      fromAddress: 'text',
      /** Time in milliseconds. */
      timestamp: 'int',
      confirmations: 'int',
      /** The number of decimals with which `amount` was calculated, if that is known. */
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
      /**
       * Everything that is needed to broadcast the transaction again. Only for transactions sent from this wallet, and
       * only until the history shows them as mined.
       */
      handOver: { link: 'HandOver' },
    },
  },
  /**
   * Marks a transfer of 0 tokens that was really sent from this wallet. The history hides all other transfers of 0
   * tokens. Attackers make them to put an address into the history that looks like one the user knows, so that the user
   * copies it and sends money there.
   */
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

/** Maps the name of each record type of this database to the type of its records. */
export interface AccountsSchema extends Records<typeof Schemas> {}
/** The type of a record that is read from this database. */
export type Stored<Name extends keyof AccountsSchema> = AccountsSchema[Name];

export const accountsDatabase = {
  Schemas,
  SchemaRef: 'Account2',
  path: 'Realm.accounts2',
  schemaVersion: 111,
} satisfies DatabaseDescriptor<typeof Schemas>;
