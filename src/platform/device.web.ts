import { DEVICE_ID } from '@/config/storageKeys';
import type { DeviceInfo } from './device';
import { getItem, setItem } from './keyValueStore';
import { once } from './once';

export const deviceOS = 'web' as 'ios' | 'android' | 'web';

export const isTablet = false;

/** Returns a random id, which is created at the first call and then stored. Browsers have no device id. */
const uniqueId = once(async () => {
  const stored = await getItem(DEVICE_ID);
  if (stored) return stored;
  const id = crypto.randomUUID();
  await setItem(DEVICE_ID, id);
  return id;
});

export const deviceInfo = async (): Promise<DeviceInfo> => ({ uniqueId: await uniqueId(), model: 'browser' });
