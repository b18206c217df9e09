/** Some migrations did not run to their end. They are tried again at the next launch. */
export class MigrationsFailed extends Error {
  override readonly name = 'MigrationsFailed';
}
