/** Shows the camera's picture and reads QR codes in it. */
import { Camera, CameraView } from 'expo-camera';
import { type ReactNode, useEffect, useRef, useState } from 'react';
// biome-ignore lint/correctness/useReactNativePlatformComponents: an iPhone never calls it
import { PermissionsAndroid, StyleSheet, View } from 'react-native';
import { onAppStateChange } from './appState';
import { deviceOS } from './device';

export interface QrScannerProps {
  /** Called with one code, then no more until `paused` has been true and is false again. */
  onCode: (text: string) => void;
  paused?: boolean;
  torch?: boolean;
  /** The explanation that Android shows when it asks again for a camera that was refused. */
  permission: { title: string; message: string };
  /** Shown instead of the picture if the wallet may not use the camera. */
  notAuthorized: ReactNode;
  /** Drawn over the picture. */
  children?: ReactNode;
}

/**
 * Asks for the camera when a page in the wallet's browser wants it. Only Android needs that: an iPhone asks its user by
 * itself.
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

/** Shows the camera's picture and reports the QR code in it. Fills its parent. */
export function QrScanner(props: QrScannerProps) {
  const { onCode, paused = false, torch = false, permission, notAuthorized, children } = props;
  const [authorized, setAuthorized] = useState<boolean>();
  const codeRead = useRef(false);

  useEffect(() => {
    askForCamera(permission).then(setAuthorized, () => setAuthorized(false));
  }, []);
  // Checks again when the app returns to the foreground, since the user may have allowed the camera in the phone's
  // settings.
  useEffect(() => {
    if (authorized !== false) return;
    return onAppStateChange((state) => {
      if (state === 'active') mayUseCamera().then(setAuthorized, () => {});
    });
  }, [authorized]);

  useEffect(() => {
    if (!paused) codeRead.current = false;
  }, [paused]);

  // The camera reports the same code many times a second, even before `paused` has changed. Only the first report
  // counts.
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
