import type { View } from 'react-native';

/**
 * Whether nothing covers the keypad. Screens that are covered by others stay in the page, so there may be several
 * keypads. Only the one that a click would reach may receive keys.
 */
function isInFront(pad: HTMLElement) {
  const { left, top, width, height } = pad.getBoundingClientRect();
  const hit = document.elementFromPoint(left + width / 2, top + height / 2);
  // While the keypad ignores clicks, a click reaches the element that contains the keypad.
  return hit !== null && (pad.contains(hit) || hit.contains(pad));
}

const isTextField = (element: Element | null) => element?.matches('input, textarea, [contenteditable="true"]') ?? false;

export function onTypedKey(pad: View, listener: (key: string) => void): () => void {
  const handleKey = (event: KeyboardEvent) => {
    if (event.ctrlKey || event.metaKey || event.altKey || isTextField(document.activeElement)) return;
    if (isInFront(pad as unknown as HTMLElement)) listener(event.key);
  };
  window.addEventListener('keydown', handleKey);
  return () => window.removeEventListener('keydown', handleKey);
}
