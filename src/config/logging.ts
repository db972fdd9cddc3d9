/** Receives the errors that the wallet catches, and sends events to the remote log. */
import { requestJson } from '@wallet-sdk/http';
import { setting } from './settings';

const SECRET_FIELDS = ['privateKey', 'privatekey', 'mnemonic', 'seed', 'password', 'pk', 'pin'];

declare global {
  var onHandledFailure: ((event: string, error: unknown) => void) | undefined;
}

/**
 * Called with every error that the wallet catches. Logs nothing, because an error's text may contain an address or an
 * amount. To see these errors while developing, set `onHandledFailure` in the browser's console.
 */
export function logError(event: string, error: unknown = {}, _extra: Record<string, unknown> = {}) {
  globalThis.onHandledFailure?.(event, error);
}

/** Sends an event to the remote log. Deletes the secret fields from `parameters` first. @public */
export async function logEvent(name: string, parameters: Record<string, unknown> = {}) {
  for (const field of SECRET_FIELDS) delete parameters[field];
  const url = setting('LOGGER_URL_PROD');
  try {
    await requestJson(url, { body: { cv_event: name, ...parameters } });
  } catch (error) {
    logError('cv_post_log_error', error, { url });
  }
}
