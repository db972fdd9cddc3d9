import { useEffect, useEffectEvent } from 'react';
import { onVisibilityChange } from './navigation';

/** Tells a screen each time it comes into view, also from under another one, and each time it goes. */
export function useVisibility(componentId: string, onChange: (isVisible: boolean) => void) {
  const hear = useEffectEvent(onChange);
  useEffect(
    () =>
      onVisibilityChange(({ id }, isVisible) => {
        if (id === componentId) hear(isVisible);
      }),
    [componentId],
  );
}
