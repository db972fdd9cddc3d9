import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { logError } from '@/config/logging';
import { deviceOS } from './device';

let last = 0;

/**
 * Android takes no screenshots and recordings of the wallet, and no picture for its app switcher, until the answered
 * function is called. An iPhone can't be kept from it.
 */
export function refuseCapture(): () => void {
  if (deviceOS !== 'android') return () => {};
  const key = String(++last);
  const report = (error: unknown) => logError('pe_screen_capture_error', error);
  preventScreenCaptureAsync(key).catch(report);
  return () => {
    allowScreenCaptureAsync(key).catch(report);
  };
}
