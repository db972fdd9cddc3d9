import { logError } from '@/config/logging';
import { USE_BIOMETRY } from '@/config/storageKeys';
import { type BiometricSensor, biometricSensor } from '@/platform/biometrics';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';

export async function availableSensor(): Promise<BiometricSensor> {
  try {
    return await biometricSensor();
  } catch (error) {
    logError('cv_handle_sensor_available_error', error);
    return 'none';
  }
}

/**
 * Returns the sensor that can be used instead of the PIN. Returns "none" if the phone has no sensor or the user hasn't
 * turned on biometric unlock.
 */
export async function unlockSensor(): Promise<BiometricSensor> {
  const sensor = await availableSensor();
  if (sensor === 'none' || statusStore.biometry) return sensor;
  // Older versions stored this setting in another place, from which it is moved here.
  if ((await keyValueStorage.get(USE_BIOMETRY, 'false')) !== 'true') return 'none';
  try {
    await statusStore.migrate.biometry();
  } catch (error) {
    logError('cv_handle_migrate_biometric_error', error);
  }
  return sensor;
}
