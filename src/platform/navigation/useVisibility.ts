import { useEffect, useEffectEvent } from 'react';
import { isVisible, onVisibilityChange } from './navigation';

/**
 * Calls `onChange` with true each time the screen becomes visible, even if only because a screen above it was closed.
 * Calls it with false each time the screen disappears.
 */
export function useVisibility(componentId: string, onChange: (isVisible: boolean) => void) {
  const report = useEffectEvent(onChange);
  useEffect(() => {
    // The screen may have become visible before its code was loaded. `onVisibilityChange` doesn't report that again.
    if (isVisible(componentId)) report(true);
    return onVisibilityChange(({ id }, hasAppeared) => {
      if (id === componentId) report(hasAppeared);
    });
  }, [componentId]);
}
