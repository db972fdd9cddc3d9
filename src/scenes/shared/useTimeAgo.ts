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
  const tell = () => dayjs(time).fromNow();
  return useSyncExternalStore(passTime, tell, tell);
}
