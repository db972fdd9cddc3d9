/** What a person sees and does. What isn't there yet is waited for. */
import { setTimeout as wait } from 'node:timers/promises';
import type { Alert, Device, Note } from './device';
import { createKeyboard } from './keyboard';
import { isField, isText, type View } from './native/viewManager';
import type { App } from './run';
import { isModal, isPressable, last, type Path, reachable, textOf, textsOf } from './screen/seen';

/** A test id, a name that is read out, or a whole text. */
export type What = string | RegExp;

const PATIENCE = 60_000;
/** In so many milliseconds a back end answers, or won't. */
const ANSWERING = 5_000;
/** The wallet takes what comes sooner for a second tap on the same thing. */
const BETWEEN_PRESSES = 500;

function isCalled(view: View, what: What) {
  const { testID, accessibilityLabel } = view.props;
  const text = isText(view) ? textOf(view) : '';
  return typeof what === 'string'
    ? [testID, accessibilityLabel, text].includes(what)
    : what.test(accessibilityLabel || text);
}

const isCamera = ({ type }: View) => /ExpoCamera/.test(type);

/** `crash` is what the app broke off with, or is stuck in: then nothing more will come. */
export function createHands(device: Device, note: Note, app: () => App, crash: () => string | undefined) {
  const { os, alerts } = device;
  const keyboard = createKeyboard(device, app);
  let changes = 0;

  const seen = () => reachable(app().views.roots());
  const texts = () => textsOf(seen());
  /** The uppermost of that name. */
  const find = (what: What): Path | undefined => seen().findLast((path) => isCalled(last(path), what));

  async function until<Found>(look: () => Found, failure: string): Promise<NonNullable<Found>> {
    const end = Date.now() + PATIENCE;
    for (;;) {
      const reason = crash();
      if (reason) throw new Error(reason);
      const found = look();
      if (found) return found;
      if (Date.now() > end) throw new Error(`${failure}. On the screen: ${texts().join(' | ').slice(0, 1500)}`);
      await wait(20);
    }
  }
  const see = (what: What) => until(() => find(what), `${what} was not seen`);
  const seeNoMore = (what: What) => until(() => !find(what), `${what} is still there`);

  /** Waits until the keyboard, if it is open, leaves the place in sight. */
  function uncovered(place: Path, what: What) {
    const placeNow = () => seen().find((path) => last(path).tag === last(place).tag) ?? place;
    return until(() => !keyboard.isOpen() || !keyboard.covers(placeNow()), `The keyboard covers ${what}`);
  }

  /** A finger on the uppermost thing of that name. */
  async function press(what: What) {
    const isPlace = (path: Path) => isCalled(last(path), what) && isPressable(path);
    const look = () => (app().takesTouches() ? seen().findLast(isPlace) : undefined);
    const place = await until(look, `${what} can't be pressed`);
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

  /** Replaces what stands in a field, which lies at or within what has the name. */
  async function type(what: What, text: string) {
    const path = await see(what);
    const within = (view: View, above: Path): Path | undefined =>
      isField(view) ? [...above, view] : view.children.map((child) => within(child, [...above, view])).find(Boolean);
    const place = within(last(path), path.slice(0, -1));
    if (!place || last(place).props.editable === false) throw new Error(`Nothing can be typed into ${what}`);
    const field = last(place);
    keyboard.focus(field);
    app().views.emit(field, 'topChange', { text, eventCount: ++changes });
    await uncovered(place, what);
  }

  return {
    ...{ see, seeNoMore, press, type, texts, find, seen },
    /** Waits until everything stands. */
    rest: () => until(() => app().takesTouches(), 'Something still moves'),
    frameOf: (view: View) => app().frameOf(view),
    /** It can be pressed as things stand, also while something is typed. */
    reach: async (what: What) => uncovered(await see(what), what),
    closeKeyboard: () => keyboard.focus(),
    keyboard,

    /** Holds a QR code before the camera. */
    async scan(data: string) {
      const camera = await until(() => seen().findLast((path) => isCamera(last(path))), 'The camera is not open');
      app().views.emit(last(camera), 'topBarcodeScanned', { data, type: 'qr' });
    },

    /** Presses a button of the phone's own alert, and answers the alert. */
    async answer(button: string): Promise<Alert> {
      const alert = await until(() => alerts.shift(), `No alert with ${button}`);
      const index = alert.buttons.indexOf(button);
      if (index < 0) throw new Error(`The alert ${JSON.stringify(alert)} has no ${button}`);
      alert.answer(index);
      return alert;
    },

    /** Done with a share sheet or a web page that an iPhone shows over the app, or with what was chosen there. */
    async leaveSheet(choice?: 'Save Image') {
      await until(() => app().windows.leave(), 'There is nothing over the app');
      if (choice) app().permissions.ask('photos');
    },

    /** Android's back key: the uppermost window takes it, else the app. */
    back() {
      const window = seen().flat().findLast(isModal);
      if (window) app().views.emit(window, 'topRequestClose');
      else app().emit('hardwareBackPress');
    },

    /** The user looks at something else for a while. `meanwhile` is what the phone's own switcher sees. */
    async goAway(seconds: number, meanwhile: () => unknown = () => {}) {
      const tell = (state: string) => app().emit('appStateDidChange', { app_state: state });
      if (os === 'ios') tell('inactive');
      tell('background');
      app().leave();
      await meanwhile();
      // What is on its way comes while the app is away, if it comes at all.
      for (const end = Date.now() + ANSWERING; app().isWaiting() && Date.now() < end; ) await wait(20);
      app().comeBack(seconds * 1000);
      const { Date: clock } = app().world.global;
      const { now } = clock;
      clock.now = () => now() + seconds * 1000;
      tell('active');
    },
  };
}
