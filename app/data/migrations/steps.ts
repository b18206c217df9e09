import type { IDbTransaction } from '../connection/IDbConnection';
import { runSteps, type Step } from './schemaMigration';

/** What a table is declared with: a column or a table constraint on each line. */
type Declaration = string;

/** Tells the rider, on the loading screen, what is being done. */
export const report =
  (text: string): Step =>
  ({ progress }) =>
    progress(text);

export const addColumns = (table: string, ...columns: string[]): Step =>
  columns.map((column) => `ALTER TABLE ${table} ADD COLUMN ${column}`);

export const addMissingColumns =
  (table: string, ...columns: string[]): Step =>
  async (run) => {
    const existing = await columnsOf(run.database, table);
    await runSteps(run, addColumns(table, ...columns.filter(notAmong(existing))));
  };

export const createTable = (table: string, declaration: Declaration): Step =>
  `CREATE TABLE ${table} (${linesOf(declaration).join(', ')})`;

export const createMissingTable = (table: string, declaration: Declaration): Step =>
  `CREATE TABLE IF NOT EXISTS ${table} (${linesOf(declaration).join(', ')})`;

export const dropTable = (table: string): Step => `DROP TABLE IF EXISTS ${table}`;

/**
 * Runs the steps only if no later migration has been applied. Use it for steps that delete data, or that create what a
 * later migration replaces.
 */
export const inTurn =
  (...steps: Step[]): Step =>
  async (run) => {
    if (!(await run.isLate())) await runSteps(run, steps);
  };

/**
 * Replaces a table by an empty one. If later migrations have been applied already, the table may hold newer rows: then
 * it only gets the columns that it lacks, except the `retired` ones, which a later migration removes.
 */
export const recreateTable = (table: string, declaration: Declaration, retired: readonly string[] = []): Step => [
  inTurn(dropTable(table)),
  createMissingTable(table, declaration),
  addMissingColumns(table, ...columnLines(declaration).filter(notAmong(retired))),
];

/**
 * Replaces a table by an empty one, which synchronisation fills. The table stays as it is if it has the new column and
 * later migrations have been applied already.
 */
export const replaceTable =
  (table: string, newColumn: string, declaration: Declaration, ...fill: Step[]): Step =>
  async (run) => {
    const hasNewForm = (await columnsOf(run.database, table)).some((column) => nameOf(column) === newColumn);
    if (hasNewForm && (await run.isLate())) return;
    await runSteps(run, [dropTable(table), createTable(table, declaration), fill]);
  };

interface Rebuild {
  /** Where columns that the old table lacks take their values from. */
  readonly from?: Readonly<Record<string, string>>;
  /** Old columns that the table loses. */
  readonly drops?: readonly string[];
  /** Which of the old rows to take, as a WHERE clause. */
  readonly rows?: string;
}

/**
 * Changes what SQLite cannot change in place: fills a table of the new form from the old one and puts it in its place.
 * The old table's indexes go with it. Columns that later migrations have already added stay.
 */
export const rebuildTable =
  (table: string, declaration: Declaration, { from = {}, drops = [], rows = '' }: Rebuild = {}): Step =>
  async (run) => {
    const old = await columnsOf(run.database, table);
    const declared = columnLines(declaration);
    const addedSince = old.filter(notAmong([...declared, ...drops]));
    const isNew = notAmong(old);
    const columns = [...declared, ...addedSince].map(nameOf);
    const values = columns.map((column) => (isNew(column) ? (from[column] ?? column) : column));
    await runSteps(run, [
      createTable(`${table}_New`, [...declared, ...addedSince, ...constraintLines(declaration)].join('\n')),
      `INSERT INTO ${table}_New (${columns.join(', ')}) SELECT ${values.join(', ')} FROM ${table} ${rows}`,
      `DROP TABLE ${table}`,
      `ALTER TABLE ${table}_New RENAME TO ${table}`,
    ]);
  };

/** The table's columns as they are declared, less the key. */
async function columnsOf(database: IDbTransaction, table: string): Promise<string[]> {
  const columns = await database.readStatement(
    `SELECT name || ' ' || type || iif("notnull", ' NOT NULL', '') || coalesce(' DEFAULT ' || dflt_value, '') AS line
     FROM pragma_table_info(?)`,
    [table],
  );
  return columns.map(({ line }) => String(line));
}

const linesOf = (declaration: Declaration) =>
  declaration
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
const isConstraint = (line: string) => /^(PRIMARY KEY|CONSTRAINT)\b/.test(line);
const columnLines = (declaration: Declaration) => linesOf(declaration).filter((line) => !isConstraint(line));
const constraintLines = (declaration: Declaration) => linesOf(declaration).filter(isConstraint);
const nameOf = (column: string) => column.split(' ', 1)[0]!;

/** SQLite ignores the case of names. */
function notAmong(columns: readonly string[]): (column: string) => boolean {
  const names = new Set(columns.map((column) => nameOf(column).toLowerCase()));
  return (column) => !names.has(nameOf(column).toLowerCase());
}
