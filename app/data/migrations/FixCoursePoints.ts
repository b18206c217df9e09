import { inject } from '@app/core/container/inject';
import type { IDbConnection } from '../connection/IDbConnection';
import { EncryptionService } from '../files/EncryptionService';
import { FileSystem } from '../files/FileSystem';
import { type Migration, MigrationKind } from './Migration';

/** Fills the course points that catalogue workouts lack from the workouts' files. */
export class FixCoursePoints implements Migration {
  readonly kind = MigrationKind.Both;
  readonly timestamp = 1611603971006;
  readonly name = 'FixCoursePoints';

  // The collaborators are lazy, because all migrations are constructed together and this one rarely has work to do.
  constructor(
    private readonly encryptionService = inject.lazy(EncryptionService),
    private readonly fileSystem = inject.lazy(FileSystem),
  ) {}

  async up(connection: IDbConnection): Promise<void> {
    const workouts = await connection.readStatement(`SELECT id FROM Workout WHERE coursePoints = '' AND memberId = 1`);
    await Promise.all(workouts.map(({ id }) => this.fix(connection, Number(id))));
  }

  async readWorkout(workoutId: number): Promise<string> {
    const bytes = await this.fileSystem().readRaw(pathOf(workoutId));
    return new TextDecoder(FileSystem.encoding).decode(await this.encryptionService().decryptBuffer(bytes));
  }

  private async fix(connection: IDbConnection, workoutId: number): Promise<void> {
    if (!(await this.fileSystem().exists(pathOf(workoutId)))) return;
    const points = coursePoints(await this.readWorkout(workoutId));
    await connection.executeStatement('UPDATE Workout SET coursePoints = ? WHERE id = ?', [points, workoutId]);
  }
}

const pathOf = (workoutId: number) => `Workouts/${workoutId}.txt`;

/** "seconds,percent" of each point, joined by ";". The file gives a line to each: minutes, a tab, percent of FTP. */
function coursePoints(workoutFile: string): string {
  const lines = workoutFile.split(/\r\n?|\n/);
  const start = lines.findIndex((line) => line.startsWith('[COURSE DATA]')) + 1;
  if (!start) return '';
  const end = lines.findIndex((line, index) => index >= start && line.startsWith('[END'));
  return lines
    .slice(start, end < 0 ? undefined : end)
    .filter(Boolean)
    .map((line) => {
      const [minutes, percent] = line.split('\t');
      return `${Math.round(Number.parseFloat(minutes!) * 60)},${Number.parseInt(percent!, 10)}`;
    })
    .join(';');
}
