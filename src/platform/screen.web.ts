import { useSyncExternalStore } from 'react';
import type { View } from 'react-native';
import type { Place } from './screen';

/**
 * Returns the size of the page's `body`. On a computer, the body is a phone-sized frame in which the wallet is drawn
 * (see public/index.html), and the browser's window is much larger.
 */
export const screenSize = () => ({ width: document.body.clientWidth, height: document.body.clientHeight });

function onResize(update: () => void) {
  window.addEventListener('resize', update);
  return () => window.removeEventListener('resize', update);
}

export const useScreenSize = () => ({
  width: useSyncExternalStore(onResize, () => screenSize().width),
  height: useSyncExternalStore(onResize, () => screenSize().height),
});

export async function placeOnScreen(view: View): Promise<Place> {
  const { x, y, width, height } = (view as unknown as HTMLElement).getBoundingClientRect();
  const frame = document.body.getBoundingClientRect();
  return { x: x - frame.x, y: y - frame.y, width, height };
}
