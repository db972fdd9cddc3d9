/** What the secure storage holds will never be read again: the key to it is gone, or another one took its place. */
export class SecretsLost extends Error {
  override readonly message = 'The key to the stored secrets is lost';
}
