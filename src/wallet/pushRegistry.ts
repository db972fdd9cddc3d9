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
 * The registration that the back end has confirmed, as JSON. Empty at the start of the app and after a failed request,
 * because the back end may then have stored another one.
 */
let confirmed = '';

/**
 * Sends a request when the reply to the previous one has arrived, or when that one has failed. Otherwise an older list
 * of addresses could arrive last and replace the newer one.
 */
function inOrder(send: () => Promise<unknown>) {
  const request = lastRequest.then(send);
  lastRequest = request.catch(() => {});
  return request;
}

/** Registers this device, unless the back end has confirmed the same registration already. */
export function subscribe(
  notificationId: string,
  deviceId: string,
  mainAddress: string | undefined,
  addresses: string[] = [],
  appVersion: string,
  os: string,
  coreVersion: string,
) {
  const body = { notificationId, deviceId, mainAddress, addresses, appVersion, os, coreVersion };
  const registration = JSON.stringify(body);
  return inOrder(async () => {
    if (registration === confirmed) return;
    confirmed = '';
    await requestJson<unknown>(address('/save-device'), { headers: headers(), body });
    confirmed = registration;
  });
}

export const unsubscribe = (deviceId: string) =>
  inOrder(async () => {
    confirmed = '';
    await requestJson<unknown>(address(`/delete-device/${encodeURIComponent(deviceId)}`), {
      method: 'DELETE',
      headers: headers(),
    });
  });
