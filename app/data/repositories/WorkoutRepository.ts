import { inject } from '@app/core/container/inject';
import { EntityChangeManager } from '../changes/EntityChangeManager';
import { IDbConnectionType } from '../connection/IDbConnection';
import { EncryptionService } from '../files/EncryptionService';
import { type FileEncoding, FileSystem } from '../files/FileSystem';
import { toBytes, toText } from '../files/textEncoding';
import type { RowOf } from '../tables/DatabaseTable';
import { workoutTable } from '../tables/workoutTables';
import { AsyncRepository } from './AsyncRepository';

export const WorkoutsDir = 'Workouts';

/** The creator of the workouts that every member has. */
const CATALOGUE = 1;

type Row = RowOf<typeof workoutTable>;

/** The id comes from the web service, so it is checked before it becomes a path. */
export function workoutFilePath(workoutId: number): string {
  if (!Number.isSafeInteger(workoutId)) throw new Error(`"${workoutId}" is not a workout id`);
  return `${WorkoutsDir}/${workoutId}.txt`;
}

/** The catalogue's rows, and the workout file that belongs to each. */
export class WorkoutRepository extends AsyncRepository<Row> {
  static readonly singleton = true;

  constructor(
    connection = inject(IDbConnectionType),
    entityChangeManager = inject(EntityChangeManager),
    private readonly encryption = inject.lazy(EncryptionService),
    private readonly fileSystem = inject.lazy(FileSystem),
  ) {
    super(workoutTable, connection, entityChangeManager);
  }

  /** Puts the packaged workouts into the library of a member who is new to the device. */
  async giveCatalogueTo(memberId: number): Promise<void> {
    await this.connection.executeStatement(
      `INSERT INTO MemberWorkout (memberId, workoutId) SELECT ?, id FROM Workout
       WHERE memberId = ? AND NOT EXISTS (SELECT 1 FROM MemberWorkout WHERE memberId = ?)`,
      [memberId, CATALOGUE, memberId],
    );
  }

  encrypt(bytes: Uint8Array): Promise<Uint8Array> {
    return this.encryption().encryptBuffer(bytes);
  }

  decrypt(bytes: Uint8Array): Promise<Uint8Array> {
    return this.encryption().decryptBuffer(bytes);
  }

  async hasData(workoutId: number): Promise<boolean> {
    return this.fileSystem().exists(workoutFilePath(workoutId));
  }

  async readData(workoutId: number, encoding: FileEncoding = 'utf8'): Promise<string> {
    return toText(await this.decrypt(await this.fileSystem().readRaw(workoutFilePath(workoutId))), encoding);
  }

  async writeData(
    workoutId: number,
    text: string,
    encoding: FileEncoding = 'utf8',
    fileSystem = this.fileSystem(),
  ): Promise<void> {
    const path = workoutFilePath(workoutId);
    await fileSystem.mkdir(WorkoutsDir);
    await fileSystem.write(path, await this.encrypt(toBytes(text, encoding)));
  }

  /** The file is written first, so that a failure never leaves a row that looks up to date without it. */
  async saveWithWorkoutFileContents(workout: Partial<Row> & { id: number }, text: string): Promise<void> {
    await this.writeData(workout.id, text);
    await this.upsert(workout);
  }
}
