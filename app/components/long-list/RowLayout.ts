export type RowKey = string | number;

export interface ListRow {
  /** Unique in the list, and the same for as long as the row means the same. */
  readonly key: RowKey;
  readonly height: number;
}

/** Where each row of a list lies. */
export class RowLayout<Row extends ListRow> {
  /** Holds one entry more than there are rows: the last one is the end of the list. */
  private readonly tops = [0];

  constructor(readonly rows: readonly Row[]) {
    for (const { height } of rows) this.tops.push(this.height + height);
  }

  get height(): number {
    return this.tops[this.tops.length - 1]!;
  }

  topAt(index: number): number {
    return this.tops[index] ?? this.height;
  }

  topOf(key: RowKey): number | undefined {
    return this.tops[this.rows.findIndex((row) => row.key === key)];
  }

  /** The rows that reach into the stretch between two positions. */
  between(top: number, bottom: number): RowRange {
    const from = this.countWhile((index) => this.topAt(index + 1) <= top);
    const to = this.countWhile((index) => this.topAt(index) < bottom);
    return { from, to: Math.max(from, to) };
  }

  /** A binary search: the test holds for the first rows and for none after them. */
  private countWhile(holds: (index: number) => boolean): number {
    let low = 0;
    for (let high = this.rows.length; low < high;) {
      const middle = (low + high) >> 1;
      if (holds(middle)) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}

/** Indexes of rows. `to` is the first one outside the range. */
export interface RowRange {
  readonly from: number;
  readonly to: number;
}
