import { type ReactNode, useEffect, useState } from 'react';
import { onOrientationChange } from '@/platform/orientation';

interface Props<Item> {
  /** Whether the phone is held upright when it is first drawn. */
  initOrientation: boolean;
  itemProps: Item;
  renderPortrait: (props: Item) => ReactNode;
  renderLandcape: (props: Item) => ReactNode;
}

/** Draws one of two layouts and follows the phone as it turns. */
export function OrientationSwitch<Item>({ initOrientation, itemProps, renderPortrait, renderLandcape }: Props<Item>) {
  const [isPortrait, setPortrait] = useState(initOrientation);
  useEffect(() => onOrientationChange((orientation) => setPortrait(orientation.includes('PORTRAIT'))), []);
  return (isPortrait ? renderPortrait : renderLandcape)(itemProps);
}
