/**
 * A queue for everything that an iPhone shows above the wallet's screens: windows (the component `Modal`), share sheets
 * and web pages outside the wallet. An iPhone can show only one of them at a time. While one is open, appearing or
 * disappearing, the iPhone ignores requests to open another, without an error. Android and browsers can show several,
 * so they don't use this queue.
 */
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { deviceOS } from '../device';
import { observedValue } from '../observedValue';
import { whenUnlocked } from './navigation';

/** Milliseconds until a window has disappeared after it was closed. Used for windows that don't report this. */
const CLOSING_TIME = 600;
/**
 * Milliseconds to wait for a window to appear. If it hasn't appeared by then, the iPhone has ignored the request to
 * open it.
 */
const OPENING_TIMEOUT = 3000;

const STEP = 100;

/**
 * Waits in steps of `STEP` milliseconds. A single long timer could end too early: when the app returns to the
 * foreground after an hour, all expired timers run at once, before the phone reports which windows have opened or
 * closed in the meantime.
 */
async function wait(milliseconds: number): Promise<false> {
  for (let left = milliseconds; left > 0; left -= STEP) await new Promise<void>((resolve) => setTimeout(resolve, STEP));
  return false;
}

/**
 * An event that happens once, when `trigger` is called. `happened` resolves then. `within` resolves with true if the
 * event happens within the given time, otherwise with false.
 */
function createEvent() {
  let trigger = () => {};
  const happened = new Promise<true>((resolve) => {
    trigger = () => resolve(true);
  });
  return { trigger, happened, within: (milliseconds: number) => Promise.race([happened, wait(milliseconds)]) };
}

/**
 * React context: whether the component is on the topmost screen and visible there. Only then may it open a window. On
 * an iPhone, the window of a covered screen would never appear and would block the queue forever. Android closes a
 * window when its screen is covered, and doesn't open it again afterwards.
 */
export const InSight = createContext(true);

/**
 * Whether a window is appearing on an iPhone at the moment. The window's screen must not be removed until it has
 * appeared. Otherwise an invisible window would remain and block all touches.
 */
export const isWindowAppearing = observedValue(false);

let queue: Promise<unknown> = Promise.resolve();

/**
 * Calls `show` once everything that was queued earlier is closed. The promise that `show` returns must not resolve
 * until whatever it has opened is closed.
 */
function enqueue(show: () => Promise<unknown>) {
  queue = queue.then(show).catch(() => {});
}

/**
 * Manages the turn of a window in the queue. `isAsked` says whether the window should be open. Returns `isShown`, which
 * says whether it may be open now, and two callbacks that the window must call when it has appeared and disappeared.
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
      const appeared = createEvent();
      const disappeared = createEvent();
      callbacks.current = { onShow: appeared.trigger, onDismiss: disappeared.trigger };
      setOpen(true);
      isWindowAppearing.set(true);
      // Waits until the window has appeared. A window that is closed earlier would stay open forever.
      const hasAppeared = await appeared.within(OPENING_TIMEOUT);
      isWindowAppearing.set(false);
      if (hasAppeared) await end.happened;
      // The iPhone ignored the request to open the window, for example because a web page shows an alert. Adds the
      // window to the end of the queue again.
      else enqueue(show);
      setOpen(false);
      // Limits the wait, because a window that disappears together with its screen doesn't report it.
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
/**
 * Called when the user touches the wallet's screens. This proves that no share sheet or web page covers them any more.
 */
export const reportTouch = () => touched.trigger();

/**
 * Opens a share sheet or a web page outside the wallet, on an iPhone when its turn in the queue comes. `open` should
 * resolve when the user closes it. A share sheet may never do so. Therefore a touch on the wallet's screens also counts
 * as proof that it is closed.
 */
export function openInTurn<Answer>(open: () => Promise<Answer>): Promise<Answer> {
  if (deviceOS !== 'ios') return open();
  return new Promise((resolve, reject) => {
    enqueue(async () => {
      // If the user has just returned to the app, the PIN pad that locks the wallet appears a moment later. Waits for
      // it, and then until the wallet is unlocked. Otherwise the share sheet would cover the PIN pad.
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
