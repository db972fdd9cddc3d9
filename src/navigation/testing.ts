/** Set-up for unit tests: lets them open screens by name. The screens are added to the layout, but not drawn. */
import { screens } from '@/app/screens';
import { currentLayout, subscribeLayout } from '@/platform/navigation/navigation';
import { setScreens } from './open';
import type { PinModalOptions } from './pin';

setScreens(screens);

/** From now on, enters this PIN whenever the PIN screen is opened. */
export const typePins = (pin: string) =>
  subscribeLayout(() => {
    for (const { name, props } of currentLayout().overlays) {
      if (name === 'pin') (props as PinModalOptions).onSuccess?.(pin);
    }
  });

/** Returns the names of the open modals. A modal with a stack of screens has the name of the top one. */
export const shownModals = () => currentLayout().modals.map(({ stack }) => stack.at(-1)?.name);
