/**
 * Whatever an iPhone shows over the wallet's screens waits here for its turn: windows, share sheets, web pages. It shows
 * one at a time, and refuses without a word what is asked for while another one is still there, or still moves. Other
 * phones and browsers show one over the other.
 */
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { deviceOS } from '../device';
import { observedValue } from '../observedValue';
import { whenUnlocked } from './navigation';

/** Milliseconds in which a window goes that tells nobody. */
const GOING = 600;
/** After so many, one that hasn't come was refused. */
const PATIENCE = 3000;

const STEP = 100;

/** In steps: back from an hour away, all that was due is due at once, before the phone has told what moved meanwhile. */
async function wait(milliseconds: number): Promise<false> {
  for (let left = milliseconds; left > 0; left -= STEP) await new Promise<void>((resolve) => setTimeout(resolve, STEP));
  return false;
}

/** Something that is told once. */
function moment() {
  let tell = () => {};
  const told = new Promise<true>((resolve) => {
    tell = () => resolve(true);
  });
  return { tell, told, within: (milliseconds: number) => Promise.race([told, wait(milliseconds)]) };
}

/**
 * Whether the screen around is the uppermost one, and what is drawn here no hidden part of it. An iPhone shows no window
 * of another: it would keep its turn for ever. Android closes a window with its screen, and doesn't bring it back.
 */
export const InSight = createContext(true);

/** Whether a window is on its way. One that loses its screen meanwhile stays for ever, unseen, and takes every touch. */
export const isComing = observedValue(false);

let before: Promise<unknown> = Promise.resolve();

/** `show` answers when what it has shown is gone. */
function inTurn(show: () => Promise<unknown>) {
  before = before.then(show).catch(() => {});
}

/** Whether a window that is wanted may be shown now, and what the phone tells of it. */
export function useTurn(isAsked: boolean) {
  const isInSight = useContext(InSight);
  const isWanted = isAsked && isInSight;
  const [isOpen, setOpen] = useState(false);
  const hear = useRef({ onShow: () => {}, onDismiss: () => {} });
  useEffect(() => {
    if (deviceOS !== 'ios' || !isWanted) return;
    let isOver = false;
    const end = moment();
    async function show() {
      if (isOver) return;
      const [come, gone] = [moment(), moment()];
      hear.current = { onShow: come.tell, onDismiss: gone.tell };
      setOpen(true);
      isComing.set(true);
      // Closed while it comes, it would stay, too.
      const hasCome = await come.within(PATIENCE);
      isComing.set(false);
      if (hasCome) await end.told;
      // Refused, as under a web page's own alert, it must ask again. Others may go first.
      else inTurn(show);
      setOpen(false);
      // One that has gone with its screen tells nothing.
      await gone.within(GOING);
    }
    inTurn(show);
    return () => {
      isOver = true;
      end.tell();
    };
  }, [isWanted]);
  return {
    isShown: deviceOS === 'ios' ? isOpen : isWanted,
    onShow: () => hear.current.onShow(),
    onDismiss: () => hear.current.onDismiss(),
  };
}

let touched = moment();
/** The screens were touched: nothing stands over them any more. */
export const tellTouch = () => touched.tell();

/** Opens what isn't the wallet's own. `open` answers when its user leaves it, or never: a share sheet may forget to. */
export function openInTurn<Answer>(open: () => Promise<Answer>): Promise<Answer> {
  if (deviceOS !== 'ios') return open();
  return new Promise((resolve, reject) => {
    inTurn(async () => {
      // It would stand before the lock, which comes a moment after the user does.
      await wait(2 * STEP);
      await whenUnlocked();
      touched = moment();
      const answer = open();
      answer.then(resolve, reject);
      await Promise.race([answer, touched.told]);
      await wait(GOING);
    });
  });
}
