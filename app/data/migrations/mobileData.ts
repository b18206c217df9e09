/*
 * Holds two mobile-only migrations that need more than SQL. One redraws the pictures of each ride
 * and stamps the rides afterwards. The other opens a copy of an earlier database and writes its
 * favourites through the main connection, into whichever table keeps them at that point. Both do
 * nothing when a collaborator is missing.
 */
import { inject } from '@app/core/container/inject';
import { Token } from '@app/core/container/Token';
import { utcNow } from '@app/core/dates/DateTime';
import { ticksFromMilliseconds } from '@app/core/dates/ticks';
import { StorageType } from '@app/core/system/platformTokens';
import type { IDbConnection, SqlValue } from '../connection/IDbConnection';
import { MobileDbConnection } from '../connection/MobileDbConnection';
import { FileSystem } from '../files/FileSystem';
import { type Migration, MigrationKind } from './Migration';

// The build migrates a bare database, without an installation around it. That is why the collaborators are optional.

type RedrawRide = (ride: { id: string; isOutside: boolean; ftp: number }) => Promise<void>;

/** Draws the pictures of a ride anew from its file. */
export const RedrawRideType = Token.for<RedrawRide>('RedrawRide');

/**
 * The stamps are collected in memory and written in one transaction after the last ride. If a
 * redraw fails, the error leaves `up` and no ride is stamped.
 */
export class FixMobileRideImages implements Migration {
  readonly kind = MigrationKind.MobileOnly;
  readonly timestamp = 1591025755107;
  readonly name = 'FixMobileRideImages';

  /**
   * The lookup is a default value, so it runs only when no function is passed in.
   */
  constructor(private readonly redraw = inject.optional(RedrawRideType)) {}

  async up(connection: IDbConnection, progress: (text: string) => void): Promise<void> {
    if (!this.redraw) return;
    const rides = [...(await connection.readStatement('SELECT id, workoutId, ftp FROM WorkoutRecord'))];
    const stamps: [ticks: bigint, id: string][] = [];
    for (const [index, ride] of rides.entries()) {
      // The index equals the number of rides already done. Without rides the loop body does not
      // run, so there is no division by zero.
      progress(`Fixing Ride Images ${Math.round((index / rides.length) * 100)}%`);
      const id = String(ride.id);
      // Waiting here means one ride is drawn at a time. A ride without a workout counts as ridden
      // outside.
      await this.redraw({ id, isOutside: ride.workoutId === null, ftp: Number(ride.ftp) });
      // The pair follows the order of the placeholders in the UPDATE: ticks first, then id.
      stamps.push([ticksFromMilliseconds(utcNow().valueOf()), id]);
    }
    progress('Saving to Database');
    await connection.transaction((transaction) =>
      Promise.all(
        stamps.map((stamp) =>
          transaction.executeStatement('UPDATE WorkoutRecord SET imagesLastGenerated = ? WHERE id = ?', stamp),
        ),
      ),
    );
  }
}

const EARLIER_DATABASE = 'container.sqlite';
const WORKING_COPY = '/databases/oldDb.sqlite';

/** Takes over the favourite workouts from the database that an earlier edition left in the root folder. */
export class ImportExistingAppData implements Migration {
  readonly kind = MigrationKind.MobileOnly;
  /**
   * The same timestamp as the migration above. Neither uses what the other writes, so their order
   * does not matter.
   */
  readonly timestamp = 1591025755107;
  readonly name = 'ImportExistingAppData';

  constructor(
    private readonly fileSystem = inject.optional(FileSystem),
    private readonly storage = inject.optional(StorageType),
  ) {}

  async up(connection: IDbConnection): Promise<void> {
    // As constants, both keep their narrowed types inside the callback given to openDatabase.
    const { fileSystem, storage } = this;
    if (!storage || !fileSystem || !(await fileSystem.exists(EARLIER_DATABASE))) return;
    const copy = await storage.openDatabase(WORKING_COPY, () => fileSystem.readRaw(EARLIER_DATABASE));
    // The copy is closed even when the takeover fails; the error still reaches the caller.
    try {
      await migrateFavorites(connection, new MobileDbConnection(copy));
    } finally {
      await copy.close();
    }
  }
}

/**
 * Writes the marks one after another. For a pair with both ids, marking twice gives the same
 * result as once, so a run that broke off can be repeated.
 */
async function migrateFavorites(connection: IDbConnection, legacy: IDbConnection): Promise<void> {
  const favorites = await legacy.readStatement(
    'SELECT MemberId AS memberId, WorkoutId AS workoutId FROM MemberWorkout WHERE IsFavorite = 1',
  );
  // A new installation has the table in which favourites are kept now. In an older database, a later migration makes it
  // from the library.
  const ownTable = await connection.readStatement("SELECT 1 FROM sqlite_master WHERE name = 'WorkoutFavorite'");
  // Once WorkoutFavorite exists, MemberWorkout has lost its isFavorite column, so the library
  // statements would fail there.
  const mark = ownTable.length > 0 ? markInOwnTable : markInLibrary;
  for (const { memberId = null, workoutId = null } of favorites) await mark(connection, [memberId, workoutId]);
}

/**
 * A pair already present becomes a favourite again and goes back to isSynchronized = 0, so that
 * the change is still sent.
 */
async function markInOwnTable(connection: IDbConnection, key: readonly SqlValue[]): Promise<void> {
  await connection.executeStatement(
    `INSERT INTO WorkoutFavorite (memberId, workoutId, isFavorite) VALUES (?, ?, 1)
     ON CONFLICT DO UPDATE SET isFavorite = 1, isSynchronized = 0`,
    key,
  );
}

/**
 * Updates first and inserts only when no row matched. SQLite also counts a row that already held
 * 1, so such a row is not added twice.
 */
async function markInLibrary(connection: IDbConnection, key: readonly SqlValue[]): Promise<void> {
  const { rowsAffected } = await connection.executeStatement(
    'UPDATE MemberWorkout SET isFavorite = 1 WHERE memberId = ? AND workoutId = ?',
    key,
  );
  if (rowsAffected > 0) return;
  await connection.executeStatement(
    'INSERT INTO MemberWorkout (memberId, workoutId, isFavorite) VALUES (?, ?, 1)',
    key,
  );
}
