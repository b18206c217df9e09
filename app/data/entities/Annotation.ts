/*
 * Turns the stored row of an annotation into the dates, flags and typed records that callers read.
 * The `data` column has a different shape for each annotation type, so its getters go through one
 * private method that checks the type first and gives null on a mismatch. The rules sit in a mixin
 * over a class with the row's fields, and the entity class adds what needs the set: cloning and
 * the rider's time zone. The getters keep no state of their own.
 */
import { type DateTime, type Duration, durationOf } from '@app/core/dates/DateTime';
import { SINGLE_DAY_DURATION } from '@app/core/dates/days';
import { type StoredDay, startOfDayIn, toStoredDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes, CUSTOM_PLAN_TYPES, HIATUS_TYPES } from '@app/core/enumerations';
import moment from 'moment';
import { entityOf, getTimezoneFromEntity } from '../context/DomainEntity';
import type { DbAnnotation } from '../tables/calendarTables';
import type { AnnotationData, CustomPlanReference, IStageEventModel } from '../tables/storedRecords';

/**
 * A stage event with moments and a duration in place of the stored text and seconds. `isTri`
 * decides which of the two discipline fields carries the value.
 */
export interface StageEventData {
  readonly duration: Duration | null;
  readonly startDate: DateTime;
  readonly endDate: DateTime;
  readonly name: string;
  readonly notes: string | null;
  readonly racePriority: IStageEventModel['RacePriority'];
  readonly stressEstimateType: IStageEventModel['StressEstimateType'];
  readonly stressEstimateValue: number;
  /** A triathlon's discipline; -1 for every other event. */
  readonly discipline: number;
  /** The discipline of an event that is no triathlon. */
  readonly targetDiscipline: number | null;
  readonly isTri: boolean;
}

/**
 * A mixin with the getters that derive from an annotation's stored fields. Query results and cached entities both use
 * it.
 */
export function withAnnotationRules<Base extends new (...args: any[]) => DbAnnotation>(base: Base) {
  // There is no constructor here, so the arguments reach the base class unchanged.
  return class extends base {
    /** The last day that the annotation covers. */
    get endDate(): StoredDay {
      // The first day is part of the duration, so one day is taken off: three days from 10 March
      // add two and give 12 March. The clone is needed because `add` changes a moment in place and
      // would move the stored date.
      return toStoredDay(this.date.clone().add(this.duration.asSeconds() - SINGLE_DAY_DURATION, 'seconds'));
    }

    get planId(): number | null {
      return this.#dataOf<number>(AnnotationTypes.PlanStart);
    }

    get customPlanId(): string | null {
      // `||` turns an empty id into null too, where `??` would let it through.
      return this.#dataOf<CustomPlanReference>(AnnotationTypes.CustomPlanStart)?.id || null;
    }

    get customPlanBlockData(): { id: string; start: StoredDay } | null {
      const block = this.#dataOf<CustomPlanReference>(AnnotationTypes.CustomPlanBlock);
      // A block that lacks its id or its start counts as absent, so callers get both or nothing.
      // Parsing as UTC keeps the calendar day independent of the device's zone.
      return block?.id && block.start ? { id: block.id, start: toStoredDay(moment.utc(block.start)) } : null;
    }

    get stageEventData(): StageEventData | null {
      const event = this.#dataOf<IStageEventModel>(AnnotationTypes.StageRace);
      return event && toStageEventData(event);
    }

    get isNormalStageRace(): boolean {
      // Compared with false instead of negated, because an annotation without stage data gives
      // undefined here and must not count as a normal stage race.
      return this.stageEventData?.isTri === false;
    }

    get isTriathlon(): boolean {
      return this.stageEventData?.isTri === true;
    }

    /** Days off within a custom plan. */
    get isCustomPlanHiatus(): boolean {
      // A day off outside a plan has no group id; null and an empty id both count as none.
      return this.isHiatus && !!this.plannedActivityGroupId;
    }

    get isCustomPlan(): boolean {
      // The type alone is not enough: the annotation must also belong to a group.
      return this.isCustomPlanType && !!this.plannedActivityGroupId;
    }

    get isCustomPlanType(): boolean {
      return CUSTOM_PLAN_TYPES.includes(this.typeId);
    }

    get isHiatus(): boolean {
      return HIATUS_TYPES.includes(this.typeId);
    }

    get isCustomPlanStart(): boolean {
      return this.typeId === AnnotationTypes.CustomPlanStart;
    }

    get isCustomPlanBlock(): boolean {
      return this.typeId === AnnotationTypes.CustomPlanBlock;
    }

    get isCustomPlanWeek(): boolean {
      return this.typeId === AnnotationTypes.CustomPlanWeek;
    }

    get isPlanStart(): boolean {
      return this.typeId === AnnotationTypes.PlanStart;
    }

    get isPlanWeek(): boolean {
      return this.typeId === AnnotationTypes.PlanWeek;
    }

    get isStageRace(): boolean {
      return this.typeId === AnnotationTypes.StageRace;
    }

    get isTimeOff(): boolean {
      return this.typeId === AnnotationTypes.TimeOff;
    }

    get isIllness(): boolean {
      return this.typeId === AnnotationTypes.Sickness;
    }

    get isInjury(): boolean {
      return this.typeId === AnnotationTypes.Injury;
    }

    /** The `data` column as the given annotation type defines it, or null for an annotation of another type. */
    #dataOf<Data extends AnnotationData>(type: AnnotationTypes): Data | null {
      // The cast checks nothing at run time. The type id alone vouches for the shape, so each
      // caller has to name the record that belongs to the type it passes.
      return this.typeId === type ? (this.data as Data | null) : null;
    }
  };
}

/** Something that covers whole days of the calendar and is no activity. */
export class Annotation extends withAnnotationRules(entityOf<DbAnnotation>()) {
  clone(): Annotation {
    // Object.assign takes only the instance's own fields; the mixin's getters live on the
    // prototype and derive their values anew. The set goes along because the time zone is looked
    // up through it.
    return new Annotation(Object.assign({}, this), this._dbSet);
  }

  /** The start of the annotation's day in the rider's time zone. */
  get renderDate(): DateTime {
    // The stored day is a midnight in UTC. Merely converting 10 March to Los Angeles would give
    // the evening of the 9th, so the start of the same calendar day is taken in the rider's zone.
    return startOfDayIn(this.date, getTimezoneFromEntity(this));
  }
}

/**
 * The stored duration is in seconds, and 0 becomes null. A `TargetDiscipline` of 7 goes to
 * `discipline` for a triathlon and to `targetDiscipline` for any other event.
 */
function toStageEventData(event: IStageEventModel): StageEventData {
  return {
    duration: event.Duration ? durationOf(event.Duration * 1000) : null,
    startDate: moment.utc(event.StartDate),
    endDate: moment.utc(event.EndDate),
    name: event.Name,
    notes: event.Notes,
    racePriority: event.RacePriority,
    stressEstimateType: event.StressEstimateType,
    stressEstimateValue: event.StressEstimateValue,
    discipline: event.IsTri ? event.TargetDiscipline : -1,
    targetDiscipline: event.IsTri ? null : event.TargetDiscipline,
    isTri: event.IsTri,
  };
}
