/**
 * The modal windows that a phone shows above the app's screens: the app's own, and system windows such as the share
 * sheet. On an iPhone, each window is opened from the window below it.
 *
 * An iPhone refuses to open a window, without an error, if the window below already shows another one, or if one of
 * them is still appearing or disappearing. The refused window never appears, or stays invisible and blocks all touches.
 * The tests record such a refusal as "STUCK".
 */

import type { Device, Note } from '../device';
import { drawnChildren, isModal, isOverlay, textOf } from '../screen/seen';
import type { Timers } from '../timers';
import type { View } from './viewManager';

/** Duration in milliseconds of the animation with which a window appears or disappears. */
const ANIMATION_TIME = 400;

interface Window {
  name: string;
  phase: 'coming' | 'shown' | 'leaving';
  /** Called when the user closes the window. Set only for system windows, such as the share sheet. */
  onClose?: () => void;
}

interface Options {
  device: Device;
  note: Note;
  setTimeout: Timers['setTimeout'];
  emit: (view: View, type: string) => void;
}

interface Host {
  view: View;
  /** The window in which this window's view lies. Undefined if the view lies directly in the app's screens. */
  within?: View;
  isInSight: boolean;
}

/** Returns whether the phone shows the view as a modal window. That can be a whole screen, too. */
const isWindow = (view: View) => isModal(view) || /modal/i.test(String(view.props.stackPresentation));

/**
 * Finds all views that the phone shows as modal windows. `isInSight` is false if a view lies in a screen that another
 * screen covers.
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
  /** The open windows, from the lowest to the topmost. */
  let shown: Window[] = [];
  const stuck = (text: string) => note('STUCK', text);
  /**
   * The overlay in which the wallet asks for the PIN, and the windows that were open when the overlay appeared. The
   * overlay covers these windows, but not those that open later.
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
      // A system window, such as the share sheet, must not appear in front of the PIN. The app's own windows are no
      // problem, because the app closes them when it asks for the PIN.
      if (cover && uncovered().includes(window) && window.onClose)
        note('fault', `${window.name} stands before the PIN`);
      then();
    }, ANIMATION_TIME);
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
    }, ANIMATION_TIME);
  }

  const findOverlay = (views: readonly View[]): View | undefined =>
    views.find((view) => isOverlay(view) && view.children.length > 0) ??
    views.map(({ children }) => findOverlay(children)).find(Boolean);

  const hosts = new Map<number, Window & { view: View }>();
  function updateOnIphone(roots: readonly View[]) {
    const all = findHosts(roots);
    // Compares the tags, because the overlay may have been replaced by a new one since the last layout.
    const overlay = findOverlay(roots);
    if (overlay?.tag !== cover?.tag) cover = overlay && { tag: overlay.tag, windows: shown };
    for (const [tag, window] of hosts) {
      const host = all.find(({ view }) => view.tag === tag);
      if (host && host.view.props.visible !== false) continue;
      hosts.delete(tag);
      // If the window's view was removed, no view is left that could receive the event.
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
     * Opens a system window, such as the share sheet, above the topmost window. Resolves when the user has closed the
     * system window. On Android, resolves at once, because Android shows system windows separately from the app.
     *
     * While another window is closing, an iPhone can't open a system window. `isOnLeaving` only changes how that
     * failure is described.
     */
    open: (name: string, isOnLeaving = false) =>
      new Promise<void>((resolve) => {
        if (!isIphone) return resolve();
        const on = shown.findLast(({ phase }) => isOnLeaving || phase !== 'leaving');
        present({ name, phase: 'coming', onClose: resolve }, on);
      }),
    /** Closes the topmost window, as a user would, if it is a system window. Otherwise returns false. */
    closeSystemWindow() {
      const window = uncovered().at(-1);
      if (!window?.onClose || window.phase !== 'shown') return false;
      dismiss(window);
      // The phone notifies the app when the window begins to disappear, not when it has disappeared.
      window.onClose();
      return true;
    },
    /**
     * Returns whether touches reach the app. They don't while a window is appearing or disappearing, or while a system
     * window such as the share sheet is open.
     */
    takesTouches: () => uncovered().every(({ phase, onClose }) => phase === 'shown' && !onClose),
  };
}

export type Windows = ReturnType<typeof createWindows>;
