import { durationOf } from '@app/core/dates/DateTime';
import {
  ActivityMetricType,
  ActivityType,
  type IntegrationTokenType,
  StressEstimateType,
} from '@app/core/enumerations';
import { calculateTss, estimateTss } from '@app/core/training/trainingStress';
import type { EditableField } from '@app/data/tables/activityTables';
import {
  calendarTime,
  flag,
  integer,
  number,
  or,
  orNull,
  type Read,
  type Reader,
  seconds,
  text,
  textId,
} from '../server/input';
import { type Owner, tablePerMember } from '../store/Store';
import { type Row, storeRow, type Unstamped } from '../synchronisation/rows';

/** Any value that a device can store. A strange figure is no reason to turn a ride away. */
export const figure = number(-1e9, 1e9);
const ftp = number(-32_768, 32_767);

/** What a rider can change after the ride. */
export const EDITABLE_FIELDS = {
  ftp: or(ftp, 0),
  notes: orNull(text(20_000)),
  stressEstimateType: or(integer(0, 3), StressEstimateType.None),
  stressEstimateValue: orNull(number(0, 10_000)),
  useInTssScore: or(flag, true),
  excludeFromPRs: or(flag, false),
  excludeFromKestrel: or(flag, false),
  excludeFromProgressionHistory: or(flag, false),
} satisfies Readonly<Record<EditableField, Reader<unknown>>>;

export const ACTIVITY_FIELDS = {
  id: textId,
  dateTime: calendarTime,
  duration: seconds(7),
  activeDuration: orNull(seconds(7)),
  workoutId: orNull(integer()),
  originalFtp: or(ftp, 0),
  postRideFtp: orNull(figure),
  recommendedFtp: orNull(figure),
  averagePower: orNull(figure),
  normalizedPower: orNull(figure),
  kj: orNull(figure),
  tss: orNull(figure),
  /** In kilometres. */
  distance: orNull(figure),
  powerSource: orNull(text(1000)),
  isManualMatch: or(flag, false),
  groupWorkoutSessionId: orNull(text()),
  motivation: orNull(figure),
  failed: or(flag, false),
  failReason: orNull(text(1000)),
  clientSupportLevel: or(integer(), 0),
  appVersion: or(text(), ''),
  os: or(text(1000), ''),
  ...EDITABLE_FIELDS,
};

/** Of an activity that was recorded outdoors and came from another service. */
export interface OutsideInfo {
  readonly workoutName: string | null;
  readonly source: IntegrationTokenType;
  /** In metres. */
  readonly elevationGain: number;
  /** In km/h. */
  readonly averageSpeed: number;
  readonly maxSpeed: number;
}

/** A completed activity of any sport, without its seconds. A ride is served as a workout record too, with the same stamp. */
export interface Activity extends Read<typeof ACTIVITY_FIELDS> {
  readonly type: ActivityType;
  readonly outsideInfo: OutsideInfo | null;
  /** The rider's, in kilograms. */
  readonly weight: number | null;
  readonly updated: string;
}

interface ActivityMetric extends Row {
  readonly activityId: string;
  readonly type: ActivityMetricType;
  readonly value: number;
  readonly parameters: string | null;
}

export const activitiesOf = tablePerMember<Activity>('Activity');
/** The time of the deletion, by id. */
export const deletedActivitiesOf = tablePerMember<string>('DeletedActivity');
export const activityMetricsOf = tablePerMember<ActivityMetric>('ActivityMetric');

/** The seconds that were really done, without pauses and what was skipped. */
export const activeSeconds = ({ activeDuration, duration }: Pick<Activity, 'activeDuration' | 'duration'>) =>
  activeDuration ?? duration;

/** Devices have no row for a swim or a later sport, and learn from these metrics how long and how hard it was. */
export function storeMetrics(owner: Owner, activity: Activity): void {
  const { id: activityId, type, tss } = activity;
  if (type < ActivityType.Swimming) return;
  const metrics = activityMetricsOf(owner);
  const store = (type: ActivityMetricType, value: number) => {
    const all = metrics.all();
    const known = all.find((metric) => metric.activityId === activityId && metric.type === type);
    const id = known?.id ?? all.reduce((last, metric) => Math.max(last, Number(metric.id)), 0) + 1;
    storeRow<Unstamped<ActivityMetric>>(metrics, { id, activityId, type, value, parameters: null });
  };
  store(ActivityMetricType.ActiveDuration, activeSeconds(activity));
  store(ActivityMetricType.ManualTss, tss ?? 0);
}

export const isRide = ({ type }: Activity) => type === ActivityType.Cycling;

/** The stress follows the rider's estimate or else the FTP, and stays as it was while neither changes. */
export function withEdits(before: Activity, edits: Partial<Activity>): Activity {
  const after = { ...before, ...edits };
  const isAlike = (['ftp', 'stressEstimateType', 'stressEstimateValue'] as const).every(
    (key) => before[key] === after[key],
  );
  return { ...after, tss: isAlike ? before.tss : stressOf(after) };
}

function stressOf({
  stressEstimateType: type,
  stressEstimateValue: value,
  normalizedPower,
  ftp,
  ...activity
}: Activity) {
  const length = activeSeconds(activity);
  if (type === StressEstimateType.Uir && value) return estimateTss(value, durationOf(length * 1000));
  if (type !== StressEstimateType.None && value !== null) return value;
  return normalizedPower && ftp > 0 ? Math.round(calculateTss(normalizedPower / ftp, length)) : 0;
}
