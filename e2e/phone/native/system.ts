/**
 * Fakes for React Native's own native modules: the phone's properties and settings, and services such as sharing and
 * the screen reader.
 */
import type { Device, Note, Permission } from '../device';
import type { Permissions } from './permissions';
import { assertText, type FakeModule, listeners, missing, noOps } from './twins';
import type { Windows } from './windows';

/**
 * Pixels per point. A width of 400 points gives 1200 pixels, and the density is 160 * 3 = 480.
 */
const SCALE = 3;

/**
 * Returns the modules by name for the device's system. Calls that leave the app or speak to the
 * user are recorded on `device`, where a test can read them.
 */
export function systemModules(
  device: Device,
  note: Note,
  windows: Windows,
  permissions: Permissions,
): Record<string, FakeModule | null> {
  // These values are read once, as is the text scale below, so a later change on `device` doesn't
  // reach the modules. The link and the color scheme are read anew at each call.
  const { os, width, height, insets } = device;
  const isAndroid = os === 'android';
  const pixels = {
    width: width * SCALE,
    height: height * SCALE,
    scale: SCALE,
    fontScale: device.textScale,
    densityDpi: 160 * SCALE,
  };
  const points = { width, height, scale: SCALE, fontScale: device.textScale };
  // Opens nothing, but records the URL. `openSettings` goes the same way and leaves the text
  // "settings" in the list.
  const open = async (url: string) => void device.passedToApps.push(url);
  const links = {
    getInitialURL: async () => device.link,
    canOpenURL: async () => true,
    openURL: open,
    openSettings: () => open('settings'),
  };

  const accessibility = isAndroid
    ? ['isReduceMotionEnabled', 'isTouchExplorationEnabled', 'isAccessibilityServiceEnabled']
    : ['getCurrentReduceMotionState', 'getCurrentPrefersCrossFadeTransitionsState', 'getCurrentVoiceOverState'];
  // Each of these methods reports through a callback, called at once with false, so reduced motion
  // and the screen reader count as turned off.
  const isOff = Object.fromEntries(accessibility.map((name) => [name, (done: (is: boolean) => void) => done(false)]));

  function readOut(text: unknown) {
    // Throws before anything is recorded, so `announced` holds only strings.
    assertText(text, 'The screen reader');
    device.announced.push(text);
  }

  const both = {
    PlatformConstants: {
      getConstants: () => ({
        isTesting: false,
        isDisableAnimations: false,
        reactNativeVersion: { major: 0, minor: 86, patch: 3 },
        ...(isAndroid
          ? { Version: 34, Release: '14', Model: 'Phone', Brand: 'brand', Manufacturer: 'maker', uiMode: 'normal' }
          : { osVersion: '18.1', systemName: 'iOS', interfaceIdiom: 'phone', isMacCatalyst: false }),
      }),
    },
    DeviceInfo: {
      // Android gets its sizes in physical pixels and iOS in points, each under the keys of its
      // own system.
      getConstants: () => ({
        Dimensions: isAndroid
          ? { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels }
          : { window: points, screen: points },
        isEdgeToEdge: true,
      }),
    },
    SourceCode: { getConstants: () => ({ scriptURL: 'file:///index.js' }) },
    AppState: { getConstants: () => ({ initialAppState: 'active' }), ...noOps('getCurrentAppState'), ...listeners },
    Appearance: {
      getColorScheme: () => device.scheme,
      // Changes the device itself, so the next `getColorScheme` returns the new scheme. No event
      // is sent.
      setColorScheme(scheme: string) {
        device.scheme = scheme;
      },
      ...listeners,
    },
    I18nManager: { getConstants: () => ({ isRTL: false, doLeftAndRightSwapInRTL: true }), ...noOps('allowRTL') },
    StatusBarManager: {
      getConstants: () => ({ HEIGHT: insets.top }),
      ...noOps('setStyle', 'setHidden', 'setColor', 'setTranslucent', 'setNetworkActivityIndicatorVisible'),
      ...listeners,
    },
    ExceptionsManager: {
      reportException({ message, isFatal, stack }: { message: string; isFatal: boolean; stack: Frame[] }) {
        // Keeps at most six frames, innermost first, so that the note stays short: "load:12 <
        // start:40".
        const frames = stack.slice(0, 6).map(({ methodName, lineNumber }) => `${methodName}:${lineNumber}`);
        note(isFatal ? 'CRASH' : 'error', `${message} at ${frames.join(' < ')}`);
      },
    },
    ImageLoader: {},
    CookieManager: { clearAll: async () => true },
    RNCSafeAreaContext: {
      getConstants: () => ({ initialWindowMetrics: { insets, frame: { x: 0, y: 0, width, height } } }),
    },
    RNSModule: {},
    FrameRateLogger: noOps('beginScroll', 'endScroll'),
    RNViewShot: {
      async captureRef(view: unknown) {
        // A view's tag is a number. A ref or a component passed instead rejects the promise, and
        // no picture path is returned.
        if (typeof view !== 'number') throw new Error(`captureRef wants the tag of a view, not ${typeof view}`);
        return 'file:///cache/picture.png';
      },
      ...noOps('releaseCapture'),
    },
  };
  const android = {
    AccessibilityInfo: { ...isOff, announceForAccessibility: readOut },
    IntentAndroid: links,
    DeviceEventManager: { invokeDefaultBackPressHandler: () => void device.exits++ },
    SoundManager: noOps('playTouchSound'),
    ShareModule: {
      // Records the text and resolves immediately as shared, without opening a window, unlike the
      // iOS share sheet below.
      async share({ message }: SharedText) {
        device.passedToApps.push(message);
        return { action: 'sharedAction' };
      },
    },
    PermissionsAndroid: {
      // Only looks up the state and never asks. A permission counts as granted only once it has
      // been asked for, even if the prepared answer is "granted".
      checkPermission: async (name: string) => permissions.isGranted(permissionOf(name)),
      shouldShowRequestPermissionRationale: async () => false,
      requestPermission: async (name: string) => permissions.ask(permissionOf(name)),
    },
  };
  const ios = {
    AccessibilityManager: { ...isOff, announceForAccessibilityWithOptions: readOut },
    LinkingManager: { ...links, ...listeners },
    KeyboardObserver: listeners,
    ModalManager: listeners,
    SettingsManager: { getConstants: () => ({ settings: {} }) },
    ActionSheetManager: {
      showShareActionSheetWithOptions({ message }: SharedText, _fail: unknown, done: (isShared: boolean) => void) {
        device.passedToApps.push(message);
        // The text is already recorded when the sheet opens, but the app hears of success only
        // once the promise from `windows.open` resolves.
        void windows.open('The share sheet').then(() => done(true));
      },
    },
  };
  const [own, others] = isAndroid ? [android, ios] : [ios, android];
  // The other system's modules are added last, as null. A name in both `android` and `ios` would
  // therefore end up null on both systems, so modules that both have belong in `both`.
  return { ...both, ...own, ...missing(...Object.keys(others)) };
}

/**
 * Converts Android's name of a permission, such as "android.permission.CAMERA", to the name that permissions.ts uses,
 * such as "camera".
 */
const permissionOf = (name: string) => name.replace(/.*\./, '').toLowerCase() as Permission;

interface SharedText {
  message: string;
}

interface Frame {
  methodName: string;
  lineNumber: number;
}
