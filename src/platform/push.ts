/** Push notifications through OneSignal. Disabled if the settings contain no key for it. */
import { type NotificationClickEvent, OneSignal } from 'react-native-onesignal';
import { setting } from '@/config/settings';

export interface PushStatus {
  /** Id of this installation at the push service. Empty until the service has assigned one. */
  userId: string;
  /** Whether the user allows notifications. */
  enabled: boolean;
}

export type PushData = Record<string, unknown>;

let unhandledData: PushData | undefined;
const openedListeners = new Set<(data: PushData) => void>();

/** Asks the user for permission, then calls `onStatus` now and at every change. Call this once. */
export function startPush(onStatus: (status: PushStatus) => void) {
  const key = setting('ONE_SIGNAL_KEY');
  if (!key) return;
  OneSignal.initialize(key);
  // Turns off OneSignal's in-app messages: they are web pages from outside, which would cover the wallet's own screens.
  OneSignal.InAppMessages.setPaused(true);

  const { pushSubscription } = OneSignal.User;
  const report = async () =>
    onStatus({
      userId: (await pushSubscription.getIdAsync()) ?? '',
      enabled: await pushSubscription.getOptedInAsync(),
    });
  pushSubscription.addEventListener('change', report);
  report();

  OneSignal.Notifications.addEventListener('click', ({ notification }: NotificationClickEvent) => {
    const data = { ...notification.additionalData };
    if (!openedListeners.size) unhandledData = data;
    for (const listener of openedListeners) listener(data);
  });
  OneSignal.Notifications.requestPermission(false);
}

/**
 * Calls the listener with the additional data of each notification that the user opens. This includes one that was
 * opened before there was a listener: the notification that started the wallet waits until the PIN was entered. Returns
 * a function that removes the listener.
 */
export function onPushOpened(listener: (data: PushData) => void): () => void {
  openedListeners.add(listener);
  if (unhandledData) listener(unhandledData);
  unhandledData = undefined;
  return () => {
    openedListeners.delete(listener);
  };
}
