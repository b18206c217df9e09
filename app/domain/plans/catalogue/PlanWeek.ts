// A week of a catalogue plan, and what stands on its days.

import { type Duration, durationOf } from '@app/core/dates/DateTime';
import type { WeekDay } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { calculateIntensity, estimateTss, intensities } from '@app/core/training/trainingStress';
import { lazyEntity } from '@app/data/services/lazyEntity';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { planWeekTranslationTable } from '@app/data/tables/planTables';
import type { DbPlanActivity, DbPlanWeek, DbPlanWorkout } from '@app/data/tables/storedRecords';
import { LazyTranslation } from '../../entities/LazyLookup';
import type { PartialWorkout } from '../../workouts/PartialWorkout';
import type { Plan } from './Plan';
import type { PlanService } from './planServices';

export type PlanWeekTranslation = RowOf<typeof planWeekTranslationTable>;

/**
 * Halves go up: 411.25 becomes 4112.5, is rounded to 4113 and gives 411.3.
 */
export const toOneDecimal = (value: number) => Math.round(10 * value) / 10;

/** Plans count weekdays from Monday, the date library from Sunday. */
export const dayOfWeekIndexToSundayBasedIndex = (index: number) => (index < 6 ? index + 1 : 0);

/** A base class whose instances hold the fields of a record. The fields are not observable. */
function plainRecord<Fields extends object>(...names: (keyof Fields)[]) {
  return class {
    constructor(record: Fields) {
      // Copies the listed fields alone, once and shallowly. The cast below promises all fields of
      // the record, so a name left out of the list reads as undefined without a type error.
      for (const name of names) Object.assign(this, { [name]: record[name] });
    }
  } as new (record: Fields) => Readonly<Fields>;
}

export class PlanWorkout extends plainRecord<DbPlanWorkout>(
  'id',
  'week',
  'dayOfWeek',
  'updated',
  'clientSupportLevel',
) {
  /**
   * With "declare" this narrows the type and creates no field. A real field would be initialised
   * after super() and could wipe the value just copied.
   */
  declare readonly dayOfWeek: WeekDay;

  readonly #service: PlanService | undefined;

  constructor(record: DbPlanWorkout, service?: PlanService) {
    super(record);
    this.#service = service;
  }

  /** Null until the workout's summary has been read. */
  get workout(): PartialWorkout | null {
    // The id is that of the workout itself, not of its place in the plan, so it serves as the key
    // to the summary.
    return lazyEntity(this.#service?.partialWorkoutService, this.id);
  }
}

/** A run, a swim or a session of another sport. */
export class PlanActivity extends plainRecord<DbPlanActivity>(
  'id',
  'type',
  'name',
  'description',
  'week',
  'dayOfWeek',
  'distance',
  '_duration',
  'intensityRating',
) {
  declare readonly dayOfWeek: WeekDay;

  get duration(): Duration {
    // _duration is in seconds and durationOf takes milliseconds: 3600 gives one hour.
    return durationOf(1000 * this._duration);
  }

  get intensityFactor(): number | null {
    // Ratings count from 1 and the array from 0, so rating 7 reads index 6. A rating outside the
    // array gives null, and intensity is then null too.
    return intensities[this.intensityRating - 1]?.computed ?? null;
  }

  get intensity(): number | null {
    return this.intensityFactor === null ? null : calculateIntensity(this.intensityFactor, this.duration);
  }

  get tss(): number {
    // Goes by the rating itself and not through intensityFactor. An hour at rating 7 gives 72.
    return estimateTss(this.intensityRating, this.duration);
  }

  get displayName(): string {
    return this.name || '';
  }

  get displayDescription(): string {
    return this.description || '';
  }
}

/**
 * Holds its own texts but not its sessions. Those stay in the plan's lists and are filtered at
 * each read, so a plan that replaces its workouts regroups them without new weeks.
 */
export class PlanWeek extends plainRecord<DbPlanWeek>('id', 'name', 'description', 'tips', 'sortOrder') {
  readonly #translation = new LazyTranslation<PlanWeekTranslation>();
  readonly #plan: Plan;

  constructor(record: DbPlanWeek, plan: Plan) {
    super(record);
    this.#plan = plan;
  }

  get planWorkouts(): PlanWorkout[] {
    // A session names its week by sortOrder, not by the week's id.
    return this.#plan.workouts.filter(({ week }) => week === this.sortOrder);
  }

  get planActivities(): PlanActivity[] {
    return this.#plan.planActivities.filter(({ week }) => week === this.sortOrder);
  }

  get duration(): Duration {
    return durationOf(this.sumOf(({ duration }) => duration.asMilliseconds()));
  }

  get durationInHours(): number {
    // Rounds once, after the sum: two sessions of 3 minutes give 0.1, where rounding each would
    // give 0.2.
    return toOneDecimal(this.duration.asHours());
  }

  get tss(): number {
    return this.sumOf(({ tss }) => tss);
  }

  get translation(): PlanWeekTranslation | null {
    const { service } = this.#plan;
    // The plan service keeps the translations of weeks in a repository of their own. This object
    // passes it on under the name that the lookup reads.
    return this.#translation.of(
      this.id,
      service && { memberService: service.memberService, translationRepository: service.weekTranslationRepository },
    );
  }

  get displayName(): string {
    return this.translation?.name || this.name || '';
  }

  get displayDescription(): string {
    return this.translation?.description || this.description || '';
  }

  get displayTips(): string {
    return this.translation?.tips || this.tips || '';
  }

  /** Of all sports. A workout whose summary has not been read yet counts for nothing. */
  private sumOf(figure: (session: PartialWorkout | PlanActivity) => number): number {
    // flatMap drops the empty array that stands for a missing summary. A ride of 50 and a swim of
    // 72 give 122, and the swim alone gives 72 while the ride is unread.
    return sumBy([...this.planWorkouts.flatMap(({ workout }) => workout ?? []), ...this.planActivities], figure);
  }
}
