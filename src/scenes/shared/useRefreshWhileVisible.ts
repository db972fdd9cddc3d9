import { useEffect, useEffectEvent, useRef } from 'react';

/** Time between two refreshes of a visible screen, in milliseconds. */
export const REFRESH_INTERVAL = 60_000;

/**
 * Keeps a screen up to date: calls `refresh` each time the screen becomes visible, and then every `interval`
 * milliseconds while the screen stays visible.
 *
 * `isStale` is true if at least one interval has passed since the data was last refreshed. If it is false, the screen
 * was only hidden for a short time, or appears for the first time, and `refresh` may use cached data.
 */
export function useRefreshWhileVisible(
  isVisible: boolean,
  refresh: (isStale: boolean) => void,
  interval = REFRESH_INTERVAL,
) {
  const refreshNow = useEffectEvent(refresh);
  const lastRefresh = useRef(0);
  useEffect(() => {
    if (!isVisible) return;
    let timer: ReturnType<typeof setTimeout>;
    function refreshRepeatedly(isStale: boolean) {
      if (isStale || lastRefresh.current === 0) lastRefresh.current = Date.now();
      refreshNow(isStale);
      timer = setTimeout(() => refreshRepeatedly(true), lastRefresh.current + interval - Date.now());
    }
    const age = Date.now() - lastRefresh.current;
    // A negative age means that the phone's clock was set back. The real age is unknown, so the data counts as stale.
    refreshRepeatedly(lastRefresh.current > 0 && (age >= interval || age < 0));
    return () => clearTimeout(timer);
  }, [isVisible, interval]);
}
