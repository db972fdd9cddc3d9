/** Fakes for the smaller native modules of Expo. */
import { randomUUID } from 'node:crypto';
import { expo as manifest } from '../../../app.json';
import type { Device } from '../device';
import type { Permissions } from './permissions';
import { SharedObject } from './sharedObjects';
import { assertText, type FakeModule, noOps } from './twins';
import type { Windows } from './windows';

/**
 * The fakes share their state with the test through `device`. They read settings such as the
 * clipboard, the link and the screen's size at the time of the call, so a test can change these
 * while the app runs. What the app does is recorded there as well, for example in `asked` and
 * `passedToApps`.
 */
export function smallExpoModules(
  device: Device,
  windows: Windows,
  permissions: Permissions,
): Record<string, FakeModule> {
  const isAndroid = device.os === 'android';
  const fonts = new Set<string>();
  /** The text that the app has last copied. An iPhone lets the app read its own text without asking the user. */
  let written = '';
  return {
    ExponentConstants: { manifest: JSON.stringify(manifest), executionEnvironment: 'bare' },
    ExpoCrypto: {
      getRandomValues(array: Uint8Array<ArrayBuffer>) {
        // Fills the app's array in place through a byte view of the same memory. The offset and
        // length keep the rest of a larger buffer unchanged, and elements wider than a byte are
        // filled completely.
        crypto.getRandomValues(new Uint8Array(array.buffer, array.byteOffset, array.byteLength));
        return array;
      },
      randomUUID,
    },
    ExpoCryptoAES: { EncryptionKey: class extends SharedObject {}, SealedData: class extends SharedObject {} },
    ExpoLocalization: {
      getLocales: () => [{ languageTag: 'en-US', languageCode: 'en', regionCode: 'US', textDirection: 'ltr' }],
    },
    ExpoFontLoader: {
      getLoadedFonts: () => [...fonts],
      async loadAsync(name: string, uri: string) {
        assertText(uri, 'The font loader');
        fonts.add(name);
      },
    },
    ExpoAsset: { downloadAsync: async (url: string) => url },
    ExpoScreenOrientation: {
      async getOrientationAsync() {
        if (!device.hasWindow) throw new Error('The current activity is no longer available');
        // A screen of 844 by 390 gives 3, and one of 390 by 844 gives 1, as does a square one.
        return device.width > device.height ? 3 : 1;
      },
      ...noOps('lockAsync'),
    },
    ExpoApplication: {
      nativeApplicationVersion: manifest.version,
      nativeBuildVersion: '1',
      ...(isAndroid ? { androidId: 'a1b2c3' } : { getIosIdForVendorAsync: async () => 'VENDOR-ID' }),
    },
    ExpoDevice: {
      isDevice: true,
      brand: 'maker',
      modelName: 'Phone',
      osName: device.os,
      osVersion: '14',
      deviceType: 1,
    },
    ExpoLinking: {
      // Reading the link doesn't use it up. The app gets the same one until it calls
      // `clearInitialURL`.
      getLinkingURL: () => device.link,
      clearInitialURL() {
        device.link = null;
      },
    },
    ExpoClipboard: {
      // If the clipboard has changed since the app last copied something, an iPhone adds 'paste'
      // to `asked`. The text is returned in either case.
      async getStringAsync() {
        // An iPhone asks the user before the app reads a text that another app has copied.
        if (!isAndroid && device.clipboard !== written) device.asked.push('paste');
        return device.clipboard;
      },
      ...(!isAndroid && { hasUrlAsync: async () => /^https?:/.test(device.clipboard) }),
      async setStringAsync(text: string) {
        assertText(text, 'The clipboard');
        // Must change together with the clipboard, otherwise reading back the app's own text would
        // count as pasting from another app.
        written = text;
        device.clipboard = text;
        return true;
      },
    },
    SecretClipboard: {
      async copy(secret: string, seconds: number) {
        assertText(secret, 'The clipboard');
        written = secret;
        device.clipboard = secret;
        // The requested seconds reach the device only on an iPhone. On Android the lifetime is 0,
        // whatever the app passes.
        device.clipboardLifetime = isAndroid ? 0 : seconds;
      },
    },
    ExpoSplashScreen: noOps('preventAutoHideAsync', 'internalPreventAutoHideAsync', 'hide', 'internalMaybeHideAsync'),
    ExpoSharing: {
      async shareAsync(url: string) {
        if (!url.startsWith('file://')) throw new Error('Only local files can be shared');
        // Recorded before the wait, so a test can see the file's address while the share sheet is
        // still open.
        device.passedToApps.push(url);
        await windows.open('The share sheet');
      },
    },
    ExpoKeepAwake: noOps('activate', 'deactivate'),
    ExpoWebBrowser: {
      async openBrowserAsync(url: string) {
        device.passedToApps.push(url);
        // Android reports success at once, whereas an iPhone answers only when the wait for the
        // window is over.
        if (isAndroid) return { type: 'opened' };
        await windows.open('The web page', true);
        return { type: 'cancel' };
      },
    },
    ExpoCamera: {
      // Only looks up the current state. The request below goes through `permissions.ask` instead.
      getCameraPermissionsAsync: async () => ({ granted: permissions.isGranted('camera') }),
      requestCameraPermissionsAsync: async () => ({ granted: permissions.ask('camera') === 'granted' }),
    },
    ExpoFontUtils: {},
    ExpoLinearGradient: {},
    ExpoImage: { Image: class extends SharedObject {} },
    ExpoScreenCapture: {
      async preventScreenCapture() {
        device.refusesCapture = true;
      },
      async allowScreenCapture() {
        device.refusesCapture = false;
      },
    },
    ...(isAndroid && { ExpoNavigationBar: noOps('setStyle') }),
  };
}
