/**
 * A page can take the keyboard whenever it likes, even out of sight: what is typed for the PIN would reach it. While
 * anything of the wallet covers its frame, the keyboard is taken back at once, and a page that insists is stopped.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';

/** A page may focus a field of its own just as the wallet covers it. */
const MOST_TRIES = 3;
const LOOK_EVERY = 100;

function isCovered(frame: Element) {
  const { left, top, width, height } = frame.getBoundingClientRect();
  return document.elementFromPoint(left + width / 2, top + height / 2) !== frame;
}

export function useKeyboard(frame: RefObject<HTMLIFrameElement | null>, onInsist: () => void) {
  const stop = useEffectEvent(onInsist);
  useEffect(() => {
    let own: Element | null = null;
    let tries = 0;
    const takeBack = () => {
      const page = frame.current;
      if (!page || document.activeElement !== page) own = document.activeElement;
      else if (!isCovered(page)) tries = 0;
      else {
        page.blur();
        window.focus();
        if (own instanceof HTMLElement && own.isConnected) own.focus();
        tries += 1;
        if (tries > MOST_TRIES) stop();
      }
    };
    // Within the event itself the browser gives nothing back.
    const look = () => void setTimeout(takeBack);
    const timer = setInterval(takeBack, LOOK_EVERY);
    window.addEventListener('blur', look);
    return () => {
      clearInterval(timer);
      window.removeEventListener('blur', look);
    };
  }, [frame]);
}
