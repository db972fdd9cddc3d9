/**
 * Fakes for the keychain and the fingerprint sensor. An entry of the keychain can be protected by the user's
 * fingerprint.
 */
import type { Device } from '../device';
import type { Permissions } from './permissions';
import { assertText, type FakeModule } from './twins';

interface Options {
  keychainService?: string;
  requireAuthentication?: boolean;
}

/**
 * The order matters: on an iPhone, each name becomes a constant whose value is its position, so
 * AFTER_FIRST_UNLOCK is 0 and WHEN_UNLOCKED is 5.
 */
const ACCESSIBILITY = [
  'AFTER_FIRST_UNLOCK',
  'AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY',
  'ALWAYS',
  'WHEN_PASSCODE_SET_THIS_DEVICE_ONLY',
  'ALWAYS_THIS_DEVICE_ONLY',
  'WHEN_UNLOCKED',
  'WHEN_UNLOCKED_THIS_DEVICE_ONLY',
];

export function keychainModules(device: Device, permissions: Permissions): Record<string, FakeModule> {
  const { os, keychain } = device;
  const isAndroid = os === 'android';
  // The same key in two services names two entries. Without a service, the key 'pin' becomes
  // 'app/pin'.
  const nameOf = (key: string, { keychainService = 'app' }: Options) => `${keychainService}/${key}`;
  const requireFingerprint = () => {
    permissions.needReason('face');
    // Recorded before the answer is known, so a refused request appears in `asked`, too.
    device.asked.push('finger');
    if (!device.acceptsFingerprint) throw new Error('User canceled the authentication');
  };
  return {
    ExpoSecureStore: {
      async getValueWithKeyAsync(key: string, options: Options) {
        const { value, fingerprint: required } = keychain.get(nameOf(key, options)) ?? {};
        // An entry that is protected by a fingerprint is lost when another fingerprint is registered on the phone.
        if (!value || (required && required !== device.fingerprint)) return null;
        // Comes after the check for lost entries, so the user isn't asked for a fingerprint when
        // there is nothing to return.
        if (required) requireFingerprint();
        return value;
      },
      async setValueWithKeyAsync(value: string, key: string, options: Options) {
        assertText(value, 'The keychain');
        if (device.isFull) throw new Error(`An error occurred when writing to key: '${key}'`);
        if (options.requireAuthentication) {
          if (!device.fingerprint) throw new Error('No biometrics are enrolled');
          // Android asks for the fingerprint when writing, too, an iPhone only when reading.
          if (isAndroid) requireFingerprint();
        }
        // All checks come before this, so a failed write keeps the old entry. A protected entry
        // remembers the current fingerprint, which reading compares with the phone's. Unprotected
        // ones store undefined and skip that comparison.
        keychain.set(nameOf(key, options), {
          value,
          fingerprint: options.requireAuthentication ? device.fingerprint : undefined,
        });
        return true;
      },
      async deleteValueWithKeyAsync(key: string, options: Options) {
        keychain.delete(nameOf(key, options));
      },
      canUseBiometricAuthentication: () => device.fingerprint !== '',
      ...(isAndroid ? {} : Object.fromEntries(ACCESSIBILITY.map((name, index) => [name, index]))),
    },
    ExpoLocalAuthentication: {
      supportedAuthenticationTypesAsync: async () => (device.fingerprint ? [1] : []),
    },
  };
}
