/**
 * Holds the short message (toast) that is shown above the screen and disappears automatically. The components in `ui/`
 * draw it. A new message replaces the current one.
 */
import { announce } from './announce';
import { observedValue } from './observedValue';

/** Milliseconds for which a message is shown. */
const TOAST_SHORT = 2000;
export const TOAST_LONG = 3500;

export interface Toast {
  message: string;
  position: 'top' | 'center' | 'bottom';
  /**
   * Whether screen readers read the message aloud. False if the screen also shows the same text as an alert. Otherwise
   * it would be read twice.
   */
  isSpoken: boolean;
}

const toast = observedValue<Toast | null>(null);
export const currentToast = toast.get;
export const subscribeToast = toast.subscribe;

let timer: ReturnType<typeof setTimeout> | undefined;

export function showToast(
  message: string,
  {
    duration = TOAST_SHORT,
    position = 'center',
    isSpoken = true,
  }: Partial<Omit<Toast, 'message'>> & { duration?: number } = {},
) {
  clearTimeout(timer);
  timer = setTimeout(() => toast.set(null), duration);
  toast.set({ message, position, isSpoken });
  if (isSpoken) announce(message);
}
