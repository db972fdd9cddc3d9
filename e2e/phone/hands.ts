/**
 * The actions of a user on the simulated phone, and the views and texts that the user can see. Each action first waits
 * until the view that it needs is visible.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Alert, Device, Note } from './device';
import { createKeyboard } from './keyboard';
import { isField, isText, type View } from './native/viewManager';
import type { App } from './run';
import { isModal, isPressable, last, type Path, reachable, textOf, textsOf } from './screen/seen';

/** Selects a view: by its test id, by its accessibility label, or by its whole text. */
export type Selector = string | RegExp;

const WAIT_TIMEOUT = 60_000;
/** Milliseconds within which the back ends reply, if they reply at all. */
const REPLY_TIMEOUT = 5_000;
/**
 * Milliseconds by which the app's clock moves forward before each press. Otherwise the wallet would ignore the press as
 * the second tap of a double tap.
 */
const BETWEEN_PRESSES = 500;

function isCalled(view: View, what: Selector) {
  const { testID, accessibilityLabel } = view.props;
  const text = isText(view) ? textOf(view) : '';
  return typeof what === 'string'
    ? [testID, accessibilityLabel, text].includes(what)
    : what.test(accessibilityLabel || text);
}

const isCamera = ({ type }: View) => /ExpoCamera/.test(type);

/**
 * Creates the actions that a test can perform on the phone, such as pressing a button or scanning a QR code. `crash`
 * returns why the app has crashed or hangs, if it does. In that case, actions that wait for something fail at once.
 */
export function createHands(device: Device, note: Note, app: () => App, crash: () => string | undefined) {
  const { os, alerts } = device;
  const keyboard = createKeyboard(device, app);
  let changes = 0;

  const seen = () => reachable(app().views.roots());
  const texts = () => textsOf(seen());
  /** Returns the topmost view that matches. */
  const find = (what: Selector): Path | undefined => seen().findLast((path) => isCalled(last(path), what));

  async function until<Found>(check: () => Found, failure: string): Promise<NonNullable<Found>> {
    const end = Date.now() + WAIT_TIMEOUT;
    for (;;) {
      const reason = crash();
      if (reason) throw new Error(reason);
      const found = check();
      if (found) return found;
      if (Date.now() > end) throw new Error(`${failure}. On the screen: ${texts().join(' | ').slice(0, 1500)}`);
      await wait(20);
    }
  }
  const see = (what: Selector) => until(() => find(what), `${what} was not seen`);
  const seeNoMore = (what: Selector) => until(() => !find(what), `${what} is still there`);

  /** Waits until the keyboard doesn't cover the view. */
  function uncovered(place: Path, what: Selector) {
    const placeNow = () => seen().find((path) => last(path).tag === last(place).tag) ?? place;
    return until(() => !keyboard.isOpen() || !keyboard.covers(placeNow()), `The keyboard covers ${what}`);
  }

  /** Presses the topmost view that matches, as soon as it can be pressed. */
  async function press(what: Selector) {
    const isPlace = (path: Path) => isCalled(last(path), what) && isPressable(path);
    const findPlace = () => (app().takesTouches() ? seen().findLast(isPlace) : undefined);
    const place = await until(findPlace, `${what} can't be pressed`);
    await uncovered(place, what);
    const view = last(place);
    app().skip(BETWEEN_PRESSES);
    const at = { pageX: 10, pageY: 10, locationX: 1, locationY: 1 };
    const touch = { identifier: 0, target: view.tag, timestamp: Date.now(), force: 1, ...at };
    const event = (touches: object[]) => ({ ...touch, touches, changedTouches: [touch], targetTouches: touches });
    app().views.emit(view, 'topTouchStart', event([touch]));
    await wait(20);
    const isTakenByList = keyboard.isOpen() && /ScrollView/.test(app().views.responder()?.type ?? '');
    if (isTakenByList) note('keyboard', `the first tap on ${what} closes it, only a second one would press`);
    app().views.emit(view, 'topTouchEnd', event([]));
    await wait(20);
  }

  /** Replaces the text of a field and returns the field. `what` selects the field or a view that contains it. */
  async function type(what: Selector, text: string) {
    const path = await see(what);
    const within = (view: View, above: Path): Path | undefined =>
      isField(view) ? [...above, view] : view.children.map((child) => within(child, [...above, view])).find(Boolean);
    const place = within(last(path), path.slice(0, -1));
    if (!place || last(place).props.editable === false) throw new Error(`Nothing can be typed into ${what}`);
    const field = last(place);
    keyboard.focus(field);
    app().views.emit(field, 'topChange', { text, eventCount: ++changes });
    await uncovered(place, what);
    return field;
  }

  return {
    see,
    seeNoMore,
    press,
    type,
    /** Types a text and presses the return key. */
    async enter(what: Selector, text: string) {
      app().views.emit(await type(what, text), 'topSubmitEditing', { text });
    },
    texts,
    find,
    seen,
    /** Waits until all screens and windows have finished their animations, so that the app accepts touches. */
    rest: () => until(() => app().takesTouches(), 'Something still moves'),
    frameOf: (view: View) => app().frameOf(view),
    /** Waits until the view is there and the keyboard doesn't cover it. */
    reach: async (what: Selector) => uncovered(await see(what), what),
    closeKeyboard: () => keyboard.focus(),
    keyboard,

    /** Holds a QR code in front of the camera. */
    async scan(data: string) {
      const camera = await until(() => seen().findLast((path) => isCamera(last(path))), 'The camera is not open');
      app().views.emit(last(camera), 'topBarcodeScanned', { data, type: 'qr' });
    },

    /** Waits for an alert of the phone, presses one of its buttons, and returns the alert. */
    async answer(button: string): Promise<Alert> {
      const alert = await until(() => alerts.shift(), `No alert with ${button}`);
      const index = alert.buttons.indexOf(button);
      if (index < 0) throw new Error(`The alert ${JSON.stringify(alert)} has no ${button}`);
      alert.answer(index);
      return alert;
    },

    /**
     * Closes the share sheet or web page that an iPhone shows above the app. If `choice` is "Save Image", the user
     * saves the shared picture, for which the app needs permission to add photos.
     */
    async leaveSheet(choice?: 'Save Image') {
      await until(() => app().windows.closeSystemWindow(), 'There is nothing over the app');
      if (choice) app().permissions.ask('photos');
    },

    /** Presses Android's back key. The topmost modal window handles the key, or the app if no modal window is open. */
    back() {
      const window = seen().flat().findLast(isModal);
      if (window) app().views.emit(window, 'topRequestClose');
      else app().emit('hardwareBackPress');
    },

    /**
     * Moves the app to the background for some seconds. Calls `meanwhile` while the app is in the background, so that
     * tests can check what the phone's app switcher would show.
     */
    async goAway(seconds: number, meanwhile: () => unknown = () => {}) {
      const tell = (state: string) => app().emit('appStateDidChange', { app_state: state });
      if (os === 'ios') tell('inactive');
      tell('background');
      app().leave();
      await meanwhile();
      // Waits for the replies to the app's pending requests, because on a phone they would arrive while the app is in
      // the background. Requests that get no reply within `REPLY_TIMEOUT` never get one.
      for (const end = Date.now() + REPLY_TIMEOUT; app().isWaiting() && Date.now() < end; ) await wait(20);
      app().comeBack(seconds * 1000);
      app().skip(seconds * 1000);
      const { Date: clock } = app().world.global;
      const { now } = clock;
      clock.now = () => now() + seconds * 1000;
      tell('active');
    },
  };
}
