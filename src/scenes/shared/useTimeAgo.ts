import dayjs from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { useClock } from './useClock';

dayjs.extend(relativeTime);

/** Returns how long ago `time` was, such as "2 minutes ago". Updates the text while the component is mounted. */
export const useTimeAgo = (time: string | number): string =>
  // If the phone's clock is slow, `time` can be in the future. It then counts as now, so that the text never says "in 2
  // minutes".
  useClock(() => dayjs(Math.min(dayjs(time).valueOf(), Date.now())).fromNow());
