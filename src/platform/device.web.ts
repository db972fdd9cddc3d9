import { DEVICE_ID } from '@/config/storageKeys';
import type { DeviceInfo } from './device';
import { getItem, setItem } from './keyValueStore';
import { once } from './once';

export const deviceOS = 'web' as 'ios' | 'android' | 'web';

export const isTablet = false;

/** A browser has no id of its own: draw one at first use. */
const uniqueId = once(async () => {
  const stored = await getItem(DEVICE_ID);
  if (stored) return stored;
  const id = crypto.randomUUID();
  await setItem(DEVICE_ID, id);
  return id;
});

export const deviceInfo = async (): Promise<DeviceInfo> => ({ uniqueId: await uniqueId(), model: 'browser' });
