import { migrationTable } from '../tables/migrationTable';
import { repositoryOf } from './repositoryOf';

/** The migrations that this database has been through. */
export class MigrationRepository extends repositoryOf(migrationTable) {}
