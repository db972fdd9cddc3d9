/** Shows the PIN screen above all other screens, either to confirm an operation or to unlock the wallet. */
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { trackScreen } from '@/platform/analytics';
import { dismissOverlay, onVisibilityChange, showOverlay } from '@/platform/navigation/navigation';
import { restartApp } from '@/platform/restart';
import { idOfModal, screenAs } from './open';

/** How the PIN is requested, and what happens afterwards. */
export interface PinModalOptions {
  /** The user can close the PIN screen without entering a PIN. */
  shouldGoBack?: boolean;
  /** The user chooses a new PIN and must enter it twice. */
  shouldDoubleCheck?: boolean;
  currentScreen?: string;
  /**
   * Ids of screens that can be used in landscape. When the PIN screen covers one of them, the PIN screen has a
   * landscape layout, too.
   */
  screensRotation?: readonly string[];
  /** Checks the PIN that was entered. Resolves with true if it is right. */
  testInput?: (pin: string) => Promise<boolean>;
  onSuccess?: (pin: string) => void | Promise<void>;
  /** Called when the user closes the PIN screen without entering a PIN. */
  goBack?: () => void;
  /** Called when the operation is cancelled, because the wallet locks itself or a link opens something. */
  onCancel?: () => void;
  /**
   * Called when the keys are lost, so that no PIN can open the wallet, and the user wants to restore it with the twelve
   * words.
   */
  onKeysLost?: () => void;
  /** Only for the PIN screen that locks the wallet. Called when the PIN screen covers all other screens. */
  onShow?: () => void;
}

interface Overlay {
  readonly id: string;
  /** The current request for a PIN, or null. Already set while the PIN screen is being opened. */
  options: PinModalOptions | null;
}

const operation: Overlay = { id: 'corvane.pin', options: null };
const lock: Overlay = { id: 'corvane.background.pin', options: null };

let currentScreen = '';

/** Remembers which screen is visible. The PIN screen needs this to choose its layout. */
export const followScreens = () =>
  onVisibilityChange(({ id, name }, isVisible) => {
    if (!isVisible) return;
    if (id !== operation.id && id !== lock.id) currentScreen = id;
    trackScreen(`${appManifest.name}.${name}`, id);
  });

const close = (overlay: Overlay) => dismissOverlay(overlay.id).catch((error) => logError('cv_pinModal_error', error));

/**
 * Opens the PIN screen. Mustn't wait for anything before that: if the phone refused to reply, the wallet would stay
 * unlocked. Calls `onSuccess` and `goBack` only if this request for the PIN hasn't been cancelled meanwhile. For
 * example, the wallet cancels the request of an operation when it locks itself.
 */
async function show(overlay: Overlay, options: PinModalOptions) {
  overlay.options = options;
  const end = async (answer?: () => unknown) => {
    if (overlay.options !== options) return;
    await close(overlay);
    try {
      // The callback may take a long time, so it isn't awaited. If it fails, the error is logged.
      Promise.resolve(answer?.()).catch((error) => logError('cv_pinModal_error', error));
    } catch (error) {
      logError('cv_pinModal_error', error);
    }
    if (overlay.options === options) overlay.options = null;
  };
  const { goBack, shouldGoBack = false, onSuccess, ...request } = options;
  try {
    const screen = screenAs('overlay', overlay.id, 'pin', {
      currentScreen,
      screensRotation: [idOfModal('tronwebview.tronwebbrowser')],
      // Code that uses the unlocked wallet may still be running. Restarting the app stops it, and the lock screen at
      // startup then offers to restore the wallet.
      onKeysLost: restartApp,
      ...request,
      shouldGoBack,
      onSuccess: (pin) => end(() => onSuccess?.(pin)),
    });
    await showOverlay({ ...screen, leave: shouldGoBack ? () => end(goBack) : undefined });
  } catch (error) {
    overlay.options = null;
    throw error;
  }
}

/**
 * Asks for the PIN to confirm an operation. Does nothing if another operation is already asking for it. Also does nothing
 * while the wallet is locked, because the user might enter this PIN to unlock the wallet.
 */
export async function pinModal(options: PinModalOptions = {}) {
  if (!operation.options && !isLocked()) await show(operation, options);
}

/**
 * Resolves with whether the PIN opens the wallet. Throws if no PIN can be checked, for example because the keys can't
 * be read.
 */
export const testPin = async (pin: string) => (await import('@/wallet/secretsController')).tryToOpenStore(pin);

/** Asks for the wallet's PIN and then calls `onSuccess`. The user can close the PIN screen instead. */
export const askPin = (onSuccess: NonNullable<PinModalOptions['onSuccess']>) =>
  pinModal({ shouldGoBack: true, testInput: testPin, onSuccess });

/**
 * Closes the PIN screen that locks the wallet, although no PIN was entered. Used when another screen replaces it, such
 * as the one for restoring a lost wallet.
 */
export async function leaveLock() {
  lock.options = null;
  await close(lock);
}

/** Closes the PIN screen of an operation without confirming the operation. */
export function cancelOperation() {
  const { options } = operation;
  if (!options) return;
  operation.options = null;
  void close(operation);
  options.onCancel?.();
}

export const isLocked = () => lock.options !== null;

export async function lockPinModal(options: PinModalOptions = {}) {
  await show(lock, options);
  requestAnimationFrame(() => {
    cancelOperation();
    options.onShow?.();
  });
}
