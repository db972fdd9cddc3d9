/**
 * Thrown when data from outside, such as a QR code, can't be used. The message is shown to the user, so it must be in
 * the user's language.
 */
export class DataError extends Error {
  override name = 'DataError';
}
