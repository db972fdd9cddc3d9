import { useEffect, useState } from 'react';
import { currentOrientation, type OrientationName, onOrientationChange } from './orientation';
import { screenSize } from './screen';

function looksUpright() {
  const { width, height } = screenSize();
  return height >= width;
}

/** Whether the phone is held upright. Updates when the phone is turned. */
export function useIsPortrait(atFirst = looksUpright()): boolean {
  const [isPortrait, setPortrait] = useState(atFirst);
  useEffect(() => {
    const update = (orientation: OrientationName) => {
      // The orientation is unknown while the phone lies flat: keeps the last one.
      if (orientation !== 'UNKNOWN') setPortrait(orientation.includes('PORTRAIT'));
    };
    currentOrientation().then(update, () => {});
    return onOrientationChange(update);
  }, []);
  return isPortrait;
}
