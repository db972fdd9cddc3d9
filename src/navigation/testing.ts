/** Set-up of the unit tests: screens can be opened by their names, though nobody draws them. */
import { screens } from '@/app/screens';
import { currentLayout, subscribeLayout } from '@/platform/navigation/navigation';
import { setScreens } from './open';
import type { PinModalOptions } from './pin';

setScreens(screens);

/** From now on whoever asks for the PIN gets this one. */
export const typePins = (pin: string) =>
  subscribeLayout(() => {
    for (const { name, props } of currentLayout().overlays) {
      if (name === 'pin') (props as PinModalOptions).onSuccess?.(pin);
    }
  });

/** The names of the screens that stand over the others, the uppermost of each modal. */
export const shownModals = () => currentLayout().modals.map(({ stack }) => stack.at(-1)?.name);
