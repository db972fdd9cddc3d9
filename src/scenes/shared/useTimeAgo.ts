import dayjs from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { useSyncExternalStore } from 'react';

dayjs.extend(relativeTime);

const PACE = 20_000;

function passTime(onPassed: () => void) {
  const timer = setInterval(onPassed, PACE);
  return () => clearInterval(timer);
}

/** Returns how long ago `time` was, such as "2 minutes ago". Updates the text while the component is mounted. */
export function useTimeAgo(time: string | number): string {
  // If the phone's clock is slow, `time` can be in the future. It then counts as now, so that the text never says "in 2
  // minutes".
  const getText = () => dayjs(Math.min(dayjs(time).valueOf(), Date.now())).fromNow();
  return useSyncExternalStore(passTime, getText, getText);
}
