/** Failures that callers tell apart by their kind. */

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
