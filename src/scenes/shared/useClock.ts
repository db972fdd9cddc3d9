import { useContext, useSyncExternalStore } from 'react';
import { onAppStateChange } from '@/platform/appState';
import { InSight } from '@/platform/navigation/windows';

const PACE = 20_000;

function passTime(onPassed: () => void) {
  const timer = setInterval(onPassed, PACE);
  // Phones run no timers while the app is in the background, so the result may have changed when the app returns.
  const unsubscribe = onAppStateChange(onPassed);
  return () => {
    clearInterval(timer);
    unsubscribe();
  };
}

const ignoreTime = () => () => {};

/**
 * Returns the result of `read`, which depends on the present time, and renders the component again when the result
 * changes. A covered screen is updated when it is uncovered. If a component called `read` itself, React Compiler would
 * keep the first result.
 */
export function useClock<Value extends string | number | boolean | null | undefined>(read: () => Value): Value {
  const isInSight = useContext(InSight);
  return useSyncExternalStore(isInSight ? passTime : ignoreTime, read, read);
}
