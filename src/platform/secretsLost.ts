/**
 * Thrown when the stored secrets can never be decrypted again, because their encryption key is lost or was replaced.
 */
export class SecretsLost extends Error {
  override readonly message = 'The key to the stored secrets is lost';
}
