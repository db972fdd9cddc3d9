/** The file of accounts, balances, assets and transactions. */

import { COIN } from '@wallet-sdk/coins';
import { DEFAULT_CURRENCY } from '@/config/constants';
import type { DatabaseDescriptor, RecordType } from '@/platform/database';
import type { TokenFlags } from '@/utils/assets';
import type { Asset } from './records';

const LOAD_TIME = Date.now();

const text = (value: string) => ({ type: 'text', default: value }) as const;
const optionalText = (value?: string) => ({ type: 'text', optional: true, default: value }) as const;
const int = (value: number) => ({ type: 'int', default: value }) as const;
const optionalInt = { type: 'int', optional: true } as const;
const double = (value: number) => ({ type: 'double', default: value }) as const;
const optionalDouble = { type: 'double', optional: true } as const;
const flag = (value: boolean) => ({ type: 'bool', default: value }) as const;
const optionalFlag = (value: boolean) => ({ type: 'bool', optional: true, default: value }) as const;

const accountFields = {
  address: 'text',
  name: 'text',
  alias: optionalText(''),
  type: 'int',
  family: 'int',
  hide: flag(true),
  showOnHome: flag(false),
  createdAt: int(LOAD_TIME),
} as const;

const resourceFields = { amount: text('0'), frozen: text('0'), expires: text('0'), delegated: text('0') } as const;

const gasFields = {
  nonce: optionalInt,
  gasLimit: optionalInt,
  gasUsed: optionalInt,
  gasPrice: optionalDouble,
  fee: optionalDouble,
} as const;

/** An asset carries at most one flag: its name and, as JSON, its value. */
const readFlag = (name: keyof TokenFlags) => (asset: Asset) =>
  asset.options?.key === name && asset.options.value === 'true';

const Schemas: readonly RecordType[] = [
  { name: 'Account', primaryKey: 'address', fields: accountFields },
  { name: 'Account2', primaryKey: 'id', fields: { id: 'text', ...accountFields } },
  {
    name: 'Balance',
    primaryKey: 'id',
    fields: {
      id: 'text',
      value: text('0'),
      unconfirmedValue: optionalText('0'),
      reservedValue: optionalText('0'),
      address: text(''),
      frozen: text('0'),
      asset: { link: 'Asset' },
    },
  },
  {
    name: 'Asset',
    primaryKey: 'id',
    fields: {
      id: 'text',
      name: 'text',
      family: 'int',
      precision: int(6),
      abbr: 'text',
      icon: optionalText(''),
      hide: optionalFlag(false),
      fixed: optionalFlag(false),
      price: { type: 'double', optional: true, default: 0 },
      priceChange: optionalDouble,
      currency: optionalText(DEFAULT_CURRENCY),
      canFreeze: flag(false),
      canStake: flag(false),
      canVotes: flag(false),
      hasTokens: flag(false),
      hidePortfolio: optionalFlag(true),
      link: { backlinks: 'Balance', of: 'asset' },
      snapshotLink: { backlinks: 'Snapshot', of: 'asset' },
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
    fields: { assetID: 'text', key: optionalText(), value: optionalText() },
  },
  {
    name: 'Configs',
    primaryKey: 'id',
    fields: {
      id: 'int',
      family: { type: 'int', optional: true, default: COIN.TRX },
      selectedAccount: optionalText(''),
      filter: text('AMOUNT'),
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
      currency: optionalText(''),
      asset: { link: 'Asset' },
    },
  },
  {
    name: 'TrxOptions',
    fields: {
      bandwidth: optionalInt,
      energyUsed: optionalInt,
      trxBurned: optionalDouble,
      voteList: { list: 'VotesTxObject' },
      freeze: { link: 'TxFreezeObject' },
    },
  },
  { name: 'VotesTxObject', fields: { voteAddress: 'text', amount: 'int' } },
  { name: 'TxFreezeObject', fields: { days: optionalInt, resourceType: 'int' } },
  { name: 'EthOptions', fields: gasFields },
  { name: 'BtcOptions', fields: { fee: optionalDouble } },
  { name: 'XrpOptions', fields: { type: optionalText(), tag: optionalText(), fee: optionalDouble } },
  {
    name: 'BnbOptions',
    fields: { type: optionalText(), memo: optionalText(), fees: optionalDouble, code: optionalInt },
  },
  { name: 'BscOptions', fields: gasFields },
  {
    name: 'Swap',
    fields: {
      startedTime: 'int',
      finishedTime: optionalInt,
      status: 'int',
      base: 'text',
      quote: 'text',
      broadcastId: optionalText(),
    },
  },
  {
    name: 'SmartContract',
    fields: {
      result: optionalText(),
      internalTransactions: optionalText(),
      functionCalled: optionalText(),
      params: { list: 'SmartContractParams' },
    },
  },
  { name: 'SmartContractParams', fields: { paramName: 'text', value: 'text' } },
  {
    name: 'Transaction',
    primaryKey: 'hash',
    fields: {
      hash: 'text',
      assetId: 'text',
      assetName: 'text',
      type: 'int',
      block: optionalInt,
      amount: optionalDouble,
      status: 'int',
      toAddress: 'text',
      fromAddress: 'text',
      timestamp: 'int',
      confirmations: 'int',
      smartContract: { link: 'SmartContract' },
      family: 'int',
      swap: { link: 'Swap' },
      btc: { link: 'BtcOptions' },
      eth: { link: 'EthOptions' },
      trx: { link: 'TrxOptions' },
      xrp: { link: 'XrpOptions' },
      bnb: { link: 'BnbOptions' },
      bsc: { link: 'BscOptions' },
    },
  },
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
];

export const accountsDatabase: DatabaseDescriptor = {
  Schemas,
  SchemaRef: 'Account2',
  path: 'Realm.accounts2',
  schemaVersion: 109,
};
