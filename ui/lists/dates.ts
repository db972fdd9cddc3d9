/** Dates as lists and details write them. */
import dayjs, { type ConfigType } from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { t } from '@/i18n/translator';

dayjs.extend(relativeTime);

/** The date of a past day; for today and later, how far away it is. */
export const postFormat = (date: ConfigType, pattern = 'DD MMM YYYY') =>
  dayjs(date).isBefore(dayjs(), 'day') ? dayjs(date).format(pattern) : dayjs(date).fromNow();

export const formatDate = (date: ConfigType) => dayjs(date).format('DD MMM YYYY HH:mm:ss');

/** The time left in its largest whole unit. */
export function getDaysTo(target: ConfigType): string {
  const now = dayjs();
  const left = (unit: 'day' | 'hour' | 'minute') => dayjs(target).diff(now, unit);
  if (left('day') >= 1) return `${left('day')} ${t('staking.details.days')}`;
  if (left('hour') >= 1) return `${left('hour')} ${t('staking.withdraw.hours')}`;
  return `${left('minute')} ${t('contract.minute')}`;
}
