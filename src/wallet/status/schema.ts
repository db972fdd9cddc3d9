/** The file of settings. */
import { DEFAULT_HOME_ORDER_BY } from '@/config/constants';
import type { DatabaseDescriptor, Migration, RecordType } from '@/platform/database';

export interface SystemAddress {
  name: string;
  address: string;
  description: string | null;
}

/** The swap back end's deposit address on one network, such as "BTC". */
export interface SwapDepositAddress {
  network: string;
  address: string;
}

export interface EstimatedNetworkFee {
  coin: string;
  low: number;
  standard: number;
  high: number;
}

/** Whether it is still to be explained that a chain's tokens pay fees in its main coin. */
export interface ExplainFee {
  familyId: number;
  familyName: string;
  mainAssetAbbr: string;
  show: boolean;
}

export interface LastAppVersionNotified {
  id: number;
  lastVersion: string;
}

/** The settings: one record, with the id "1". */
export interface Status {
  id: string;
  /** A wallet exists on this phone. */
  isActive: boolean;
  amountVisible: boolean;
  homeOrderBy: string;
  language: string;
  browserCurrentAddress: string;
  readonly currency: { name: string; price: number } | null;
  biometry: boolean;
  encryptedPin: string;
  oneSignalId: string;
  notificationEnabled: boolean;
  alwaysAskPin: boolean;
  hideSmallTokens: boolean;
  hideAllTokens: boolean;
  hideAllTokensPortfolio: boolean;
  payFeeWithSwapToken: boolean;
  referral: string;
  showAppePayAlert: boolean;
  readonly systemStatus: readonly SystemAddress[];
  readonly swapDepositAddresses: readonly SwapDepositAddress[];
}

const text = (value: string) => ({ type: 'text', default: value }) as const;
const optionalText = { type: 'text', optional: true } as const;
const flag = (value: boolean) => ({ type: 'bool', default: value }) as const;
const fee = { type: 'int', default: 0 } as const;

const Schemas: readonly RecordType[] = [
  {
    name: 'Status',
    primaryKey: 'id',
    fields: {
      id: 'text',
      isActive: flag(false),
      amountVisible: flag(true),
      homeOrderBy: text(DEFAULT_HOME_ORDER_BY),
      statusMessage: optionalText,
      showStatus: flag(false),
      statusColor: optionalText,
      messageColor: optionalText,
      exchangeBot: optionalText,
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
      showAppePayAlert: flag(true),
    },
  },
  {
    name: 'SystemAddress',
    primaryKey: 'address',
    fields: { name: 'text', address: 'text', description: optionalText },
  },
  { name: 'Currency', fields: { name: 'text', price: 'double' } },
  { name: 'FixedAsset', fields: { name: 'text', id: 'text', type: 'text', coin: 'text' } },
  { name: 'Token', fields: { id: 'text', hide: flag(false) } },
  { name: 'AllTokensFilter', fields: { filter: text('relevance'), tokens: { list: 'Token' } } },
  { name: 'LastAppVersionNotified', primaryKey: 'id', fields: { id: 'int', lastVersion: 'text' } },
  { name: 'SwapDepositAddress', primaryKey: 'network', fields: { network: 'text', address: 'text' } },
  { name: 'EstimatedNetworkFee', primaryKey: 'coin', fields: { coin: 'text', low: fee, standard: fee, high: fee } },
  {
    name: 'ExplainFee',
    primaryKey: 'familyId',
    fields: { familyId: 'int', familyName: 'text', mainAssetAbbr: 'text', show: 'bool' },
  },
];

export const statusDatabase: DatabaseDescriptor = {
  Schemas,
  SchemaRef: 'Status',
  path: 'Realm.globalStatus',
  schemaVersion: 103,
};

export const migrateShowApplePay: Migration = (_before, after) => {
  const status = after.objectForKey<Status>('Status', '1');
  if (status) after.update(status, { showAppePayAlert: true });
};
