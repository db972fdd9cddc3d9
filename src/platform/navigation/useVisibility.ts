import { useEffect, useEffectEvent } from 'react';
import { isVisible, onVisibilityChange } from './navigation';

/** Tells a screen each time it comes into view, also from under another one, and each time it goes. */
export function useVisibility(componentId: string, onChange: (isVisible: boolean) => void) {
  const hear = useEffectEvent(onChange);
  useEffect(() => {
    // Its file came after its place was made.
    if (isVisible(componentId)) hear(true);
    return onVisibilityChange(({ id }, hasAppeared) => {
      if (id === componentId) hear(hasAppeared);
    });
  }, [componentId]);
}
