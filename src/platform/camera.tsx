/** Shows the camera's picture and reads QR codes. */
import { Camera, CameraView } from 'expo-camera';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
// biome-ignore lint/correctness/useReactNativePlatformComponents: an iPhone never calls it
import { PermissionsAndroid, StyleSheet, View } from 'react-native';
import { onAppStateChange } from './appState';
import { deviceOS } from './device';

export interface QrScannerProps {
  /** Called with the text of a QR code. Called again only after `paused` has been set to true and back to false. */
  onCode: (text: string) => void;
  paused?: boolean;
  torch?: boolean;
  /**
   * Android shows this explanation when the wallet asks again for a camera permission that the user has denied before.
   */
  permission: { title: string; message: string };
  /** Shown instead of the camera's picture if the wallet has no permission to use the camera. */
  notAuthorized: ReactNode;
  /** Drawn above the camera's picture. */
  children?: ReactNode;
}

/**
 * Asks for the camera permission, so that web pages in the wallet's browser can use the camera. Needed only on Android,
 * because iPhones ask automatically when a page uses the camera.
 */
export async function requestCamera(): Promise<'authorized' | 'denied' | 'restricted'> {
  if (deviceOS !== 'android') return 'authorized';
  const answer = await PermissionsAndroid.request('android.permission.CAMERA');
  if (answer === 'granted') return 'authorized';
  return answer === 'denied' ? 'denied' : 'restricted';
}

async function askForCamera({ title, message }: QrScannerProps['permission']) {
  if (deviceOS === 'ios') return (await Camera.requestCameraPermissionsAsync()).granted;
  const answer = await PermissionsAndroid.request('android.permission.CAMERA', {
    title,
    message,
    buttonPositive: 'OK',
  });
  return answer === 'granted';
}

const mayUseCamera = async () =>
  deviceOS === 'ios'
    ? (await Camera.getCameraPermissionsAsync()).granted
    : PermissionsAndroid.check('android.permission.CAMERA');

/** Shows the camera's picture and reports the text of a QR code in it. Fills its parent element. */
export function QrScanner(props: QrScannerProps) {
  const { onCode, paused = false, torch = false, permission, notAuthorized, children } = props;
  const [authorized, setAuthorized] = useState<boolean>();
  const codeRead = useRef(false);

  const ask = useEffectEvent(() => askForCamera(permission));
  useEffect(() => {
    ask().then(setAuthorized, () => setAuthorized(false));
  }, []);
  // Checks the permission again when the app returns to the foreground, because the user may have granted it in the
  // phone's settings.
  useEffect(() => {
    if (authorized !== false) return;
    return onAppStateChange((state) => {
      if (state === 'active') mayUseCamera().then(setAuthorized, () => {});
    });
  }, [authorized]);

  useEffect(() => {
    if (!paused) codeRead.current = false;
  }, [paused]);

  // Reports only the first code. The camera reports the same code many times a second, and continues until `paused` has
  // changed.
  const report = ({ data }: { data: string }) => {
    if (paused || codeRead.current) return;
    codeRead.current = true;
    onCode(data);
  };

  if (authorized === false) return notAuthorized;
  return (
    <View style={StyleSheet.absoluteFill}>
      {authorized && (
        <CameraView
          style={StyleSheet.absoluteFill}
          enableTorch={torch}
          barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
          onBarcodeScanned={report}
        />
      )}
      {children}
    </View>
  );
}
