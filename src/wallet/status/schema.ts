/** The record types of the settings database. */
import type { CoinId } from '@wallet-sdk/coins';
import { DEFAULT_HOME_ORDER_BY } from '@/config/constants';
import {
  type DatabaseDescriptor,
  double,
  flag,
  type Migration,
  only,
  optional,
  type Records,
  type RecordType,
  text,
} from '@/platform/database';

const Schemas = [
  /** The settings: one record, with the id "1". */
  {
    name: 'Status',
    primaryKey: 'id',
    fields: {
      id: 'text',
      /** True if there is a wallet on this phone. */
      isActive: flag(false),
      /** True if the wallet was erased, but perhaps not completely. The next start erases what is left of it. */
      isBeingErased: flag(false),
      amountVisible: flag(true),
      homeOrderBy: text(DEFAULT_HOME_ORDER_BY),
      statusMessage: optional('text'),
      showStatus: flag(false),
      statusColor: optional('text'),
      messageColor: optional('text'),
      exchangeBot: optional('text'),
      systemStatus: { list: 'SystemAddress' },
      language: text(''),
      browserCurrentAddress: text(''),
      currency: { link: 'Currency' },
      biometry: flag(false),
      encryptedPin: text(''),
      oneSignalId: text(''),
      notificationEnabled: flag(true),
      alwaysAskPin: flag(true),
      hideSmallTokens: flag(false),
      hideAllTokens: flag(false),
      hideAllTokensPortfolio: flag(false),
      swapDepositAddresses: { list: 'SwapDepositAddress' },
      payFeeWithSwapToken: flag(true),
      referral: text(''),
      /** The referral code that the back end has registered this wallet under. */
      linkedReferral: text(''),
      showAppePayAlert: flag(true),
    },
  },
  {
    name: 'SystemAddress',
    primaryKey: 'address',
    fields: { name: 'text', address: 'text', description: optional('text') },
  },
  { name: 'Currency', fields: { name: 'text', price: 'double' } },
  { name: 'FixedAsset', fields: { name: 'text', id: 'text', type: 'text', coin: 'text' } },
  { name: 'Token', fields: { id: 'text', hide: flag(false) } },
  { name: 'AllTokensFilter', fields: { filter: text('relevance'), tokens: { list: 'Token' } } },
  { name: 'LastAppVersionNotified', primaryKey: 'id', fields: { id: 'int', lastVersion: 'text' } },
  /** The swap back end's deposit address on one network, such as "BTC". */
  { name: 'SwapDepositAddress', primaryKey: 'network', fields: { network: 'text', address: 'text' } },
  /**
   * The swap back end's fee estimate for a coin, for three speeds. The fees aren't integers, because a fee can be lower
   * than one gwei.
   */
  {
    name: 'EstimatedNetworkFee',
    primaryKey: 'coin',
    fields: { coin: 'text', low: double(0), standard: double(0), high: double(0) },
  },
  /**
   * Whether the wallet still has to explain to the user that the fees for a chain's tokens are paid in the chain's main
   * coin.
   */
  {
    name: 'ExplainFee',
    primaryKey: 'familyId',
    fields: { familyId: only<CoinId>()('int'), familyName: 'text', mainAssetAbbr: 'text', show: 'bool' },
  },
] as const satisfies readonly RecordType[];

export interface StatusSchema extends Records<typeof Schemas> {}
type Stored<Name extends keyof StatusSchema> = StatusSchema[Name];
export interface Status extends Stored<'Status'> {}
export interface SystemAddress extends Stored<'SystemAddress'> {}
export interface SwapDepositAddress extends Stored<'SwapDepositAddress'> {}
export interface ExplainFee extends Stored<'ExplainFee'> {}

export const statusDatabase = {
  Schemas,
  SchemaRef: 'Status',
  path: 'Realm.globalStatus',
  schemaVersion: 104,
} satisfies DatabaseDescriptor<typeof Schemas>;

export const migrateShowApplePay: Migration<StatusSchema> = (_before, after, oldVersion) => {
  if (oldVersion >= 103) return;
  const status = after.objectForKey('Status', '1');
  if (status) after.update(status, { showAppePayAlert: true });
};
