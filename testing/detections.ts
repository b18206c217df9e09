import { ProgressionId } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { savePlannedActivity } from '../service/calendar/changes';
import { workoutCatalogue } from '../service/catalogue/workouts';
import type { RunningService } from '../service/startService';
import { thresholdsOf } from '../service/tables/measurements';
import { readPlannedActivity, planWorkout } from '../service/tables/PlannedActivity';
import { robin, sentRide, tokenOf } from './service';

// These act as the first sample rider, whose FTP of 245 is old.

export const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();

export const ownerOn = ({ data }: RunningService) => ({ data, memberId: robin.member.Id });

/** The Threshold workout that is nearest to the level. */
export function thresholdWorkout(level: number) {
  const gap = ({ rungmark }: { rungmark: number | null }) => Math.abs(rungmark! - level);
  const workouts = workoutCatalogue().workouts.all();
  return workouts
    .filter(({ progressionId }) => progressionId === ProgressionId.Threshold)
    .toSorted((a, b) => gap(a) - gap(b))[0]!;
}

/** Uploads a ride of yesterday, which passes at 200 W and fails at 150 W. */
export async function uploadRide(
  service: RunningService,
  fields: object = {},
  effort?: Parameters<typeof sentRide>[1],
): Promise<void> {
  const ride = {
    Id: crypto.randomUUID(),
    DateTime: daysAgo(1),
    Ftp: 245,
    WorkoutId: thresholdWorkout(3).id,
    ...fields,
  };
  const response = await fetch(`${service.apiAddress}v4/workoutrecords`, {
    method: 'PUT',
    headers: { Authorization: `Basic ${tokenOf(robin.member.Username, robin.password)}` },
    body: JSON.stringify(sentRide(ride, effort)),
  });
  if (!response.ok) throw new Error(`The ride was refused: ${await response.text()}`);
}

/** Nine passed workouts of level 3, and a tenth with twenty minutes at 274 W: they show an FTP of 260. */
export async function trainForDetection(service: RunningService): Promise<void> {
  for (let count = 0; count < 9; count++) await uploadRide(service);
  await uploadRide(service, {}, { watts: 274, seconds: 1200 });
}

/** With another `FtpUpdated`, the rider has had the same FTP since then. */
export function changeRider(service: RunningService, changes: Partial<typeof robin.member>): void {
  const { members } = service.accounts;
  members.set(robin.member.Id, { ...members.get(robin.member.Id)!, ...changes });
  const thresholds = thresholdsOf(ownerOn(service));
  const { FtpUpdated: updated } = changes;
  if (updated) for (const entry of thresholds.all()) thresholds.set(entry.id, { ...entry, updated });
}

export function planRampTest(service: RunningService, id: string, daysAhead: number, fields: object = {}): void {
  planAhead(service, RAMP_TEST_ID, id, daysAhead, fields);
}

export function planAhead(
  service: RunningService,
  workoutId: number,
  id: string,
  daysAhead: number,
  fields: object = {},
): void {
  const date = `${daysAgo(-daysAhead).slice(0, 10)}T00:00:00.000Z`;
  const blank = readPlannedActivity({ id, created: date, date, ...fields });
  savePlannedActivity(ownerOn(service), { ...blank, ...planWorkout(workoutCatalogue().workouts.get(workoutId)!) });
}
