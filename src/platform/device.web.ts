import type { DeviceInfo } from './device';
import { getItem, setItem } from './keyValueStore';
import { once } from './once';

export const deviceOS = 'web' as 'ios' | 'android' | 'web';

export const isTablet = false;

const ID_KEY = '@Pelora:deviceId';

/** A browser has no id of its own: draw one at first use. */
const uniqueId = once(async () => {
  const stored = await getItem(ID_KEY);
  if (stored) return stored;
  const id = crypto.randomUUID();
  await setItem(ID_KEY, id);
  return id;
});

export const deviceInfo = async (): Promise<DeviceInfo> => ({ uniqueId: await uniqueId(), model: 'browser' });
