import dayjs from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { useSyncExternalStore } from 'react';

dayjs.extend(relativeTime);

const PACE = 20_000;

function passTime(onPassed: () => void) {
  const timer = setInterval(onPassed, PACE);
  return () => clearInterval(timer);
}

/** How long ago something was, such as "2 minutes ago", for as long as that is shown. */
export function useTimeAgo(time: string | number): string {
  // It has been, also by a phone whose clock is slow.
  const tell = () => dayjs(Math.min(dayjs(time).valueOf(), Date.now())).fromNow();
  return useSyncExternalStore(passTime, tell, tell);
}
