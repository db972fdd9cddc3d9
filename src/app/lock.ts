/** Locks the wallet when the app comes back after some time in the background. */
import { Keyboard } from 'react-native';
import { ASK_PIN_TIME_LIMIT } from '@/config/constants';
import { logError } from '@/config/logging';
import { isLocked, lockPinModal, testPin } from '@/navigation/pin';
import { type AppStateName, isAppInFront, onAppStateChange } from '@/platform/appState';
import { statusStore } from '@/wallet/status/statusStore';

let lastState: AppStateName | undefined;
let leftAt = 0;

/**
 * Called when the app's state changes. An iPhone reports "inactive" before "background", so the time away begins at the
 * first state that isn't "active".
 */
export function handleAppStateChange(state: AppStateName) {
  const before = lastState;
  lastState = state;
  if (state !== 'active') {
    if (before === undefined || before === 'active') leftAt = Date.now();
    return;
  }
  const away = Date.now() - leftAt;
  // A negative time means that the clock was set back. The real time away is unknown then, so the wallet is locked.
  const isLong = away >= ASK_PIN_TIME_LIMIT || away < 0;
  if (before === undefined || before === 'active' || !isLong || !statusStore.alwaysAskPin || isLocked()) return;
  Keyboard.dismiss();
  lockPinModal({ testInput: testPin }).catch((error) => logError('cv_pinModal_error', error));
}

/**
 * Starts to watch how long the app is in the background. Must be called as soon as the PIN was entered or a wallet was
 * created. The user may leave the app while the wallet is still loading, or may have left it already.
 */
export function lockAfterAbsence() {
  if (!isAppInFront()) handleAppStateChange('background');
  onAppStateChange(handleAppStateChange);
}
