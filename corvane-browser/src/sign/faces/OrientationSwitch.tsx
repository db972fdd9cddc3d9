import type { ReactNode } from 'react';
import { useIsPortrait } from '@/platform/useIsPortrait';

interface Props<Item> {
  /** Whether the phone is held upright when the component is first rendered. */
  initOrientation: boolean;
  itemProps: Item;
  renderPortrait: (props: Item) => ReactNode;
  renderLandcape: (props: Item) => ReactNode;
}

/** Renders one of two layouts, depending on how the phone is held. */
export function OrientationSwitch<Item>({ initOrientation, itemProps, renderPortrait, renderLandcape }: Props<Item>) {
  return (useIsPortrait(initOrientation) ? renderPortrait : renderLandcape)(itemProps);
}
