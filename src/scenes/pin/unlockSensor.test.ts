/*
 * Checks when biometric unlock is offered, using the real status store and key-value storage. Only
 * the sensor is mocked, and each test sets the stored settings before it asks for the answer.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ENCRYPTED_PIN, USE_BIOMETRY } from '@/config/storageKeys';
import { biometricSensor } from '@/platform/biometrics';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';
import { unlockSensor } from './unlockSensor';

vi.mock('@/platform/biometrics', () => ({ biometricSensor: vi.fn() }));

// The reset also drops answers queued by an earlier test. By default, the phone has a working face
// sensor.
beforeEach(() => vi.mocked(biometricSensor).mockReset().mockResolvedValue('FaceID'));

test.for([
  { case: 'turned on', biometry: true, legacy: '', answer: 'FaceID' },
  { case: 'turned off', biometry: false, legacy: '', answer: 'none' },
  { case: 'turned on in an older version', biometry: false, legacy: 'true', answer: 'FaceID' },
  { case: 'turned off in an older version', biometry: false, legacy: 'false', answer: 'none' },
])('the sensor is offered only if unlocking by face is on: $case', async ({ biometry, legacy, answer }) => {
  statusStore.biometry = biometry;
  await keyValueStorage.set(USE_BIOMETRY, legacy);
  await keyValueStorage.set(ENCRYPTED_PIN, 'sealed');
  expect(await unlockSensor()).toBe(answer);
  // In the third case the setting starts as false, so it can be true here only if the old value
  // was moved.
  expect(statusStore.biometry).toBe(answer === 'FaceID');
});

test('a missing or broken sensor is not offered', async () => {
  statusStore.biometry = true;
  // The queued answers are used in order: the first call finds no sensor, the second one fails.
  vi.mocked(biometricSensor).mockResolvedValueOnce('none').mockRejectedValueOnce(new Error('broken'));
  expect(await unlockSensor(), 'a missing sensor').toBe('none');
  expect(await unlockSensor(), 'a broken sensor').toBe('none');
});
