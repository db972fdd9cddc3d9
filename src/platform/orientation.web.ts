import { observedValue } from './observedValue';
import type { OrientationName } from './orientation';

/** Matches a phone that lies on its side. Other windows are wide, too, but higher than this. */
const onItsSide = () => matchMedia('(orientation: landscape) and (max-height: 500px)');
const isTurning = observedValue(false);

const orientation = (): OrientationName => (isTurning.get() && onItsSide().matches ? 'LANDSCAPE-LEFT' : 'PORTRAIT');

/**
 * Returns portrait for every window, because the wallet's frame is always upright. Landscape exists only on screens
 * that rotate with a phone.
 */
export const currentOrientation = async (): Promise<OrientationName> => orientation();

export function onOrientationChange(listener: (orientation: OrientationName) => void) {
  const report = () => listener(orientation());
  const side = onItsSide();
  side.addEventListener('change', report);
  const unsubscribe = isTurning.subscribe(report);
  return () => {
    side.removeEventListener('change', report);
    unsubscribe();
  };
}

/**
 * Allows or forbids landscape. If allowed, the wallet's frame becomes as wide as the window (see public/index.html).
 */
function setTurning(isAllowed: boolean) {
  document.body.classList.toggle('turns', isAllowed);
  isTurning.set(isAllowed);
}

export const turnWithPhone = async () => setTurning(true);
export const keepUpright = async () => setTurning(false);
