import { observedValue } from './observedValue';
import type { OrientationName } from './orientation';

/** A phone that lies on its side. Other windows are wide without having been turned. */
const onItsSide = () => matchMedia('(orientation: landscape) and (max-height: 500px)');
const isTurning = observedValue(false);

const orientation = (): OrientationName => (isTurning.get() && onItsSide().matches ? 'LANDSCAPE-LEFT' : 'PORTRAIT');

/** The wallet stands upright in its frame, whatever the window looks like, but for screens that turn with a phone. */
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

/** The frame takes the width of the window then (see public/index.html). */
function setTurning(isAllowed: boolean) {
  document.body.classList.toggle('turns', isAllowed);
  isTurning.set(isAllowed);
}

export const turnWithPhone = async () => setTurning(true);
export const keepUpright = async () => setTurning(false);
