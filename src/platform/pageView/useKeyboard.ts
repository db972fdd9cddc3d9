/**
 * A page can take the keyboard whenever it likes, even out of sight: what is typed for the PIN would reach it. While
 * anything of the wallet covers its frame, the keyboard is taken back at once, and a page that insists is stopped.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';

/** A page may focus a field of its own just as the wallet covers it. */
const MOST_TRIES = 1;
const LOOK_EVERY = 100;

function isCovered(frame: Element) {
  const { left, top, width, height } = frame.getBoundingClientRect();
  return document.elementFromPoint(left + width / 2, top + height / 2) !== frame;
}

export function useKeyboard(frame: RefObject<HTMLIFrameElement | null>, onInsist: () => void) {
  const stop = useEffectEvent(onInsist);
  useEffect(() => {
    /** Where the user was typing. */
    let own: EventTarget | null = null;
    let tries = 0;
    const note = ({ target }: FocusEvent) => {
      if (target !== frame.current) own = target;
    };
    const giveBack = () => {
      window.focus();
      if (own instanceof HTMLElement && own.isConnected) own.focus();
    };
    const look = (isTaken = false) => {
      const page = frame.current;
      const { activeElement, body } = document;
      if (!page) {
        // It was stopped, and took the keyboard with it.
        if (tries && activeElement === body) giveBack();
        tries = 0;
      } else if (activeElement === page && isCovered(page)) {
        page.blur();
        giveBack();
        if (isTaken) tries += 1;
        if (tries > MOST_TRIES) stop();
      } else if (!isCovered(page)) tries = 0;
    };
    // Within the event itself the browser gives nothing back.
    const lookSoon = () => void setTimeout(look, 0, true);
    const timer = setInterval(look, LOOK_EVERY);
    window.addEventListener('blur', lookSoon);
    document.addEventListener('focusin', note);
    return () => {
      clearInterval(timer);
      document.removeEventListener('focusin', note);
      window.removeEventListener('blur', lookSoon);
    };
  }, [frame]);
}
