/**
 * The windows that a phone shows over the app's screens. On an iPhone each is presented by the one below it, which can
 * present a single one. Who asks for another while that one is there, or still moves, is refused for good, without a word:
 * what was asked for is never seen, or leaves an invisible window that takes every touch.
 */

import type { Device, Note } from '../device';
import { drawnChildren, isModal, isOverlay, textOf } from '../screen/seen';
import type { Timers } from '../timers';
import type { View } from './viewManager';

/** Milliseconds that a window takes to come or to go. */
const MOVING = 400;

interface Window {
  name: string;
  phase: 'coming' | 'shown' | 'leaving';
  /** One that isn't the app's own, until its user leaves it. */
  onLeave?: () => void;
}

interface Options {
  device: Device;
  note: Note;
  setTimeout: Timers['setTimeout'];
  emit: (view: View, type: string) => void;
}

interface Host {
  view: View;
  /** The window that it stands in. */
  within?: View;
  isInSight: boolean;
}

/** A screen, too, may want to stand over the others as a window. */
const isWindow = (view: View) => isModal(view) || /modal/i.test(String(view.props.stackPresentation));

/** Every window that the app asks for. Those of a covered screen aren't in sight. */
function findHosts(views: readonly View[], within?: View, isInSight = true): Host[] {
  return views.flatMap((view) => {
    const drawn = drawnChildren(view);
    const host = isWindow(view) ? [{ view, within, isInSight }] : [];
    const below = view.children.flatMap((child) =>
      findHosts([child], isWindow(view) ? view : within, isInSight && drawn.includes(child)),
    );
    return [...host, ...below];
  });
}

export function createWindows({ device, note, setTimeout, emit }: Options) {
  const isIphone = device.os === 'ios';
  /** The lowest first. */
  let shown: Window[] = [];
  const stuck = (text: string) => note('STUCK', text);
  /** The view in which the app's PIN is asked, and the windows that it covers. What comes later stands before it. */
  let cover: { tag: number; windows: readonly Window[] } | undefined;
  const uncovered = () => shown.filter((window) => !cover?.windows.includes(window));

  function present(window: Window, on: Window | undefined, then = () => {}) {
    const presented = shown[on ? shown.indexOf(on) + 1 : 0];
    if (on && on.phase !== 'shown') return stuck(`${window.name} was asked for on ${on.name}, which is ${on.phase}`);
    if (presented) return stuck(`${window.name} was asked for while ${presented.name} is ${presented.phase}`);
    shown = [...shown, window];
    setTimeout(() => {
      window.phase = 'shown';
      // The app's own make way.
      if (cover && uncovered().includes(window) && window.onLeave)
        note('fault', `${window.name} stands before the PIN`);
      then();
    }, MOVING);
  }
  function dismiss(window: Window, then = () => {}) {
    const place = shown.indexOf(window);
    if (place < 0) return;
    const above = shown[place + 1];
    if (above) return stuck(`${above.name} goes in the place of ${window.name}, which stays and takes every touch`);
    if (window.phase === 'coming') return stuck(`${window.name} was closed while it was coming, and stays`);
    window.phase = 'leaving';
    setTimeout(() => {
      shown = shown.filter((other) => other !== window);
      then();
    }, MOVING);
  }

  const findOverlay = (views: readonly View[]): View | undefined =>
    views.find((view) => isOverlay(view) && view.children.length > 0) ??
    views.map(({ children }) => findOverlay(children)).find(Boolean);

  const hosts = new Map<number, Window & { view: View }>();
  function lookOnIphone(roots: readonly View[]) {
    const all = findHosts(roots);
    // Since the last drawing one may have gone, and the next one come.
    const overlay = findOverlay(roots);
    if (overlay?.tag !== cover?.tag) cover = overlay && { tag: overlay.tag, windows: shown };
    for (const [tag, window] of hosts) {
      const host = all.find(({ view }) => view.tag === tag);
      if (host && host.view.props.visible !== false) continue;
      hosts.delete(tag);
      // One that isn't drawn any more hears nothing.
      dismiss(window, () => host && isModal(host.view) && emit(host.view, 'topDismiss'));
    }
    for (const { view, within, isInSight } of all) {
      if (hosts.has(view.tag) || view.props.visible === false || !isInSight) continue;
      const name = `The window ${JSON.stringify(textOf(view).slice(0, 40))}`;
      const window = { name, view, phase: 'coming' as const };
      hosts.set(view.tag, window);
      present(window, within && hosts.get(within.tag), () => isModal(view) && emit(view, 'topShow'));
    }
  }
  const told = new Set<number>();
  function lookOnAndroid(roots: readonly View[]) {
    for (const { view, isInSight } of findHosts(roots)) {
      if (!isInSight)
        note('fault', `Android closes ${JSON.stringify(textOf(view).slice(0, 40))} for good with its screen`);
      if (!told.has(view.tag) && isModal(view)) emit(view, 'topShow');
      told.add(view.tag);
    }
  }

  return {
    /** After each drawing. */
    look: isIphone ? lookOnIphone : lookOnAndroid,
    /**
     * One that isn't the app's own, on whatever is uppermost. Answers when its user has left it: on Android at once, since
     * that shows it apart from the app.
     */
    open: (name: string, isOnLeaving = false) =>
      new Promise<void>((resolve) => {
        if (!isIphone) return resolve();
        const on = shown.findLast(({ phase }) => isOnLeaving || phase !== 'leaving');
        present({ name, phase: 'coming', onLeave: resolve }, on);
      }),
    /** The user leaves the uppermost one that isn't the app's own. False while there is none. */
    leave() {
      const window = uncovered().at(-1);
      if (!window?.onLeave || window.phase !== 'shown') return false;
      dismiss(window);
      // Told before it has gone.
      window.onLeave();
      return true;
    },
    /** Whether a touch reaches the app: not while a window moves, nor one of the phone's own. */
    takesTouches: () => uncovered().every(({ phase, onLeave }) => phase === 'shown' && !onLeave),
  };
}

export type Windows = ReturnType<typeof createWindows>;
