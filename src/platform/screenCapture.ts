import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { logError } from '@/config/logging';
import { deviceOS } from './device';

let last = 0;

/**
 * Makes Android refuse screenshots, recordings and the picture in its app switcher. Returns a function that allows them
 * again. iPhones can't refuse them.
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
