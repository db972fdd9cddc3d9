/** Formats dates for lists and detail screens. */
import dayjs, { type ConfigType } from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { t } from '@/i18n/translator';

dayjs.extend(relativeTime);

/** Returns the date of a past day. For today and later days, returns the time relative to now, such as "in 2 days". */
export const postFormat = (date: ConfigType, pattern = 'DD MMM YYYY') =>
  dayjs(date).isBefore(dayjs(), 'day') ? dayjs(date).format(pattern) : dayjs(date).fromNow();

export const formatDate = (date: ConfigType) => dayjs(date).format('DD MMM YYYY HH:mm:ss');

/** Returns the time left until `target` in the largest unit that fits: days, hours or minutes. */
export function getDaysTo(target: ConfigType): string {
  const now = dayjs();
  const left = (unit: 'day' | 'hour' | 'minute') => dayjs(target).diff(now, unit);
  if (left('day') >= 1) return `${left('day')} ${t('staking.details.days')}`;
  if (left('hour') >= 1) return `${left('hour')} ${t('staking.withdraw.hours')}`;
  return `${left('minute')} ${t('contract.minute')}`;
}
