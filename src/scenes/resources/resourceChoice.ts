/** The two resources that frozen TRX gives, bandwidth and energy, and the list of what can be unfrozen. */
import type { RESOURCE } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { ONE_TRX } from '@/config/constants';
import { t } from '@/i18n/translator';
import type { DelegatedFreeze } from '@/services/api/ApiClient';
import type { FreezeState } from '@/store/slices/freeze';
import { shortenString } from '@/utils/texts';

dayjs.extend(relativeTime);

export type ResourceName = keyof typeof RESOURCE;

export const resourceOptions = (testIDEnding = '') =>
  (
    [
      { label: t('freeze.bandwidth').toUpperCase(), value: 'BANDWIDTH', icon: 'bandwidth' },
      { label: t('freeze.energy').toUpperCase(), value: 'ENERGY', icon: 'energy' },
    ] as const
  ).map((option) => ({ ...option, testID: option.icon + testIDEnding }));

/** Returns what the address has frozen for itself, in the same format as what is frozen for others. */
export function ownFreeze(address: string, freeze: FreezeState['freeze']): DelegatedFreeze {
  const { bandwidth, energy } = freeze?.address === address ? freeze : {};
  const toSun = (frozen = '0') => new BigNumber(frozen).times(ONE_TRX).toFixed();
  return {
    to: address,
    frozenBalanceForBandwidth: toSun(bandwidth?.frozen),
    frozenBalanceForEnergy: toSun(energy?.frozen),
    expireTimeForBandwidth: Number(bandwidth?.expires ?? 0),
    expireTimeForEnergy: Number(energy?.expires ?? 0),
  };
}

export interface UnfreezeRow {
  id: string;
  /** Address that can use the resource. */
  to: string;
  /** Frozen amount in TRX. */
  value: string;
  title: string;
  subtitle: string;
  description: string;
  /** When the TRX can be unfrozen, in milliseconds. */
  expires: number;
}

/** Returns the time until the TRX can be unfrozen, such as "in 2 days", or null if they can be unfrozen now. */
export function unfreezeBlockedDays(expires: number): string | null {
  const end = dayjs(expires);
  return end.isBefore(dayjs()) ? null : end.fromNow();
}

/** Returns the record's row as an array with one entry, or an empty array if nothing is frozen for this resource. */
export function parseUnfreezeListItem(record: DelegatedFreeze, resource: ResourceName, id: string): UnfreezeRow[] {
  const [sun, expires] =
    resource === 'BANDWIDTH'
      ? [record.frozenBalanceForBandwidth, record.expireTimeForBandwidth]
      : [record.frozenBalanceForEnergy, record.expireTimeForEnergy];
  if (expires === 0) return [];
  const value = new BigNumber(sun).div(ONE_TRX).toFixed(2);
  return [
    {
      id,
      to: record.to,
      value,
      title: `${value} TRX`,
      subtitle: dayjs(expires).format('DD/MM/YYYY hh:mm A'),
      description: t('freeze.unfreezeTo', { address: shortenString(record.to) }),
      expires,
    },
  ];
}
