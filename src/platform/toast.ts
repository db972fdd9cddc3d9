/** Holds the one short message over the screen, which `ui/` draws. A new message replaces the current one. */
import { announce } from './announce';
import { observedValue } from './observedValue';

/** How long a message is shown, in milliseconds. */
const TOAST_SHORT = 2000;
export const TOAST_LONG = 3500;

export interface Toast {
  message: string;
  position: 'top' | 'center' | 'bottom';
  /** False when the screen shows the same text as an alert: screen readers would read it out twice. */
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
