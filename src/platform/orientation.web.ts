import { observedValue } from './observedValue';
import type { OrientationName } from './orientation';

/**
 * Matches a phone in landscape. The limit on the height excludes the browser windows of computers, which are usually
 * wide, too.
 */
const onItsSide = () => matchMedia('(orientation: landscape) and (max-height: 500px)');
const mayRotate = observedValue(false);

const orientation = (): OrientationName => (mayRotate.get() && onItsSide().matches ? 'LANDSCAPE-LEFT' : 'PORTRAIT');

/**
 * Returns portrait except on a phone in landscape, and there only while the screen may rotate. On computers, the wallet
 * is always drawn in a portrait frame.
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
 * Sets whether the screen may rotate. If so, the wallet fills the whole width of the window (see public/index.html).
 */
function setMayRotate(isAllowed: boolean) {
  document.body.classList.toggle('turns', isAllowed);
  mayRotate.set(isAllowed);
}

export const unlockRotation = async () => setMayRotate(true);
export const lockPortrait = async () => setMayRotate(false);
