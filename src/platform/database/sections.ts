/**
 * The format of records in a database file. The changes of each write block are stored as one chunk, with one or more
 * sections for each record type that was changed:
 *
 *     Balance id value       the type and its fields
 *     [7,8]                  the ids of the records
 *     ["T-1","T-2"]          all values of the first field
 *     ="0"                   the value of the second field, which is the same for all records
 *
 * Values are grouped by field, so that thousands of records can be searched and sorted by one field without parsing the
 * others. If several sections contain a record with the same id, the last one counts. A section without fields lists
 * deleted records.
 */
const LONGEST_SECTION = 500;
/**
 * Number of characters after which a new chunk begins when a file is merged. The page is frozen while a browser returns
 * a chunk, so chunks must not be much longer.
 */
export const CHUNK_LENGTH = 1_000_000;

export class Section {
  readonly type: string;
  readonly fields: readonly string[];
  private readonly lines: readonly string[];
  private readonly columns = new Map<string, readonly unknown[]>();

  constructor(text: string) {
    const [head = '', ...lines] = text.split('\n');
    const [type = '', ...fields] = head.split(' ');
    if (lines.length !== fields.length + 1) throw new Error(`records are damaged`);
    this.type = type;
    this.fields = fields;
    this.lines = lines;
  }

  get ids(): readonly number[] {
    return JSON.parse(this.lines[0] as string);
  }

  /**
   * Returns the value of a field for the record at `index`. Returns undefined if the field was added to the schema
   * after this section was written.
   */
  read(field: string, index: number): unknown {
    let column = this.columns.get(field);
    if (!column) {
      column = this.parse(field);
      this.columns.set(field, column);
    }
    return column[index];
  }

  private parse(field: string): readonly unknown[] {
    const line = this.lines[this.fields.indexOf(field) + 1] as string;
    if (!this.fields.includes(field)) return [];
    return line[0] === '=' ? Array(this.ids.length).fill(JSON.parse(line.slice(1))) : JSON.parse(line);
  }
}

export const readSections = (text: string) => (text ? text.split('\n\n').map((section) => new Section(section)) : []);

export const joinSections = (sections: readonly string[]) => sections.join('\n\n');

/** Joins the sections into chunks. Each chunk has at least `CHUNK_LENGTH` characters, except the last one. */
export function joinInChunks(sections: readonly string[]): string[] {
  const chunks: string[] = [];
  let start = 0;
  let length = 0;
  sections.forEach((section, index) => {
    length += section.length;
    if (length < CHUNK_LENGTH && index < sections.length - 1) return;
    chunks.push(joinSections(sections.slice(start, index + 1)));
    start = index + 1;
    length = 0;
  });
  return chunks;
}

const writeColumn = (values: readonly string[]) =>
  values.every((value) => value === values[0]) ? `=${values[0]}` : `[${values}]`;

/** Writes the rows of one record type as sections. If `fields` is empty, the sections mark the rows as deleted. */
export function writeSections<Row extends { id: number }>(
  type: string,
  fields: readonly string[],
  rows: readonly Row[],
  read: (row: Row, field: string) => unknown,
): string[] {
  const sections: string[] = [];
  for (let start = 0; start < rows.length; start += LONGEST_SECTION) {
    const part = rows.slice(start, start + LONGEST_SECTION);
    const columns = fields.map((field) => writeColumn(part.map((row) => JSON.stringify(read(row, field)))));
    sections.push([[type, ...fields].join(' '), JSON.stringify(part.map(({ id }) => id)), ...columns].join('\n'));
  }
  return sections;
}
