/** Failures that callers tell apart by their kind. */

/** @public */
export const DB_ERROR = 2;

const SECRET_FIELDS = ['pin', 'privateKey', 'mnemonic', 'password'];

function withoutSecrets(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(withoutSecrets);
  if (!data || typeof data !== 'object') return data;
  return Object.fromEntries(Object.entries(data).filter(([field]) => !SECRET_FIELDS.includes(field)));
}

/** A refused write. */
export class SaveDataError extends Error {
  readonly type = DB_ERROR;
  override readonly name = 'RealmSaveDataError';
  /** What was to be saved, without its secrets. */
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

/** The key store could not be made, or an account could not be added to it. */
export class AccountMnemonicError extends Error {
  override readonly name = 'AccountMnemonicError';
  readonly type = MN_ERROR;
}

/** The key store could not be erased. */
export class DeleteAccountError extends Error {
  override readonly name = 'DeleteAccountError';
  readonly type = DELETE_ERROR;
}

/**
 * No PIN can be tried, since the key store can't be read. When it `isLost`, it never will be: only the twelve words bring
 * the wallet back. Otherwise another try may help.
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
