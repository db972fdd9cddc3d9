import type { ReactNode } from 'react';
import { useIsPortrait } from '@/platform/useIsPortrait';

interface Props<Item> {
  /** Whether the phone is held upright when it is first drawn. */
  initOrientation: boolean;
  itemProps: Item;
  renderPortrait: (props: Item) => ReactNode;
  renderLandcape: (props: Item) => ReactNode;
}

/** Draws one of two layouts and follows the phone as it turns. */
export function OrientationSwitch<Item>({ initOrientation, itemProps, renderPortrait, renderLandcape }: Props<Item>) {
  return (useIsPortrait(initOrientation) ? renderPortrait : renderLandcape)(itemProps);
}
