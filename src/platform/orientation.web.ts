import { observedValue } from './observedValue';
import type { OrientationName } from './orientation';

/** Matches a phone that lies on its side. Other windows are wide, too, but higher than this. */
const onItsSide = () => matchMedia('(orientation: landscape) and (max-height: 500px)');
const mayRotate = observedValue(false);

const orientation = (): OrientationName => (mayRotate.get() && onItsSide().matches ? 'LANDSCAPE-LEFT' : 'PORTRAIT');

/**
 * Returns portrait for every window, because the wallet's frame is always upright. Landscape exists only on screens
 * that rotate with a phone.
 */
export const currentOrientation = async (): Promise<OrientationName> => orientation();

export function onOrientationChange(listener: (orientation: OrientationName) => void) {
  const report = () => listener(orientation());
  const side = onItsSide();
  side.addEventListener('change', report);
  const unsubscribe = mayRotate.subscribe(report);
  return () => {
    side.removeEventListener('change', report);
    unsubscribe();
  };
}

/**
 * Allows or forbids landscape. If allowed, the wallet's frame becomes as wide as the window (see public/index.html).
 */
function setMayRotate(isAllowed: boolean) {
  document.body.classList.toggle('turns', isAllowed);
  mayRotate.set(isAllowed);
}

export const unlockRotation = async () => setMayRotate(true);
export const lockPortrait = async () => setMayRotate(false);
