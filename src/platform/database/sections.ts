/**
 * How records lie in a file. Every write block is one text, with a section for each record type that it changed:
 *
 *     Balance id value       the type and its fields
 *     [7,8]                  the records' numbers
 *     ["T-1","T-2"]          then all values of each field
 *     ["0","12.5"]
 *
 * Field by field, because thousands of records can then be searched and sorted without reading what isn't asked for.
 * A later section replaces what earlier ones say of a record; one without fields names deleted records.
 */
const LONGEST_SECTION = 500;

export class Section {
  readonly type: string;
  readonly fields: readonly string[];
  private readonly lines: readonly string[];
  private readonly columns = new Map<string, readonly unknown[] | undefined>();

  constructor(text: string) {
    const [head = '', ...lines] = text.split('\n');
    const [type = '', ...fields] = head.split(' ');
    const isWhole = lines.length === fields.length + 1 && lines.every((line) => line[0] === '[' && line.endsWith(']'));
    if (!isWhole) throw new Error(`Damaged records: ${head.slice(0, 40)}`);
    this.type = type;
    this.fields = fields;
    this.lines = lines;
  }

  get ids(): readonly number[] {
    return JSON.parse(this.lines[0] as string);
  }

  /** All values of a field; nothing for one that is younger than the section. */
  column(field: string): readonly unknown[] | undefined {
    if (!this.columns.has(field)) {
      const line = this.lines[this.fields.indexOf(field) + 1] as string;
      this.columns.set(field, this.fields.includes(field) ? JSON.parse(line) : undefined);
    }
    return this.columns.get(field);
  }
}

export const readSections = (text: string) => (text ? text.split('\n\n').map((section) => new Section(section)) : []);

export const joinSections = (sections: readonly string[]) => sections.join('\n\n');

/** The sections of a type's records; without fields, of its deleted ones. */
export function writeSections<Row extends { id: number }>(
  type: string,
  fields: readonly string[],
  rows: readonly Row[],
  read: (row: Row, field: string) => unknown,
): string[] {
  const sections: string[] = [];
  for (let start = 0; start < rows.length; start += LONGEST_SECTION) {
    const part = rows.slice(start, start + LONGEST_SECTION);
    const columns = [part.map(({ id }) => id), ...fields.map((field) => part.map((row) => read(row, field)))];
    sections.push([[type, ...fields].join(' '), ...columns.map((column) => JSON.stringify(column))].join('\n'));
  }
  return sections;
}
