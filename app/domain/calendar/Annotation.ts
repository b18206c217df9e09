import { type DateTime, durationOf, utcNow } from '@app/core/dates/DateTime';
import { AnnotationTypes } from '@app/core/enumerations';
import { withAnnotationRules } from '@app/data/entities/Annotation';
import { annotationTable, type DbAnnotation } from '@app/data/tables/calendarTables';
import { observableRow } from '../entities/observableRow';
import type { AnnotationService } from './AnnotationService';
import { startOfDayIn, storedToday } from './calendarDays';

export const AnnotationTypeDefaultColorIds: { readonly [type in AnnotationTypes]?: number } = {
  [AnnotationTypes.Note]: 1,
  [AnnotationTypes.Sickness]: 9,
  [AnnotationTypes.Injury]: 17,
  [AnnotationTypes.TimeOff]: 25,
  [AnnotationTypes.StageRace]: 33,
};

/** A calendar entry that covers whole days and is not an activity: a note, time off, or the marker of a plan or event. */
export class Annotation extends withAnnotationRules(observableRow(annotationTable)) {
  constructor(
    fields: Partial<DbAnnotation>,
    readonly service?: AnnotationService,
  ) {
    super(fields, {
      id: crypto.randomUUID(),
      created: utcNow(),
      updated: utcNow(),
      date: storedToday(),
      duration: durationOf(-1),
      typeId: AnnotationTypes.Note,
      colorId: 1,
      text: '',
      title: '',
    });
  }

  clone(): Annotation {
    return new Annotation(this, this.service);
  }

  /** The start of the annotation's first day in the member's time zone. */
  get renderDate(): DateTime {
    return this.service ? startOfDayIn(this.date, this.service.memberService.timezoneId) : this.date.clone();
  }
}
