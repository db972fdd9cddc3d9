import { useEffect, useEffectEvent } from 'react';
import { isVisible, onVisibilityChange } from './navigation';

/**
 * Calls `onChange` each time the screen becomes visible, also when a screen above it is closed, and each time it
 * disappears.
 */
export function useVisibility(componentId: string, onChange: (isVisible: boolean) => void) {
  const report = useEffectEvent(onChange);
  useEffect(() => {
    // The screen may have become visible before its code was loaded. Then the event below has already been sent.
    if (isVisible(componentId)) report(true);
    return onVisibilityChange(({ id }, hasAppeared) => {
      if (id === componentId) report(hasAppeared);
    });
  }, [componentId]);
}
