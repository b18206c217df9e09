import { type DateTime, durationOf, utcNow } from '@app/core/dates/DateTime';
import { startOfDayIn, todayOf } from '@app/core/dates/StoredDay';
import { AnnotationTypes } from '@app/core/enumerations';
import { withAnnotationRules } from '@app/data/entities/Annotation';
import { annotationTable, type DbAnnotation } from '@app/data/tables/calendarTables';
import { observableRow } from '../entities/observableRow';
import type { AnnotationService } from './AnnotationService';

/** The kind of group that a plan's or an event's annotation stands for. */
export enum PlannedActivityGroupType {
  Plan = 0,
  CustomPlan = 1,
  StageEvent = 2,
  TriathlonEvent = 3,
}

export const AnnotationTypeDefaultColorIds: { readonly [type in AnnotationTypes]?: number } = {
  [AnnotationTypes.Note]: 1,
  [AnnotationTypes.Sickness]: 9,
  [AnnotationTypes.Injury]: 17,
  [AnnotationTypes.TimeOff]: 25,
  [AnnotationTypes.StageRace]: 33,
};

/** A calendar entry that covers whole days and is not an activity: a note, time off, or the marker of a plan or event. */
export class Annotation extends withAnnotationRules(observableRow(annotationTable)) {
  declare readonly service?: AnnotationService;

  constructor(fields: Partial<DbAnnotation>, service?: AnnotationService) {
    super(
      fields,
      {
        id: crypto.randomUUID(),
        created: utcNow(),
        updated: utcNow(),
        date: todayOf(service?.memberService),
        duration: durationOf(-1),
        typeId: AnnotationTypes.Note,
        colorId: 1,
        text: '',
        title: '',
      },
      service,
    );
  }

  clone(): Annotation {
    return new Annotation(this, this.service);
  }

  /** The start of the annotation's first day in the member's time zone. */
  get renderDate(): DateTime {
    return this.service ? startOfDayIn(this.date, this.service.memberService.timezoneId) : this.date.clone();
  }

  get isNote(): boolean {
    return this.typeId === AnnotationTypes.Note;
  }

  get isPlanStartOrStageEvent(): boolean {
    return this.plannedActivityGroupType !== null;
  }

  get plannedActivityGroupType(): PlannedActivityGroupType | null {
    if (this.isPlanStart) return PlannedActivityGroupType.Plan;
    if (this.isCustomPlanStart) return PlannedActivityGroupType.CustomPlan;
    if (!this.isStageRace) return null;
    return this.isNormalStageRace ? PlannedActivityGroupType.StageEvent : PlannedActivityGroupType.TriathlonEvent;
  }
}
