import { ProgressionId } from '@app/core/enumerations';
import { EIGHT_MINUTE_FTP_TEST_ID, TWENTY_MINUTE_FTP_TEST_ID } from '@app/core/training/workoutIds';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { writeWorkoutFile } from '@app/formats/workout-file/writeWorkoutFile';
import { packageCatalogue, ridegradesOf } from '../../assets/workouts/packagedCatalogue';
import { CATALOGUE_UPDATED, type PackagedWorkout, type WorkoutRow } from '../../assets/workouts/packagedWorkout';
import { targetsOf } from '../../assets/workouts/rateCourse';
import { fixedRows, toTimeSpan } from '../synchronisation/rows';

/** The stamp of the rows that an installation starts with: a device that has them does not pull them again. */
export const PACKAGED = CATALOGUE_UPDATED.toISOString();

/** A migration gives every device these four, before the packaged ones. */
const TEST_GRADES = [
  { workoutId: TWENTY_MINUTE_FTP_TEST_ID, progressionId: ProgressionId.Threshold, value: 5, isPrimary: true },
  { workoutId: TWENTY_MINUTE_FTP_TEST_ID, progressionId: ProgressionId.Endurance, value: 2.1, isPrimary: false },
  { workoutId: EIGHT_MINUTE_FTP_TEST_ID, progressionId: ProgressionId.Threshold, value: 5.4, isPrimary: true },
  { workoutId: EIGHT_MINUTE_FTP_TEST_ID, progressionId: ProgressionId.VO2Max, value: 3.2, isPrimary: false },
].map((grade, position) => ({ id: position + 1, ...grade, updated: '2022-11-17T20:19:47.321Z' }));

export interface CatalogueWorkout extends Omit<WorkoutRow, 'duration' | 'created' | 'updated'> {
  readonly duration: number;
  readonly updated: string;
  /** The text of the workout file. */
  readonly file: string;
  /** A device gets the others with its first synchronisation. */
  readonly comesInstalled: boolean;
}

function load() {
  const packaged = packageCatalogue();
  const grades = ridegradesOf(packaged, TEST_GRADES.length + 1).map((grade) => ({ ...grade, updated: PACKAGED }));
  return { workouts: fixedRows(packaged.map(toCatalogueWorkout)), ridegrades: fixedRows([...TEST_GRADES, ...grades]) };
}

let loaded: ReturnType<typeof load> | undefined;

/** The packaged workouts. Rating them takes a moment, which the first request that needs them spends. */
export const workoutCatalogue = () => (loaded ??= load());

function toCatalogueWorkout({ row, file, comesInstalled }: PackagedWorkout): CatalogueWorkout {
  const duration = row.duration.asSeconds();
  return { ...row, duration, updated: PACKAGED, file: file ?? outsideFile(row), comesInstalled };
}

/** Nobody plays an outside version, but a device that pulls one reads its profile from the file. */
function outsideFile(row: WorkoutRow): string {
  const realIntervals = row.intervals.map((interval) => ({ ...interval, isFake: false, isTest: false }));
  return writeWorkoutFile({
    sparsePoints: pointsOf(row),
    realIntervals,
    trainerModes: [],
    workoutTexts: [],
    cooldownTextStart: null,
  });
}

/** The indoor workout that names the outside one as its other version. */
export const insideVersionOf = ({ id }: CatalogueWorkout) =>
  workoutCatalogue()
    .workouts.all()
    .find(({ outsideEquivalentId }) => outsideEquivalentId === id);

function pointsOf({ coursePoints }: Pick<WorkoutRow, 'coursePoints'>): CoursePoint[] {
  return coursePoints.split(';').map((point) => {
    const [seconds = 0, ftpPercent = 0] = point.split(',').map(Number);
    return { seconds, ftpPercent };
  });
}

/** The target of every second, in percent of FTP. */
export const targetsOfWorkout = (workout: CatalogueWorkout) => targetsOf(pointsOf(workout));

/** Devices read the profile, the intervals and their lengths from the file. */
export function toWorkoutModel(workout: CatalogueWorkout) {
  return {
    id: workout.id,
    name: workout.name,
    type: workout.type,
    description: workout.description,
    goals: workout.goals,
    updated: workout.updated,
    isActive: workout.isActive,
    hasText: workout.hasText,
    clientSupportLevel: workout.clientSupportLevel,
    tss: workout.tss,
    intensityFactor: workout.intensityFactor,
    averageFtpPercent: workout.averageFtpPercent,
    ftpMultiplier: workout.ftpMultiplier,
    profileId: workout.profileId,
    progressionId: workout.progressionId,
    rungmark: workout.rungmark,
    outsideEquivalentId: workout.outsideEquivalentId,
    externalProviderType: workout.externalProviderType,
    externalWorkoutId: workout.externalWorkoutId,
    memberId: workout.creatorId,
    created: workout.updated,
    duration: toTimeSpan(workout.duration),
    workoutAlternateDescription: workout.alternateDescription ?? '',
    data: workout.file,
    groupId: 0,
    sortOrder: 0,
  };
}
