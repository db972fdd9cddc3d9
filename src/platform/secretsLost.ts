/** Thrown when stored secrets can never be decrypted again, because their key is gone or was replaced. */
export class SecretsLost extends Error {
  override readonly message = 'The key to the stored secrets is lost';
}
