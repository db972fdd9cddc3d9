import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { logError } from '@/config/logging';
import { deviceOS } from './device';

let last = 0;

/**
 * Prevents screenshots and screen recordings on Android, and hides the screen in the list of recent apps. Does nothing
 * on iPhones, where apps can't prevent them. Returns a function that allows them again.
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
