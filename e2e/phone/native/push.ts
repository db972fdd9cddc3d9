/** Fake for the client of the push service. */
import { randomUUID } from 'node:crypto';
import type { Device } from '../device';
import type { Timers } from '../timers';
import { type FakeModule, noOps } from './twins';

type Listener = (payload: unknown) => void;

/** Milliseconds until the push service has assigned an id to a new phone. */
const ID_DELAY = 200;

export function pushModule(
  device: Device,
  setTimeout: Timers['setTimeout'],
): { module: FakeModule; tap: (data: object) => void } {
  const listeners = new Map<string, Set<Listener>>();
  /** Returns an event in the library's newer form: a function that adds a listener and returns the subscription. */
  const event = (name: string) => (listener: Listener) => {
    const all = listeners.get(name) ?? new Set();
    listeners.set(name, all.add(listener));
    return { remove: () => all.delete(listener) };
  };
  const EVENTS = [
    'onPermissionChanged',
    'onSubscriptionChanged',
    'onUserStateChanged',
    'onNotificationWillDisplay',
    'onNotificationClicked',
    'onInAppMessageClicked',
    'onInAppMessageWillDisplay',
    'onInAppMessageDidDisplay',
    'onInAppMessageWillDismiss',
    'onInAppMessageDidDismiss',
  ];
  let isListening = false;
  const tell = () => {
    if (!isListening || !device.openedPush) return;
    const notification = { additionalData: device.openedPush };
    device.openedPush = null;
    for (const listener of listeners.get('onNotificationClicked') ?? []) listener({ notification, result: {} });
  };
  function assignId() {
    device.pushId = randomUUID();
    const current = { id: device.pushId, token: 'token', optedIn: true };
    const previous = { id: '', token: '', optedIn: false };
    for (const listener of listeners.get('onSubscriptionChanged') ?? []) listener({ previous, current });
  }
  return {
    module: {
      initialize() {
        if (!device.pushId) setTimeout(assignId, ID_DELAY);
      },
      ...noOps('paused', 'addPushSubscriptionObserver', 'addUserStateObserver', 'addPermissionObserver'),
      ...noOps('addNotificationForegroundLifecycleListener', 'addInAppMessageClickListener'),
      ...noOps('addInAppMessagesLifecycleListener'),
      ...Object.fromEntries(EVENTS.map((name) => [name, event(name)])),
      /** Begins to report tapped notifications to the app. If the user tapped one earlier, reports it now. */
      addNotificationClickListener() {
        isListening = true;
        queueMicrotask(tell);
      },
      getPushSubscriptionId: async () => device.pushId || null,
      getPushSubscriptionToken: async () => 'token',
      getOptedIn: async () => true,
      hasNotificationPermission: async () => false,
      permissionNative: async () => 0,
      async requestNotificationPermission() {
        device.asked.push('notifications');
        return true;
      },
    },
    tap(data) {
      device.openedPush = data;
      tell();
    },
  };
}
