/** Push notifications through OneSignal. Without its key in the settings there are none. */
import { type NotificationClickEvent, OneSignal } from 'react-native-onesignal';
import { setting } from '@/config/settings';

export interface PushStatus {
  /** This installation's id at the push service; empty until it has given one. */
  userId: string;
  /** The user lets notifications through. */
  enabled: boolean;
}

export type PushData = Record<string, unknown>;

let openedUnheard: PushData | undefined;
const openedListeners = new Set<(data: PushData) => void>();

/** Asks the user for the permission, then reports the status now and at every change. To be called once. */
export function startPush(onStatus: (status: PushStatus) => void) {
  const key = setting('ONE_SIGNAL_KEY');
  if (!key) return;
  OneSignal.initialize(key);
  // Pages from outside have no business above the wallet's own screens.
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
    if (!openedListeners.size) openedUnheard = data;
    for (const listener of openedListeners) listener(data);
  });
  OneSignal.Notifications.requestPermission(false);
}

/**
 * Hears the additional data of each notification that the user opens, also of one that was opened before there was a
 * listener: the notification that started the wallet waits behind the PIN. Answers the function that ends it.
 */
export function onPushOpened(listener: (data: PushData) => void): () => void {
  openedListeners.add(listener);
  if (openedUnheard) listener(openedUnheard);
  openedUnheard = undefined;
  return () => {
    openedListeners.delete(listener);
  };
}
