/** The base class of all stores. Reads and writes the records of one type in an open database. */
import type { CoinId } from '@wallet-sdk/coins';
import type { Changes, Collection, Database, SortOrder } from '@/platform/database';
import { SaveDataError } from './errors';

export class RecordStore<Record extends object> {
  constructor(
    readonly db: Database,
    readonly schema: string,
  ) {}

  findByKey(key: string | number): Record | undefined {
    return this.db.objectForKey<Record>(this.schema, key);
  }

  findAll(): Collection<Record> {
    return this.db.objects<Record>(this.schema);
  }

  /** Returns the records that match a query. `values` replace its placeholders $0, $1 and so on. */
  findBy(query: string, ...values: unknown[]): Collection<Record> {
    return this.findAll().filtered(query, ...values);
  }

  findByAddressAndFamily(address: string, family: CoinId): Record | null {
    return this.findBy('address == $0 AND family == $1', address, family).records[0] ?? null;
  }

  sort(order: SortOrder): Collection<Record> {
    return this.findAll().sorted(order);
  }

  /** Runs `change` as one write block. If `change` throws, nothing is stored. */
  write(change: () => void) {
    this.db.write(change);
  }

  /** Creates or updates records. Fields that aren't given keep their stored values. */
  save(data: Partial<Record> | readonly Partial<Record>[]) {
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
  async delete(records: object | Iterable<object>): Promise<boolean> {
    try {
      this.db.write(() => this.db.delete(records));
      return true;
    } catch {
      return false;
    }
  }

  /** Deletes the records of the type `schema` whose `column`, read as text, equals `value` followed by `suffix`. */
  async deleteByColumn(schema: string, column: string, value: string | number, suffix = '') {
    const records = this.db.objects<{ [column: string]: unknown }>(schema).records;
    await this.delete(records.filter((record) => String(record[column]) === `${value}${suffix}`));
  }

  resetData() {
    for (const record of this.findAll()) this.delete(record);
  }

  async deleteAll(): Promise<boolean> {
    return this.delete(this.findAll());
  }

  /**
   * Calls `listener` once with the current records, and then after every change. Call `remove` of the returned object
   * to remove the listener.
   */
  addListener(listener: (collection: Collection<Record>, changes: Changes) => void) {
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
