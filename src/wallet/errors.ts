/** The errors that the wallet's stores and key functions throw. */

/** @public */
export const DB_ERROR = 2;

const SECRET_FIELDS = ['pin', 'privateKey', 'mnemonic', 'password'];

function withoutSecrets(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(withoutSecrets);
  if (!data || typeof data !== 'object') return data;
  return Object.fromEntries(Object.entries(data).filter(([field]) => !SECRET_FIELDS.includes(field)));
}

/** Thrown when a database refuses to save a record. */
export class SaveDataError extends Error {
  readonly type = DB_ERROR;
  override readonly name = 'RealmSaveDataError';
  /** The data that couldn't be saved, without its secrets. */
  readonly payload: unknown;

  constructor(
    message: string,
    payload: unknown,
    readonly collection: string,
  ) {
    super(message);
    this.payload = withoutSecrets(payload);
  }

  override toString() {
    return `name: ${this.name};\nmessage: ${this.message};\nRealm Colection: ${this.collection};\npayload: null;\n`;
  }
}

/** @public */
export const DELETE_ERROR = 0;
/** @public */
export const CREATE_ERROR = 1;
/** @public */
export const MN_ERROR = 2;

/** Thrown when the key store can't be created, or when an account can't be added to it. */
export class AccountMnemonicError extends Error {
  override readonly name = 'AccountMnemonicError';
  readonly type = MN_ERROR;
}

/** Thrown when the key store can't be erased. */
export class DeleteAccountError extends Error {
  override readonly name = 'DeleteAccountError';
  readonly type = DELETE_ERROR;
}

/**
 * Thrown when the key store can't be read, so that no PIN can be checked. If `isLost` is true, the key store can never
 * be read again, and only the twelve recovery words restore the wallet. If it is false, a later attempt may succeed.
 */
export class KeyStoreUnreadable extends Error {
  override readonly name = 'KeyStoreUnreadable';

  constructor(
    readonly isLost: boolean,
    cause?: unknown,
  ) {
    super(isLost ? 'The key store is lost' : 'The key store cannot be read at the moment', { cause });
  }
}
