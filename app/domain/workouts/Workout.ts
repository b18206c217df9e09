/*
 * Holds a workout in full, on top of the summary fields it inherits, and turns the stored data
 * into what screens and the calendar use. The constructor copies a row into observable fields and
 * `toJS` turns them back into a row. The display getters lay the member's translation over the
 * stored text, and the translation is looked up through the service that the constructor receives.
 * `mapWorkoutToSerialize` waits for the level first and then builds a plain object.
 */
import type { DateTime } from '@app/core/dates/DateTime';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { IInterval } from '@app/data/tables/storedRecords';
import type { workoutTable, workoutTranslationTable } from '@app/data/tables/workoutTables';
import { isWorkoutInterval } from '@app/formats/workout-file/courseIntervals';
import { computed, makeObservable, observableRef } from 'mobx';
import { LazyTranslation } from '../entities/LazyLookup';
import { PartialWorkout } from './PartialWorkout';
import type { WorkoutService } from './WorkoutService';

export type DbWorkout = RowOf<typeof workoutTable>;
export type WorkoutTranslation = RowOf<typeof workoutTranslationTable>;

/** A whole workout: its summary, its intervals and its texts. The stored texts are English. */
export class Workout extends PartialWorkout {
  alternateDescription: string | null;
  created: DateTime;
  description: string | null;
  goals: string | null;
  intervals: IInterval[];
  updated: DateTime;

  /**
   * A `#` field is no own property, so the lookup does not appear in `Object.values` or when a
   * workout is printed.
   */
  readonly #translation = new LazyTranslation<WorkoutTranslation>();

  constructor(row: DbWorkout, service?: WorkoutService) {
    super(row, service);
    this.alternateDescription = row.alternateDescription;
    this.created = row.created;
    this.description = row.description;
    this.goals = row.goals;
    // A row with null here becomes an empty list, and `toJS` then writes that list back instead of
    // null.
    this.intervals = row.intervals ?? [];
    this.updated = row.updated;
    // References only: replacing `intervals` notifies readers, while changing an element inside
    // the array does not.
    makeObservable(this, {
      alternateDescription: observableRef,
      created: observableRef,
      description: observableRef,
      goals: observableRef,
      intervals: observableRef,
      updated: observableRef,
      workoutIntervals: computed,
      textData: computed,
    });
  }

  /**
   * A column that is added to this class must be added here as well as in the constructor, or it
   * is missing from the row.
   */
  override toJS(): DbWorkout {
    const { alternateDescription, created, description, goals, intervals, updated } = this;
    return { ...super.toJS(), alternateDescription, created, description, goals, intervals, updated };
  }

  /** The texts in the member's language; null in English, and while they load. */
  get translation(): WorkoutTranslation | null {
    return this.#translation.of(this.id, this.workoutService);
  }

  /**
   * `||` rather than `??`, because a translation may hold an empty text: goals of '' over 'Endure'
   * must show 'Endure'.
   */
  get displayDescription(): string {
    return this.translation?.description || this.description || '';
  }

  get displayGoals(): string {
    return this.translation?.goals || this.goals || '';
  }

  get displayAlternateDescription(): string {
    return this.translation?.alternateDescription || this.alternateDescription || '';
  }

  /**
   * Null means that there are no intervals at all. If the only one spans the whole workout, the
   * result is an empty array.
   */
  get workoutIntervals(): IInterval[] | null {
    return this.intervals?.length ? workoutIntervalsFromRaw(this.intervals) : null;
  }

  /** The translated on-screen texts, for screens. Everybody else awaits `loadTextData`. */
  get textData(): TextData {
    return readTextData(this.translation);
  }

  async loadTextData(): Promise<TextData> {
    return readTextData(await this.#translation.loadFor(this.id, this.workoutService));
  }
}

type TextData = readonly { readonly Text: string }[];

/** A damaged translation counts as none, so that the English texts are shown. */
function readTextData(translation: WorkoutTranslation | null): TextData {
  try {
    // Valid JSON need not be a list: 'null' or '{}' parses without an error, so the array check is
    // needed besides the `catch`.
    const texts: unknown = JSON.parse(translation?.textData || '[]');
    return Array.isArray(texts) ? texts : [];
  } catch {
    return [];
  }
}

/** The top-level intervals in order, without the one that spans the whole workout. */
export function workoutIntervalsFromRaw<Interval extends IInterval>(intervals: readonly Interval[]): Interval[] {
  // `filter` makes a new array, so sorting leaves the caller's intervals in their order. At equal
  // starts the longer interval comes first, which the loop below relies on.
  const sorted = intervals
    .filter((interval) => !isWorkoutInterval(interval))
    .sort((one, other) => one.start - other.start || other.end - one.end);
  const kept: Interval[] = [];
  for (const interval of sorted) {
    // An interval that ends no later than the last kept one lies inside it. With A 0–600, A1 0–300
    // and B 600–1200, A is kept, A1 is dropped as 300 is not above 600, and B is kept. An exact
    // duplicate is dropped too.
    if (interval.end > (kept.at(-1)?.end ?? -Infinity)) kept.push(interval);
  }
  return kept;
}

export type SerializedWorkout = Awaited<ReturnType<typeof mapWorkoutToSerialize>>;

/** The workout as it stands in the template of a calendar recurrence. */
export async function mapWorkoutToSerialize(workout: Workout) {
  const { progressionId, rungmark } = await workout.loadLevel();
  return {
    Id: workout.id,
    Updated: workout.updated,
    AverageFtpPercent: workout.averageFtpPercent,
    ClientSupportLevel: workout.clientSupportLevel,
    Created: workout.created,
    Description: workout.description,
    Duration: workout.duration,
    FtpMultiplier: workout.ftpMultiplier,
    Goals: workout.goals,
    HasText: workout.hasText,
    IntensityFactor: workout.intensityFactor,
    IsActive: workout.isActive,
    MemberId: workout.creatorId,
    Name: workout.name,
    OutsideEquivalentId: workout.outsideEquivalentId,
    ProgressionId: progressionId,
    Rungmark: rungmark,
    Tss: workout.tss,
    Type: workout.type,
    WorkoutAlternateDescription: workout.alternateDescription,
  };
}
