/**
 * On an iPhone, everything that covers the wallet's screens waits here for its turn: windows, share sheets and web
 * pages. An iPhone shows only one at a time. While another one is open or moving, it ignores further ones without an
 * error. Android and browsers can show several above each other.
 */
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { deviceOS } from '../device';
import { observedValue } from '../observedValue';
import { whenUnlocked } from './navigation';

/** Milliseconds that a window needs to disappear, for windows that don't report it. */
const CLOSING_TIME = 600;
/** Milliseconds after which a window that hasn't appeared counts as refused by the phone. */
const OPENING_TIMEOUT = 3000;

const STEP = 100;

/**
 * Waits in small steps. When the app returns after an hour in the background, all timers that are due run at once,
 * before the phone has reported what moved meanwhile. A single long timer would then end too early.
 */
async function wait(milliseconds: number): Promise<false> {
  for (let left = milliseconds; left > 0; left -= STEP) await new Promise<void>((resolve) => setTimeout(resolve, STEP));
  return false;
}

/**
 * An event that happens once. `happened` resolves when `trigger` is called. `within` resolves with true when `trigger` is
 * called, or with false after the given time.
 */
function createEvent() {
  let trigger = () => {};
  const happened = new Promise<true>((resolve) => {
    trigger = () => resolve(true);
  });
  return { trigger, happened, within: (milliseconds: number) => Promise.race([happened, wait(milliseconds)]) };
}

/**
 * Whether the surrounding screen is the topmost one, and this part of it is visible. On an iPhone, the window of a
 * covered screen would never appear and keep its turn forever. Android closes a window with its screen and doesn't open
 * it again.
 */
export const InSight = createContext(true);

/**
 * Whether an iPhone's window is appearing. If its screen is removed meanwhile, the window stays forever, invisible, and
 * blocks every touch.
 */
export const isWindowAppearing = observedValue(false);

let queue: Promise<unknown> = Promise.resolve();

/**
 * Calls `show` after everything that was queued before is closed. `show` must resolve when what it has opened is
 * closed, too.
 */
function enqueue(show: () => Promise<unknown>) {
  queue = queue.then(show).catch(() => {});
}

/**
 * Returns whether a window that should be open may be shown now, and the callbacks with which the window reports that
 * it has appeared or disappeared.
 */
export function useTurn(isAsked: boolean) {
  const isInSight = useContext(InSight);
  const isWanted = isAsked && isInSight;
  const [isOpen, setOpen] = useState(false);
  const callbacks = useRef({ onShow: () => {}, onDismiss: () => {} });
  useEffect(() => {
    if (deviceOS !== 'ios' || !isWanted) return;
    let isOver = false;
    const end = createEvent();
    async function show() {
      if (isOver) return;
      const [appeared, disappeared] = [createEvent(), createEvent()];
      callbacks.current = { onShow: appeared.trigger, onDismiss: disappeared.trigger };
      setOpen(true);
      isWindowAppearing.set(true);
      // Waits until the window has appeared. If it were closed earlier, it would stay open forever.
      const hasAppeared = await appeared.within(OPENING_TIMEOUT);
      isWindowAppearing.set(false);
      if (hasAppeared) await end.happened;
      // The phone refused the window, for instance because a web page shows an alert. Queues it again, behind the
      // others.
      else enqueue(show);
      setOpen(false);
      // A window that disappears together with its screen doesn't report it.
      await disappeared.within(CLOSING_TIME);
    }
    enqueue(show);
    return () => {
      isOver = true;
      end.trigger();
    };
  }, [isWanted]);
  return {
    isShown: deviceOS === 'ios' ? isOpen : isWanted,
    onShow: () => callbacks.current.onShow(),
    onDismiss: () => callbacks.current.onDismiss(),
  };
}

let touched = createEvent();
/** Called when the user touches the wallet's screens. This proves that nothing of the phone covers them any more. */
export const reportTouch = () => touched.trigger();

/**
 * Opens something of the phone, such as a share sheet, when its turn comes. `open` should resolve when the user closes
 * it. A share sheet may never do so, and then a touch on the wallet's screens counts as the end.
 */
export function openInTurn<Answer>(open: () => Promise<Answer>): Promise<Answer> {
  if (deviceOS !== 'ios') return open();
  return new Promise((resolve, reject) => {
    enqueue(async () => {
      // Waits for the wallet's lock, which appears a moment after the user returns to the app. Otherwise the new window
      // would cover the lock.
      await wait(2 * STEP);
      await whenUnlocked();
      touched = createEvent();
      const answer = open();
      answer.then(resolve, reject);
      await Promise.race([answer, touched.happened]);
      await wait(CLOSING_TIME);
    });
  });
}
