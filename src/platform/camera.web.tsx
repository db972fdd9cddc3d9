/*
 * Shows the camera's picture in a web page and reports the text of a QR code in it. One effect
 * opens the camera and puts it into the state. That starts two others: one reads frames until it
 * finds a code, one passes the torch setting to the video track. If opening the camera or starting
 * to read fails, `notAuthorized` replaces the picture.
 */
import type { QRCamera } from 'qr/dom.js';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { QrScannerProps } from './camera';

const picture = { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' } as const;

// Loads the QR code reader only when it is first needed, because it is larger than many of the wallet's screens.
const loadReader = () => import('qr/dom.js');

export const requestCamera = async (): Promise<'authorized' | 'denied' | 'restricted'> => 'authorized';

export function QrScanner({ onCode, paused = false, torch = false, notAuthorized, children }: QrScannerProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [camera, setCamera] = useState<QRCamera | 'refused'>();
  const report = useEffectEvent(onCode);

  useEffect(() => {
    let isMounted = true;
    let opened: QRCamera | undefined;
    async function open() {
      const { rearCamera } = await loadReader();
      if (!isMounted || !video.current) return;
      opened = await rearCamera(video.current);
      // If the component was unmounted while the camera was being opened, the cleanup found
      // `opened` still undefined. So the camera has to be stopped here, or it would stay on.
      if (isMounted) setCamera(opened);
      else opened.stop();
    }
    open().catch(() => isMounted && setCamera('refused'));
    return () => {
      isMounted = false;
      opened?.stop();
    };
  }, []);

  useEffect(() => {
    if (!camera || camera === 'refused' || paused) return;
    let stop = () => {};
    let reading = true;
    async function read(opened: QRCamera) {
      const { QRCanvas, frameLoop } = await loadReader();
      // The effect may have ended during the `await`. Its cleanup has then called the empty
      // `stop`, and nothing would end a loop started now.
      if (!reading || !video.current) return;
      const canvas = new QRCanvas();
      stop = frameLoop(async () => {
        const text = await opened.readFrame(canvas, true);
        if (!reading || typeof text !== 'string') return;
        // Set before `report`, so that a frame still being decoded can't report a second code.
        reading = false;
        stop();
        report(text);
      }, video.current);
    }
    read(camera).catch(() => setCamera('refused'));
    return () => {
      reading = false;
      stop();
    };
  }, [camera, paused]);

  useEffect(() => {
    const stream = video.current?.srcObject;
    if (!camera || !(stream instanceof MediaStream)) return;
    // Errors are ignored, because few cameras have a torch that a browser can switch on.
    const lamp = { advanced: [{ torch } as MediaTrackConstraintSet] };
    for (const track of stream.getVideoTracks()) track.applyConstraints(lamp).catch(() => {});
  }, [camera, torch]);

  if (camera === 'refused') return notAuthorized;
  return (
    <View style={StyleSheet.absoluteFill}>
      <video ref={video} muted playsInline style={picture} />
      {children}
    </View>
  );
}
