import { type Duration, durationOf } from '@app/core/dates/DateTime';
import { ActivityMetricType, ActivityType, StressEstimateType } from '@app/core/enumerations';
import { logWarning } from '@app/core/logging/failures';
import { estimateTss } from '@app/core/training/trainingStress';
import type { ActivityFileModel } from '@app/formats/activity-file/ActivityFileModel';
import { observable, runInAction } from 'mobx';
import { entityOf } from '../context/DomainEntity';
import type { activityTable } from '../tables/activityTables';
import type { RowOf } from '../tables/DatabaseTable';
import type { CyclingActivity } from './CyclingActivity';
import type { ActivityMetric } from './plainEntities';
import type { PlannedActivity } from './PlannedActivity';
import type { RunningActivity } from './RunningActivity';
import type { Workout } from './Workout';

/** This many samples are enough to tell whether a run was measured with power. */
const SAMPLES_TO_SEARCH = 100;

/**
 * A completed activity of any sport. Figures of rides and runs come from the row of that sport. Without such a row they
 * come from the activity's metrics, or are empty.
 */
export class Activity extends entityOf<RowOf<typeof activityTable>>() {
  declare cyclingActivity?: CyclingActivity | null;
  declare runningActivity?: RunningActivity | null;
  declare matchedPlannedActivity?: PlannedActivity | null;
  declare metrics?: readonly ActivityMetric[] | null;

  readonly #fileModel = observable.box<ActivityFileModel | null>(null, { deep: false });

  /** The details that the activity's screen has loaded. */
  get fileModel(): ActivityFileModel | null {
    return this.#fileModel.get();
  }

  setFileModel(model: ActivityFileModel): void {
    const attached = this.fileModel;
    if (attached === model) logWarning('<Activity> setting the same file model on activity');
    else if (attached) throw new Error('<Activity> file model is already set');
    else runInAction(() => this.#fileModel.set(model));
  }

  /** A swim, or any other sport that has neither a row of its own nor a ride file. */
  get isOtherActivity(): boolean {
    return this.type >= ActivityType.Swimming;
  }

  get workout(): Workout | null {
    return this.cyclingActivity?.workout ?? null;
  }

  // Lists mix activities with planned activities, which alone have a value for these two getters.

  get groupWorkoutRoomId(): null {
    return null;
  }

  get plannedActivityGroupId(): null {
    return null;
  }

  get name(): string {
    return this.externalName ?? this.cyclingActivity?.name ?? '';
  }

  get distance(): number | null {
    return this.#sport?.distance ?? null;
  }

  get activeDuration(): Duration {
    const metric = this.#metric(ActivityMetricType.ActiveDuration);
    if (metric) return durationOf(metric.value * 1000);
    return this.#sport?.activeDuration ?? durationOf(0);
  }

  /** The active duration, or the whole one if none was measured, as for most swims and walks. */
  get displayDuration(): Duration {
    const { activeDuration } = this;
    return activeDuration.asSeconds() > 0 ? activeDuration : this.duration;
  }

  get ftp(): number | null {
    return this.#ride?.ftp ?? null;
  }

  get hasPowerData(): boolean {
    if (this.type === ActivityType.Cycling) return this.#ride?.hasPowerData ?? false;
    return this.#run?.workoutData?.slice(0, SAMPLES_TO_SEARCH).some(({ power }) => !!power) ?? false;
  }

  get includeInPersonalRecords(): boolean {
    if (this.type === ActivityType.Cycling) return !this.#ride?.excludeFromPRs;
    return this.type === ActivityType.Running && !this.#run?.excludeFromPersonalRecords;
  }

  get useInTssScore(): boolean {
    return this.#sport?.useInTssScore ?? false;
  }

  get stressEstimateType(): StressEstimateType {
    return this.#sport?.stressEstimateType ?? (this.#manualTss ? StressEstimateType.Tss : StressEstimateType.None);
  }

  get stressEstimateValue(): number | null {
    return this.#sport ? this.#sport.stressEstimateValue : this.#manualTss;
  }

  get tss(): number {
    const value = this.stressEstimateValue ?? 0;
    return this.stressEstimateType === StressEstimateType.Uir ? estimateTss(value, this.activeDuration) : value;
  }

  get #manualTss(): number | null {
    return (this.isOtherActivity && this.#metric(ActivityMetricType.ManualTss)?.value) || null;
  }

  #metric(type: ActivityMetricType): ActivityMetric | undefined {
    return this.metrics?.find((metric) => metric.type === type);
  }

  get #ride(): CyclingActivity | null | undefined {
    return this.type === ActivityType.Cycling ? this.cyclingActivity : null;
  }

  get #run(): RunningActivity | null | undefined {
    return this.type === ActivityType.Running ? this.runningActivity : null;
  }

  get #sport(): CyclingActivity | RunningActivity | null | undefined {
    return this.#ride ?? this.#run;
  }
}
