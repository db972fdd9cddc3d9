/** The base class of all stores. Reads and writes the records of one type in an open database. */
import type { CoinId } from '@wallet-sdk/coins';
import type {
  AnyRecord,
  Changes,
  Checked,
  Collection,
  Database,
  DataFor,
  SortOrder,
  Values,
} from '@/platform/database';
import { SaveDataError } from './errors';

export class RecordStore<Schema, Name extends keyof Schema & string> {
  constructor(
    readonly db: Database<Schema>,
    readonly schema: Name,
  ) {}

  findByKey(key: string | number): Schema[Name] | undefined {
    return this.db.objectForKey(this.schema, key);
  }

  findAll(): Collection<Schema[Name]> {
    return this.db.objects(this.schema);
  }

  /** Returns the records that match a query. `values` replace its placeholders $0, $1 and so on. */
  findBy<Query extends string>(
    query: Checked<Schema[Name], Query>,
    ...values: Values<Schema[Name], Query>
  ): Collection<Schema[Name]> {
    return this.findAll().filtered<Query>(query, ...values);
  }

  /** Only for records with the fields `address` and `family`. */
  findByAddressAndFamily(address: string, family: CoinId): Schema[Name] | null {
    const all = this.findAll() as Collection<unknown> as Collection<{ address: string; family: CoinId }>;
    const [found = null] = all.filtered('address == $0 AND family == $1', address, family).records;
    return found as Schema[Name] | null;
  }

  sort(order: SortOrder<Schema[Name]>): Collection<Schema[Name]> {
    return this.findAll().sorted(order);
  }

  /** Runs `change` as one write block. If `change` throws, nothing is stored. */
  write(change: () => void) {
    this.db.write(change);
  }

  /** Creates or updates records. Fields that aren't given keep their stored values. */
  save(data: DataFor<Schema[Name]> | readonly DataFor<Schema[Name]>[]) {
    try {
      this.db.write(() => {
        for (const record of Array.isArray(data) ? data : [data]) this.db.save(this.schema, record);
      });
    } catch (error) {
      throw new SaveDataError((error as Error).message, data, this.schema);
    }
  }

  async deleteByAddressAndFamily(address: string, family: CoinId) {
    const record = this.findByAddressAndFamily(address, family);
    if (record) await this.delete(record);
  }

  async deleteByKey(key: string | number) {
    const record = this.findByKey(key);
    if (record) await this.delete(record);
  }

  /** Deletes records. Resolves with false if that fails, and never throws. */
  async delete(records: AnyRecord<Schema> | Iterable<AnyRecord<Schema>>): Promise<boolean> {
    try {
      this.db.write(() => this.db.delete(records));
      return true;
    } catch {
      return false;
    }
  }

  /** Deletes the records of the type `schema` whose `column`, read as text, equals `value` followed by `suffix`. */
  async deleteByColumn<Type extends keyof Schema & string>(
    schema: Type,
    column: keyof Schema[Type],
    value: string | number,
    suffix = '',
  ) {
    const { records } = this.db.objects(schema);
    await this.delete(records.filter((record) => String(record[column]) === `${value}${suffix}`));
  }

  resetData() {
    for (const record of this.findAll()) void this.delete(record);
  }

  async deleteAll(): Promise<boolean> {
    return this.delete(this.findAll());
  }

  /**
   * Calls `listener` once with the current records, and then after every change. Call `remove` of the returned object
   * to remove the listener.
   */
  addListener(listener: (collection: Collection<Schema[Name]>, changes: Changes) => void) {
    return { remove: this.db.addListener(this.findAll(), listener) };
  }

  removeListener(_listener: unknown) {
    console.warn("This method is deprecated use returns of the 'addListener' return instead");
  }

  /** Closes the database file. All other stores of the same file are closed, too. */
  close() {
    this.db.close();
  }
}
