/** The PIN screen above everything else: to confirm an operation, and to lock the wallet. */
import { Keyboard } from 'react-native';
import { ASK_PIN_TIME_LIMIT } from '@/config/constants';
import { logError } from '@/config/logging';
import { trackScreen } from '@/platform/analytics';
import type { AppStateName } from '@/platform/appState';
import { dismissOverlay, onVisibilityChange, showOverlay } from '@/platform/navigation/navigation';
import { currentOrientation } from '@/platform/orientation';
import { scenes } from '@/scenes/scenes';
import type { PinModalOptions } from '@/store/openers';
import { tryToOpenStore } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';

interface Overlay {
  readonly id: string;
  /** The request that the overlay stands for, also while it is being opened. */
  options: PinModalOptions | null;
}

const operation: Overlay = { id: 'corvane.pin', options: null };
const lock: Overlay = { id: 'corvane.background.pin', options: null };

let currentScreen = '';

/** Notes which screen the user looks at; the PIN is asked on behalf of that one. */
export const followScreens = () =>
  onVisibilityChange(({ id, name }, isVisible) => {
    if (!isVisible) return;
    if (id !== operation.id && id !== lock.id) currentScreen = id;
    trackScreen(name, id);
  });

const close = (overlay: Overlay) => dismissOverlay(overlay.id).catch((error) => logError('cv_pinModal_error', error));

/** An answer counts only while its own request stands: the lock may have closed the overlay meanwhile. */
async function show(overlay: Overlay, options: PinModalOptions) {
  overlay.options = options;
  const leave = async (answer?: () => unknown) => {
    if (overlay.options !== options) return;
    await close(overlay);
    try {
      // The wallet doesn't wait for what follows, but hears of its failure.
      Promise.resolve(answer?.()).catch((error) => logError('cv_pinModal_error', error));
    } catch (error) {
      logError('cv_pinModal_error', error);
    }
    if (overlay.options === options) overlay.options = null;
  };
  try {
    const isPortrait = (await currentOrientation()).includes('PORTRAIT');
    const props = {
      shouldGoBack: false,
      shouldDoubleCheck: false,
      currentScreen,
      screensRotation: [scenes.tronWebBrowserID],
      ...options,
      isPortrait,
      onSuccess: (pin: string) => leave(() => options.onSuccess?.(pin)),
      goBack: () => leave(options.goBack),
    };
    await showOverlay({ id: overlay.id, name: scenes.pinID, props });
  } catch (error) {
    overlay.options = null;
    throw error;
  }
}

/** Asks for the PIN to confirm one operation; a second request while one is open does nothing. */
export async function pinModal(options: PinModalOptions = {}) {
  if (!operation.options) await show(operation, options);
}

/** The lock wins over an operation that waits for its PIN. */
function cancelOperation() {
  const { options } = operation;
  if (!options) return;
  operation.options = null;
  close(operation);
  options.onCancel?.();
}

export async function lockPinModal(options: PinModalOptions = {}) {
  await show(lock, options);
  requestAnimationFrame(cancelOperation);
}

/** For what takes the lock's place: its PIN is asked no more. */
export async function leaveLock() {
  lock.options = null;
  await close(lock);
}

let lastState: AppStateName | undefined;
let leftAt = 0;

/** Locks the wallet when the user was away for a while. An iPhone is away from "inactive" on. */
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
  if (before === undefined || before === 'active' || !isLong || !statusStore.alwaysAskPin || lock.options) return;
  Keyboard.dismiss();
  lockPinModal({ testInput: tryToOpenStore });
}
