/**
 * Whatever an iPhone shows over the wallet's screens waits here for its turn: windows, share sheets, web pages. It shows
 * one at a time, and refuses without a word what is asked for while another one is still there, or still moves. Other
 * phones and browsers show one over the other.
 */
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { deviceOS } from '../device';

/** Milliseconds in which a window goes that tells nobody. */
const GOING = 600;
/** After so many, one that hasn't come was refused. */
const PATIENCE = 3000;

const wait = (milliseconds: number) => new Promise<false>((resolve) => setTimeout(resolve, milliseconds, false));

/** Something that is told once. */
function moment() {
  let tell = () => {};
  const told = new Promise<true>((resolve) => {
    tell = () => resolve(true);
  });
  return { tell, told, within: (milliseconds: number) => Promise.race([told, wait(milliseconds)]) };
}

/** Whether the screen around is the uppermost one. An iPhone shows no window of another: it would keep its turn for ever. */
export const InSight = createContext(true);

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
    const [come, end, gone] = [moment(), moment(), moment()];
    inTurn(async () => {
      if (isOver) return;
      hear.current = { onShow: come.tell, onDismiss: gone.tell };
      setOpen(true);
      // Closed while it comes, it would stay for ever. Refused, as under a web page's own alert, it must ask again.
      while (!(await come.within(PATIENCE)) && !isOver) {
        setOpen(false);
        await wait(0);
        setOpen(true);
      }
      await end.told;
      setOpen(false);
      // One that has gone with its screen tells nothing.
      await gone.within(GOING);
    });
    return () => {
      isOver = true;
      end.tell();
    };
  }, [isWanted]);
  return {
    isShown: deviceOS === 'ios' ? isOpen : isAsked,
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
      touched = moment();
      const answer = open();
      answer.then(resolve, reject);
      await Promise.race([answer, touched.told]);
      await wait(GOING);
    });
  });
}
