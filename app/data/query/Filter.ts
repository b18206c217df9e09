/**
 * A condition for each property, all of which must hold: null, a list of which one must match, both ends of a range,
 * or the value itself.
 */
export type Filter<Row = Record<string, unknown>> = {
  readonly [Property in keyof Row]?: Row[Property] | null | readonly Row[Property][] | Between<Row[Property]>;
};

export interface Between<Value = unknown> {
  readonly between: { readonly low: Value; readonly high: Value };
}

export interface QueryOptions<Row = Record<string, unknown>> {
  readonly filter?: Filter<Row>;
  /** Rows whose property equals one of the list are left out. */
  readonly exclude?: { readonly [Property in keyof Row]?: readonly unknown[] };
  readonly columns?: readonly (keyof Row & string)[];
}
