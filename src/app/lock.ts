/** Locks the wallet when the user was away for a while. */
import { Keyboard } from 'react-native';
import { ASK_PIN_TIME_LIMIT } from '@/config/constants';
import { isLocked, lockPinModal, testPin } from '@/navigation/pin';
import type { AppStateName } from '@/platform/appState';
import { statusStore } from '@/wallet/status/statusStore';

let lastState: AppStateName | undefined;
let leftAt = 0;

/** An iPhone is away from "inactive" on. */
export function handleAppStateChange(state: AppStateName) {
  const before = lastState;
  lastState = state;
  if (state !== 'active') {
    if (before === undefined || before === 'active') leftAt = Date.now();
    return;
  }
  const away = Date.now() - leftAt;
  // A clock that was set back proves nothing.
  const isLong = away >= ASK_PIN_TIME_LIMIT || away < 0;
  if (before === undefined || before === 'active' || !isLong || !statusStore.alwaysAskPin || isLocked()) return;
  Keyboard.dismiss();
  lockPinModal({ testInput: testPin });
}
