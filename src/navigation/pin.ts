/** The PIN above everything else: to confirm an operation, and to lock the wallet. */
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { trackScreen } from '@/platform/analytics';
import { dismissOverlay, onVisibilityChange, showOverlay } from '@/platform/navigation/navigation';
import { currentOrientation } from '@/platform/orientation';
import { restartApp } from '@/platform/restart';
import { idOfModal, screenAs } from './open';

/** How the PIN is asked, and what follows. */
export interface PinModalOptions {
  /** The user may leave without a PIN. */
  shouldGoBack?: boolean;
  /** The PIN is typed twice. */
  shouldDoubleCheck?: boolean;
  currentScreen?: string;
  /** Screens over which the PIN may be asked in landscape too. */
  screensRotation?: readonly string[];
  /** True lets the PIN through. */
  testInput?: (pin: string) => Promise<boolean>;
  onSuccess?: (pin: string) => void | Promise<void>;
  /** The user left. */
  goBack?: () => void;
  /** The overlay went without an answer. */
  onCancel?: () => void;
  /** No PIN can open the wallet any more: what leads to its words. */
  onKeysLost?: () => void;
  /** Of the lock: it stands before everything. */
  onShow?: () => void;
}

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
    trackScreen(`${appManifest.name}.${name}`, id);
  });

const close = (overlay: Overlay) => dismissOverlay(overlay.id).catch((error) => logError('cv_pinModal_error', error));

/** An answer counts only while its own request stands: the lock may have closed the overlay meanwhile. */
async function show(overlay: Overlay, options: PinModalOptions) {
  overlay.options = options;
  const end = async (answer?: () => unknown) => {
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
  const { goBack, shouldGoBack = false, onSuccess, ...request } = options;
  try {
    // An iPhone doesn't know at first how it is held.
    const isPortrait = !(await currentOrientation()).includes('LANDSCAPE');
    const screen = screenAs('overlay', overlay.id, 'pin', {
      currentScreen,
      screensRotation: [idOfModal('tronwebview.tronwebbrowser')],
      // A wallet that was open may still be at work: the app starts anew, and tells it at its first lock.
      onKeysLost: restartApp,
      ...request,
      shouldGoBack,
      isPortrait,
      onSuccess: (pin) => end(() => onSuccess?.(pin)),
    });
    await showOverlay({ ...screen, leave: shouldGoBack ? () => end(goBack) : undefined });
  } catch (error) {
    overlay.options = null;
    throw error;
  }
}

/** Asks for the PIN to confirm one operation; a second request while one is open does nothing. */
export async function pinModal(options: PinModalOptions = {}) {
  if (!operation.options) await show(operation, options);
}

/** Whether it opens the wallet. Fails when no PIN can be tried. */
export const testPin = async (pin: string) => (await import('@/wallet/secretsController')).tryToOpenStore(pin);

/** Asks for the wallet's PIN before something that needs it. The user may leave instead. */
export const askPin = (onSuccess: NonNullable<PinModalOptions['onSuccess']>) =>
  pinModal({ shouldGoBack: true, testInput: testPin, onSuccess });

/** For what takes the lock's place: its PIN is asked no more. */
export async function leaveLock() {
  lock.options = null;
  await close(lock);
}

/** The lock wins over an operation that waits for its PIN. */
function cancelOperation() {
  const { options } = operation;
  if (!options) return;
  operation.options = null;
  close(operation);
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
