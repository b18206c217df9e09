import type { EntityKey } from '@app/data/changes/EntityChangeManager';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import type { RideFileContent } from '@app/formats/ride-file/CyclingData';
import type { CommandContext } from '../commands/Command';

const isReading = (value: unknown) => value === null || Number.isFinite(value);

/** A text in the place of a number could add fields and lines to the file, so every number is checked first. */
function isSound({ workoutData, intervalData, sparseCourseData = [], extendIntervals = [] }: RideFileContent): boolean {
  return (
    workoutData.every(
      (point) =>
        Number.isFinite(point.ticks) &&
        isReading(point.power) &&
        isReading(point.cadence) &&
        isReading(point.heartRate) &&
        isReading(point.speed) &&
        isReading(point.targetPower) &&
        isReading(point.distance) &&
        isReading(point.latitude) &&
        isReading(point.longitude) &&
        isReading(point.altitude) &&
        isReading(point.status),
    ) &&
    [...intervalData, ...sparseCourseData, ...extendIntervals].every((record) =>
      Object.entries(record).every(([key, value]) =>
        key === 'name' || key === 'title' ? typeof value === 'string' : typeof value === 'boolean' || isReading(value),
      ),
    )
  );
}

/** A file that could not be deleted fails no command, because its row is gone. */
export async function deleteRideFiles(ids: readonly EntityKey[], context: CommandContext): Promise<void> {
  const files = context.container.get(ActivityDataService);
  for (const id of ids) {
    await files
      .deleteFiles(String(id), context.fileSystem)
      .catch((failure: unknown) => context.log(`The files of ${id} were not deleted:`, failure));
  }
}

/** Writes the ride file of a ride or an activity that came from the web service. */
export async function writePulledData(id: string, data: RideFileContent, context: CommandContext): Promise<void> {
  if (!isSound(data)) throw new Error(`The ride data of ${id} is invalid`);
  await context.wait();
  await context.container.get(ActivityDataService).writeData({ id }, data, context.fileSystem);
}
