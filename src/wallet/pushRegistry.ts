/**
 * Requests to the back end for push notifications. The back end stores the addresses of each phone's wallet, and
 * notifies the phone about their transactions.
 */
import { requestJson } from '@wallet-sdk/http';
import { setting } from '@/config/settings';

const address = (path: string) => `${setting('NOTIFICATION_API')}/v1${path}`;
const headers = () => ({ 'x-api-key': setting('NOTIFICATION_KEY') });

let lastRequest: Promise<unknown> = Promise.resolve();

/**
 * Sends a request when the reply to the previous one has arrived, or when that one has failed. Otherwise an older list
 * of addresses could arrive last and replace the newer one.
 */
function inOrder(send: () => Promise<unknown>) {
  const request = lastRequest.then(send);
  lastRequest = request.catch(() => {});
  return request;
}

export const subscribe = (
  notificationId: string,
  deviceId: string,
  mainAddress: string | undefined,
  addresses: string[] = [],
  appVersion: string,
  os: string,
  coreVersion: string,
) =>
  inOrder(() =>
    requestJson<unknown>(address('/save-device'), {
      headers: headers(),
      body: { notificationId, deviceId, mainAddress, addresses, appVersion, os, coreVersion },
    }),
  );

export const unsubscribe = (deviceId: string) =>
  inOrder(() =>
    requestJson<unknown>(address(`/delete-device/${encodeURIComponent(deviceId)}`), {
      method: 'DELETE',
      headers: headers(),
    }),
  );
