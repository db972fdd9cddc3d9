/** Browsers get no push notifications, because OneSignal's web client runs code that it loads from outside. */
import type { PushData, PushStatus } from './push';

export function startPush(_onStatus: (status: PushStatus) => void) {}

export const onPushOpened = (_listener: (data: PushData) => void) => () => {};
