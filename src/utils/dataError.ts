/** Outside data that can't be used. Its message is for the user, in their language. */
export class DataError extends Error {
  override name = 'DataError';
}
