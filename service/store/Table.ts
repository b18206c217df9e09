/** Rows by key, in the order in which they came. A row is replaced, never changed in place. */
export class Table<Row> {
  private readonly rows = new Map<string, Row>();

  constructor(private readonly onChanged: (key: string, row: Row | undefined) => void) {}

  get size(): number {
    return this.rows.size;
  }

  get(key: string | number): Readonly<Row> | undefined {
    return this.rows.get(String(key));
  }

  set(key: string | number, row: Row): void {
    this.rows.set(String(key), row);
    this.onChanged(String(key), row);
  }

  delete(key: string | number): void {
    if (this.rows.delete(String(key))) this.onChanged(String(key), undefined);
  }

  all(): Readonly<Row>[] {
    return [...this.rows.values()];
  }

  entries(): Iterable<[string, Row]> {
    return this.rows.entries();
  }
}
