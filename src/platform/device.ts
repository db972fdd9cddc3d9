/** Data about the device that the wallet sends to its servers. */
import * as Application from 'expo-application';
import * as Device from 'expo-device';
import { Platform } from 'react-native';

export interface DeviceInfo {
  /** Doesn't change as long as the wallet is installed. */
  uniqueId: string;
  model: string;
}

export const deviceOS = Platform.OS as 'ios' | 'android' | 'web';

/** Whether the device is an iPad or an Apple TV. */
export const isTablet = Platform.OS === 'ios' && (Platform.isPad || Platform.isTV);

export async function deviceInfo(): Promise<DeviceInfo> {
  const uniqueId = deviceOS === 'ios' ? await Application.getIosIdForVendorAsync() : Application.getAndroidId();
  // An iPhone that was just restarted may not provide its id yet.
  if (!uniqueId) throw new Error('The device gave no id');
  return { uniqueId, model: Device.modelId ?? Device.modelName ?? '' };
}
