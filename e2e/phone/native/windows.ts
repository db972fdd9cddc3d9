/**
 * The windows that a phone shows above the app's screens. On an iPhone, each window is presented by the one below it,
 * and can present only one window itself. If the app requests another window while one is open or still moving, the
 * iPhone refuses it permanently and without an error. The new window never appears, or stays invisible and takes every
 * touch.
 */

import type { Device, Note } from '../device';
import { drawnChildren, isModal, isOverlay, textOf } from '../screen/seen';
import type { Timers } from '../timers';
import type { View } from './viewManager';

/** Milliseconds that a window needs to appear or to disappear. */
const MOVING = 400;

interface Window {
  name: string;
  phase: 'coming' | 'shown' | 'leaving';
  /**
   * Called when the user closes the window. Set only for windows of the phone, such as a share sheet, and not for the
   * app's own.
   */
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
  /** The window that contains this one. */
  within?: View;
  isInSight: boolean;
}

/** Returns whether the view is a window. A screen can be presented as a window, too. */
const isWindow = (view: View) => isModal(view) || /modal/i.test(String(view.props.stackPresentation));

/**
 * Finds all views that React Native shows as windows. `isInSight` is false for those that belong to a covered screen.
 */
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
  /** The open windows, the lowest first. */
  let shown: Window[] = [];
  const stuck = (text: string) => note('STUCK', text);
  /**
   * The overlay in which the wallet asks for the PIN, and the windows that were open when it appeared. Windows that
   * open later are in front of the overlay.
   */
  let cover: { tag: number; windows: readonly Window[] } | undefined;
  const uncovered = () => shown.filter((window) => !cover?.windows.includes(window));

  function present(window: Window, on: Window | undefined, then = () => {}) {
    const presented = shown[on ? shown.indexOf(on) + 1 : 0];
    if (on && on.phase !== 'shown') return stuck(`${window.name} was asked for on ${on.name}, which is ${on.phase}`);
    if (presented) return stuck(`${window.name} was asked for while ${presented.name} is ${presented.phase}`);
    shown = [...shown, window];
    setTimeout(() => {
      window.phase = 'shown';
      // A window of the phone, such as a share sheet, must not appear in front of the PIN. The app's own windows are no
      // problem, because the app closes them when it asks for the PIN.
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
  function updateOnIphone(roots: readonly View[]) {
    const all = findHosts(roots);
    // Compares the tags, because one overlay may have been replaced by another since the last layout.
    const overlay = findOverlay(roots);
    if (overlay?.tag !== cover?.tag) cover = overlay && { tag: overlay.tag, windows: shown };
    for (const [tag, window] of hosts) {
      const host = all.find(({ view }) => view.tag === tag);
      if (host && host.view.props.visible !== false) continue;
      hosts.delete(tag);
      // A window whose view was removed can't receive an event.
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
  const reported = new Set<number>();
  function updateOnAndroid(roots: readonly View[]) {
    for (const { view, isInSight } of findHosts(roots)) {
      if (!isInSight)
        note('fault', `Android closes ${JSON.stringify(textOf(view).slice(0, 40))} for good with its screen`);
      if (!reported.has(view.tag) && isModal(view)) emit(view, 'topShow');
      reported.add(view.tag);
    }
  }

  return {
    /** Called after each layout. Opens and closes windows as the app's views require. */
    update: isIphone ? updateOnIphone : updateOnAndroid,
    /**
     * Opens a window of the phone, such as a share sheet, above the topmost window. Resolves when the user has closed
     * it. On Android it resolves at once, because Android shows such a window separately from the app. With
     * `isOnLeaving`, the window is also opened above one that is just closing, which an iPhone refuses.
     */
    open: (name: string, isOnLeaving = false) =>
      new Promise<void>((resolve) => {
        if (!isIphone) return resolve();
        const on = shown.findLast(({ phase }) => isOnLeaving || phase !== 'leaving');
        present({ name, phase: 'coming', onLeave: resolve }, on);
      }),
    /**
     * Closes the topmost window, as the user would, if it is one of the phone's own. Returns false if there is none.
     */
    leave() {
      const window = uncovered().at(-1);
      if (!window?.onLeave || window.phase !== 'shown') return false;
      dismiss(window);
      // The phone notifies the app before the window has disappeared.
      window.onLeave();
      return true;
    },
    /** Returns whether touches reach the app. They don't while a window is moving or a window of the phone is open. */
    takesTouches: () => uncovered().every(({ phase, onLeave }) => phase === 'shown' && !onLeave),
  };
}

export type Windows = ReturnType<typeof createWindows>;
