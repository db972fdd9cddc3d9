/** Runs the app once, from its start until the phone ends it. */
import { scriptOf } from './bundle';
import type { Device, Note } from './device';
import { createWorld } from './engine/world';
import { createNative } from './native/native';
import { createPermissions } from './native/permissions';
import { createViewManager, type Frame, type View } from './native/viewManager';
import { createWebPages, isWebView } from './native/webPages';
import { createWindows } from './native/windows';
import { createLayout, type Place } from './screen/layout';
import { createTimers, type WhileRunning } from './timers';

interface Options {
  device: Device;
  note: Note;
  sandboxUrl: string;
  restart: () => void;
  onCommand: (view: View, name: string) => void;
}

const NOWHERE: Frame = { x: 0, y: 0, width: 0, height: 0 };

export function startApp({ device, sandboxUrl, restart, onCommand, ...options }: Options) {
  let hasEnded = false;
  const note: Note = (kind, text) => hasEnded || options.note(kind, text);
  const crash = (error: unknown) =>
    note('CRASH', error instanceof Object && 'stack' in error ? String(error.stack) : String(error));
  let skipped = 0;
  const now = () => performance.now() + skipped;
  const timers = createTimers(crash);
  /** The phone's own timers, which continue while the app is in the background. */
  const { functions: phone, ...phoneTimers } = createTimers(crash);
  const unanswered = new Set<unknown>();
  /**
   * Passes the result of a request to the app. After the phone has ended the app, its requests continue, but their
   * results are dropped.
   */
  const whileRunning: WhileRunning = (answer) =>
    new Promise((resolve, reject) => {
      unanswered.add(answer);
      answer
        .finally(() => unanswered.delete(answer))
        .then(
          (value) => hasEnded || resolve(value),
          (error) => hasEnded || reject(error),
        );
    });
  const layOut = createLayout(device);
  let places = new Map<number, Place>();
  let isLayoutDue = false;
  /** The layout that was last reported to each view, by the view's tag. */
  const reportedLayouts = new Map<number, string>();

  const views = createViewManager({
    os: device.os,
    note,
    frameOf: ({ tag }) => places.get(tag) ?? NOWHERE,
    onCommand: (view, name, given) =>
      phone.setTimeout(() => (isWebView(view) ? webPages.command(name, given) : onCommand(view, name))),
    onCommit() {
      if (isLayoutDue) return;
      isLayoutDue = true;
      phone.setTimeout(() => {
        isLayoutDue = false;
        places = layOut(views.roots());
        windows.update(views.roots());
        for (const root of views.roots()) reportLayout(root);
      }, 4);
    },
  });
  const windows = createWindows({ device, note, setTimeout: phone.setTimeout, emit: views.emit });
  /**
   * Reports the layout to each view that listens, if the layout has changed. Also updates the web view, and records
   * which screens are shown.
   */
  function reportLayout(view: View, isShown = true) {
    const layout = places.get(view.tag)?.local;
    const news = JSON.stringify(layout);
    if (view.props.onLayout && layout && reportedLayouts.get(view.tag) !== news) {
      reportedLayouts.set(view.tag, news);
      views.emit(view, 'topLayout', { layout });
    }
    if (isWebView(view)) webPages.update(view, isShown);
    if (view.type === 'RNSScreen') device.screens.add(String(view.props.screenId));
    // Views that are only fading in pass touches to their children.
    const isHidden = view.props.opacity === 0 && view.props.pointerEvents === 'none';
    for (const child of view.children) reportLayout(child, isShown && !isHidden);
  }

  const permissions = createPermissions(device, note);
  const callable = new Map<string, () => Record<string, (...given: unknown[]) => void>>();
  const webPages = createWebPages({
    device,
    note,
    permissions,
    sandboxUrl,
    emit: views.emit,
    callModule: (name, method, payload) => callable.get(name)?.()[method]?.(payload),
  });
  const native = createNative({
    device,
    note,
    timers: timers.functions,
    setTimeout: phone.setTimeout,
    views,
    windows,
    permissions,
    sandboxUrl,
    now,
    restart,
    whileRunning,
  });
  const world = createWorld({
    ...native.globals,
    RN$registerCallableModule: callable.set.bind(callable),
    // The wallet hides the errors that it handles, but calls this function with them if the function exists.
    onHandledFailure: (event: string, error: unknown) =>
      note('handled', `${event}: ${error instanceof Object && 'stack' in error ? error.stack : error}`),
  });
  try {
    scriptOf(device.os).runInContext(world);
    callable.get('AppRegistry')?.().runApplication?.('main', { rootTag: 1, initialProps: {}, fabric: true });
  } catch (error) {
    crash(error);
  }

  return {
    views,
    windows,
    permissions,
    world,
    openPush: native.push.tap,
    /** Returns the document of the web page that the app shows. */
    webPage: webPages.document,
    pageDialogs: webPages.dialogs,
    frameOf: ({ tag }: View) => places.get(tag),
    /** Sends an event of the native side to all of the app's listeners. */
    emit: (name: string, ...given: unknown[]) => world.__rctDeviceEventEmitter.emit(name, ...given),
    /** Moves the app's clock forward. */
    skip(milliseconds: number) {
      skipped += milliseconds;
    },
    /**
     * Pauses the app's timers until `comeBack` is called with the time that the app was in the background, in
     * milliseconds.
     */
    leave: timers.leave,
    comeBack(milliseconds: number) {
      // Windows and animations that were moving when the app went to the background have finished by now.
      phoneTimers.leave();
      phoneTimers.comeBack(milliseconds);
      timers.comeBack(milliseconds);
    },
    isWaiting: () => unanswered.size > 0,
    /**
     * Returns whether touches reach the app. They don't while a new layout is pending, while a window is appearing or
     * disappearing, or while a system window such as the share sheet is open.
     */
    takesTouches: () => !isLayoutDue && windows.takesTouches(),
    end() {
      hasEnded = true;
      timers.endAll();
      phoneTimers.endAll();
      device.alerts.length = 0;
      webPages.close();
      native.close();
    },
  };
}

export type App = ReturnType<typeof startApp>;
