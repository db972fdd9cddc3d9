/** A browser gets no notifications: the push service's client for pages runs code that it loads from outside. */
import type { PushData, PushStatus } from './push';

export function startPush(_onStatus: (status: PushStatus) => void) {}

export const onPushOpened = (_listener: (data: PushData) => void) => () => {};
