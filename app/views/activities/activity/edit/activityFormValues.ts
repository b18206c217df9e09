import type { FormErrors } from '@app/components/forms/useForm';
import type { Duration } from '@app/core/dates/DateTime';
import { ActivityType, StressEstimateType } from '@app/core/enumerations';
import { estimateTss, intensities } from '@app/core/training/trainingStress';
import { tStr } from '@app/core/translation/tStr';
import type { Activity } from '@app/data/entities/Activity';
import type { ActivityEdits } from '@app/domain/rides/ActivityDetailsService';

export interface StressEstimate {
  readonly stressEstimateType: StressEstimateType;
  readonly stressEstimateValue: number | null;
}

export interface ActivityFormValues extends StressEstimate {
  readonly name: string;
  readonly notes: string;
  /** As it is typed. Only a ride has one. */
  readonly ftp: string;
  /** This and `includeInPrs` are the activity's own. A save leaves them as they are. */
  readonly useInTssScore: boolean;
  readonly includeInPrs: boolean;
  /** Where the estimate comes from. A plan's is only shown, and never saved as the activity's own. */
  readonly source: 'activity' | 'plan' | 'rider';
}

type Edited = Pick<
  Activity,
  | keyof StressEstimate
  | 'externalName'
  | 'notes'
  | 'isOtherActivity'
  | 'type'
  | 'ftp'
  | 'useInTssScore'
  | 'includeInPersonalRecords'
>;

export const isFtpCapable = ({ type }: Pick<Activity, 'type'>) => type === ActivityType.Cycling;

export function getInitialFormValues(activity: Edited, planned?: StressEstimate | null): ActivityFormValues {
  const usingFallbackTss = activity.stressEstimateType === StressEstimateType.None && !!planned?.stressEstimateType;
  const { stressEstimateType, stressEstimateValue } = usingFallbackTss ? planned : activity;
  return {
    name: activity.externalName ?? tStr('My Activity'),
    notes: activity.notes ?? '',
    ftp: activity.ftp ? String(activity.ftp) : '',
    stressEstimateType,
    stressEstimateValue,
    useInTssScore: activity.useInTssScore,
    includeInPrs: activity.includeInPersonalRecords,
    source: usingFallbackTss ? 'plan' : 'activity',
  };
}

/** What the TSS field shows. A typed 0 stays, so that the form can say what is wrong with it. */
export function tssOf(values: ActivityFormValues, duration: Duration): number | null {
  const { stressEstimateType: type, stressEstimateValue: value, source } = values;
  if (type === StressEstimateType.Uir) return estimateTss(value, duration) || null;
  return source === 'rider' ? value : value || null;
}

/** A typed TSS that is exactly the estimate of a level counts as that level. */
export function estimateFromTss(tss: number | null, duration: Duration): StressEstimate {
  const level = tss && intensities.findLast(({ value }) => estimateTss(value, duration) === tss);
  return level
    ? { stressEstimateType: StressEstimateType.Uir, stressEstimateValue: level.value }
    : { stressEstimateType: StressEstimateType.Tss, stressEstimateValue: tss };
}

export function validateActivityForm(
  values: ActivityFormValues,
  activity: Pick<Activity, 'type'>,
): FormErrors<{ name: string; tss: number; ftp: string }> {
  const isTyped = values.source === 'rider' && values.stressEstimateType === StressEstimateType.Tss;
  return {
    name: values.name.trim() ? undefined : tStr('Name required'),
    tss: isTyped ? tssError(values.stressEstimateValue) : undefined,
    ftp: isFtpCapable(activity) ? ftpError(Number(values.ftp)) : undefined,
  };
}

function ftpError(ftp: number): string | undefined {
  if (ftp <= 0) return tStr('FTP must be greater than zero');
  return ftp >= 1000 ? tStr('FTP must be less than 1000') : undefined;
}

function tssError(tss: number | null): string | undefined {
  if (tss === null) return undefined;
  if (tss <= 0) return tStr('TSS must be greater than zero');
  return tss >= 10_000 ? tStr('TSS must be less than 10000') : undefined;
}

export function toActivityEdits(values: ActivityFormValues, activity: Edited): ActivityEdits {
  const { name, notes, source } = values;
  const ride = isFtpCapable(activity) ? { ftp: Math.round(Number(values.ftp)) } : {};
  // The device knows only the TSS of other sports, so sending that back would erase the level that the rider chose.
  if (source !== 'rider' && activity.isOtherActivity) return { name, notes };
  const { stressEstimateType: type, stressEstimateValue: value } = source === 'rider' ? values : activity;
  return {
    name,
    notes,
    ...ride,
    stressEstimateType: value ? type : StressEstimateType.None,
    stressEstimateValue: value,
  };
}
