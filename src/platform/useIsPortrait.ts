import { useEffect, useState } from 'react';
import { currentOrientation, type OrientationName, onOrientationChange } from './orientation';
import { screenSize } from './screen';

function looksUpright() {
  const { width, height } = screenSize();
  return height >= width;
}

/** Whether the phone is held upright; follows it as it turns. */
export function useIsPortrait(atFirst = looksUpright()): boolean {
  const [isPortrait, setPortrait] = useState(atFirst);
  useEffect(() => {
    const take = (orientation: OrientationName) => {
      // A phone that lies flat.
      if (orientation !== 'UNKNOWN') setPortrait(orientation.includes('PORTRAIT'));
    };
    currentOrientation().then(take, () => {});
    return onOrientationChange(take);
  }, []);
  return isPortrait;
}
