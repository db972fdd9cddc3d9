/** Set-up for unit tests: lets them open screens by name. The screens are added to the layout, but not drawn. */
import { screens } from '@/app/screens';
import { currentLayout, subscribeLayout } from '@/platform/navigation/navigation';
import { setScreens } from './open';
import type { PinModalOptions } from './pin';

setScreens(screens);

/** Enters this PIN automatically whenever the PIN screen is opened from now on. */
export const typePins = (pin: string) =>
  subscribeLayout(() => {
    for (const { name, props } of currentLayout().overlays) {
      if (name === 'pin') void (props as PinModalOptions).onSuccess?.(pin);
    }
  });

/**
 * Returns the names of the screens that the open modals show. If a modal has a stack of screens, the top one counts.
 */
export const shownModals = () => currentLayout().modals.map(({ stack }) => stack.at(-1)?.name);
