/** Where failures go that the wallet handles by itself, and the remote event log. */
import { requestJson } from '@wallet-sdk/http';
import { setting } from './settings';

const SECRET_FIELDS = ['privateKey', 'privatekey', 'mnemonic', 'seed', 'password', 'pk', 'pin'];

declare global {
  var onHandledFailure: ((event: string, error: unknown) => void) | undefined;
}

/**
 * The one sink for handled failures. It writes nothing anywhere: an error's text may hold an address or an amount.
 * To see them while developing, set `onHandledFailure` in the console.
 */
export async function logError(event: string, error: unknown = {}, _extra: Record<string, unknown> = {}) {
  globalThis.onHandledFailure?.(event, error);
}

/** Posts an event to the remote log. The caller's record loses its secret fields. @public */
export async function logEvent(name: string, parameters: Record<string, unknown> = {}) {
  for (const field of SECRET_FIELDS) delete parameters[field];
  const url = setting('LOGGER_URL_PROD');
  try {
    await requestJson(url, { body: { cv_event: name, ...parameters } });
  } catch (error) {
    logError('cv_post_log_error', error, { url });
  }
}
