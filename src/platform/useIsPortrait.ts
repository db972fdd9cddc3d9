import { useEffect, useState } from 'react';
import { currentOrientation, type OrientationName, onOrientationChange } from './orientation';
import { screenSize } from './screen';

function looksUpright() {
  const { width, height } = screenSize();
  return height >= width;
}

/**
 * Whether the phone is held in portrait. Causes a new render when the phone is turned. `atFirst` is the value until the
 * phone has reported its orientation.
 */
export function useIsPortrait(atFirst = looksUpright()): boolean {
  const [isPortrait, setPortrait] = useState(atFirst);
  useEffect(() => {
    const update = (orientation: OrientationName) => {
      // The orientation is unknown while the phone lies flat. The last known one is kept then.
      if (orientation !== 'UNKNOWN') setPortrait(orientation.includes('PORTRAIT'));
    };
    currentOrientation().then(update, () => {});
    return onOrientationChange(update);
  }, []);
  return isPortrait;
}
