/**
 * Signs data with a passkey, after the browser has recognised the user. The signature is computed by the PRF extension
 * of WebAuthn. The same data always has the same signature, so it can be used as a passphrase.
 */
import { base64 } from '@scure/base';
import { appManifest } from '@/config/manifest';
import type { BiometricSensor } from './biometrics';
import { deviceInfo } from './device';
import { getItem, removeItem, setItem } from './keyValueStore';

/** Key under which the passkey's id is stored. */
const PASSKEY = '@Pelora:biometricPasskey';

const randomBytes = (length: number) => crypto.getRandomValues(new Uint8Array(length));

export async function biometricSensor(): Promise<BiometricSensor> {
  // Browsers create passkeys only for sites with a domain name, not for IP addresses.
  const hasDomain = /[a-z]$/i.test(location.hostname);
  if (!hasDomain || !(await globalThis.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()))
    return 'none';
  const capabilities = await PublicKeyCredential.getClientCapabilities?.();
  return capabilities?.['extension:prf'] === false ? 'none' : 'Biometrics';
}

export async function createBiometricKey(): Promise<void> {
  const { name } = appManifest;
  const { uniqueId } = await deviceInfo();
  const passkey = (await navigator.credentials.create({
    publicKey: {
      rp: { name },
      // A new passkey with the same user id replaces the earlier one. So the user's list of passkeys contains only one
      // for this wallet.
      user: { id: new TextEncoder().encode(uniqueId), name, displayName: name },
      challenge: randomBytes(32),
      pubKeyCredParams: [
        { type: 'public-key', alg: -7 },
        { type: 'public-key', alg: -257 },
      ],
      authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required' },
      extensions: { prf: {} },
    },
  })) as PublicKeyCredential | null;
  if (!passkey?.getClientExtensionResults().prf?.enabled) throw new Error('This browser cannot keep a biometric key');
  await setItem(PASSKEY, base64.encode(new Uint8Array(passkey.rawId)));
}

export const deleteBiometricKey = (): Promise<void> => removeItem(PASSKEY);

export async function signWithBiometrics(payload: string): Promise<string | null> {
  const id = await getItem(PASSKEY);
  if (!id) return null;
  const answer = (await navigator.credentials.get({
    publicKey: {
      challenge: randomBytes(32),
      allowCredentials: [{ type: 'public-key', id: new Uint8Array(base64.decode(id)) }],
      userVerification: 'required',
      extensions: { prf: { eval: { first: new TextEncoder().encode(payload) } } },
    },
  })) as PublicKeyCredential | null;
  const signature = answer?.getClientExtensionResults().prf?.results?.first;
  if (!signature) throw new Error('The passkey gave no signature');
  return base64.encode(new Uint8Array(signature as ArrayBuffer));
}
