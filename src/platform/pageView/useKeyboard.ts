/**
 * Prevents a page from reading the PIN when the wallet runs in a browser. Scripts in a page can take the keyboard focus
 * at any time, even while a wallet dialog covers the page's iframe, and the page would then receive what the user
 * types. So while the iframe is covered, the wallet takes the focus back at once. A page that takes the focus again is
 * stopped.
 */
import { useEffect, useEffectEvent } from 'react';

/**
 * How often a covered page may take the focus before the page is stopped. Once is allowed, because an honest page may
 * focus one of its fields at the moment when the wallet covers it.
 */
const MAX_FOCUS_ATTEMPTS = 1;
const CHECK_INTERVAL = 100;

function isCovered(frame: Element) {
  const { left, top, width, height } = frame.getBoundingClientRect();
  return document.elementFromPoint(left + width / 2, top + height / 2) !== frame;
}

export function useKeyboard(frame: () => HTMLIFrameElement | null, onInsist: () => void) {
  const stop = useEffectEvent(onInsist);
  useEffect(() => {
    /** The last element outside the iframe that had the focus. */
    let lastFocused: EventTarget | null = null;
    let tries = 0;
    const note = ({ target }: FocusEvent) => {
      if (target !== frame()) lastFocused = target;
    };
    const giveBack = () => {
      window.focus();
      if (lastFocused instanceof HTMLElement && lastFocused.isConnected) lastFocused.focus();
    };
    const check = (isTaken = false) => {
      const page = frame();
      const { activeElement, body } = document;
      if (!page) {
        // The iframe was removed while it had the focus. Returns the focus to the wallet's last focused element.
        if (tries && activeElement === body) giveBack();
        tries = 0;
      } else if (activeElement === page && isCovered(page)) {
        page.blur();
        giveBack();
        if (isTaken) tries += 1;
        if (tries > MAX_FOCUS_ATTEMPTS) stop();
      } else if (!isCovered(page)) tries = 0;
    };
    // Waits until the browser has finished the blur event, because focus can't be moved back during it.
    const checkSoon = () => void setTimeout(() => check(true));
    const timer = setInterval(check, CHECK_INTERVAL);
    window.addEventListener('blur', checkSoon);
    document.addEventListener('focusin', note);
    return () => {
      clearInterval(timer);
      document.removeEventListener('focusin', note);
      window.removeEventListener('blur', checkSoon);
    };
  }, [frame]);
}
