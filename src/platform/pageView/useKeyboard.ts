/**
 * Keeps a page from reading the PIN. A page can take the keyboard's focus at any time, even while it is hidden, and
 * would receive what the user types. While anything of the wallet covers the page's frame, the focus is taken back at
 * once, and a page that takes it again is stopped.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';

/**
 * How often a covered page may take the focus before it is stopped. Once is allowed, because a page may focus one of
 * its fields just as the wallet covers it.
 */
const MAX_FOCUS_ATTEMPTS = 1;
const CHECK_INTERVAL = 100;

function isCovered(frame: Element) {
  const { left, top, width, height } = frame.getBoundingClientRect();
  return document.elementFromPoint(left + width / 2, top + height / 2) !== frame;
}

export function useKeyboard(frame: RefObject<HTMLIFrameElement | null>, onInsist: () => void) {
  const stop = useEffectEvent(onInsist);
  useEffect(() => {
    /** The element of the wallet that had the focus last. */
    let lastFocused: EventTarget | null = null;
    let tries = 0;
    const note = ({ target }: FocusEvent) => {
      if (target !== frame.current) lastFocused = target;
    };
    const giveBack = () => {
      window.focus();
      if (lastFocused instanceof HTMLElement && lastFocused.isConnected) lastFocused.focus();
    };
    const check = (isTaken = false) => {
      const page = frame.current;
      const { activeElement, body } = document;
      if (!page) {
        // The page was stopped while it had the focus, which was lost with its frame.
        if (tries && activeElement === body) giveBack();
        tries = 0;
      } else if (activeElement === page && isCovered(page)) {
        page.blur();
        giveBack();
        if (isTaken) tries += 1;
        if (tries > MAX_FOCUS_ATTEMPTS) stop();
      } else if (!isCovered(page)) tries = 0;
    };
    // Waits until the event is over, because browsers don't return the focus within it.
    const checkSoon = () => void setTimeout(check, 0, true);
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
