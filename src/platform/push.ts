/** Push notifications through OneSignal. They are disabled if the settings contain no OneSignal key. */
import { type NotificationClickEvent, OneSignal } from 'react-native-onesignal';
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';

export interface PushStatus {
  /** Id of this installation at OneSignal. Empty until OneSignal has assigned one. */
  userId: string;
  /** Whether the user allows notifications. */
  enabled: boolean;
}

export type PushData = Record<string, unknown>;

let unhandledData: PushData | undefined;
const openedListeners = new Set<(data: PushData) => void>();

/**
 * Starts push notifications and asks the user for permission. Calls `onStatus` at the beginning and after each change.
 * Must be called only once.
 */
export function startPush(onStatus: (status: PushStatus) => void) {
  const key = setting('ONE_SIGNAL_KEY');
  if (!key) return;
  OneSignal.initialize(key);
  // Disables OneSignal's in-app messages. They are web pages from another server, which would cover the wallet's own
  // screens.
  OneSignal.InAppMessages.setPaused(true);

  const { pushSubscription } = OneSignal.User;
  async function report() {
    try {
      const userId = (await pushSubscription.getIdAsync()) ?? '';
      onStatus({ userId, enabled: await pushSubscription.getOptedInAsync() });
    } catch (error) {
      logError('cv_push_error', error);
    }
  }
  pushSubscription.addEventListener('change', report);
  void report();

  OneSignal.Notifications.addEventListener('click', ({ notification }: NotificationClickEvent) => {
    const data = { ...notification.additionalData };
    if (!openedListeners.size) unhandledData = data;
    for (const listener of openedListeners) listener(data);
  });
  OneSignal.Notifications.requestPermission(false).catch((error) => logError('cv_push_error', error));
}

/**
 * Calls the listener with the additional data of each notification that the user opens. If a notification was opened
 * before there was a listener, calls the listener with it immediately. For example, a notification that starts the
 * wallet is handled only after the user has entered the PIN. Returns a function that removes the listener.
 */
export function onPushOpened(listener: (data: PushData) => void): () => void {
  openedListeners.add(listener);
  if (unhandledData) listener(unhandledData);
  unhandledData = undefined;
  return () => {
    openedListeners.delete(listener);
  };
}
