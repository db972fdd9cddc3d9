/**
 * Does nothing: there are no push notifications in a browser, because OneSignal's web client would run code loaded from
 * another server.
 */
import type { PushData, PushStatus } from './push';

export function startPush(_onStatus: (status: PushStatus) => void) {}

export const onPushOpened = (_listener: (data: PushData) => void) => () => {};
