import { type Duration, utcNow } from '@app/core/dates/DateTime';
import { isoWeekdaysOf, occurrenceId, occurrencesOf, weekdayFlag } from '@app/core/dates/recurrence';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { RecurrenceTemplateType, RecurType, type WeekDays } from '@app/core/enumerations';
import { copyOf } from '@app/data/context/DomainEntity';
import { calendarRecurrenceTable, type DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import moment from 'moment';
import { observableRow } from '../entities/observableRow';

/** The repeating schedule of a planned activity: a rule, and a template of its occurrences. */
export class CalendarRecurrence extends observableRow(calendarRecurrenceTable) {
  constructor(fields: Partial<DbCalendarRecurrence>) {
    super(fields, {
      id: crypto.randomUUID(),
      created: utcNow(),
      updated: utcNow(),
      dataTemplate: {},
      excludedIndices: [],
      recurEvery: 1,
      templateType: RecurrenceTemplateType.PlannedActivity,
    });
  }

  /** The time of day of every occurrence. */
  get timeOfDate(): Duration | null {
    const time = 'TimeOfDay' in this.dataTemplate ? this.dataTemplate.TimeOfDay : null;
    return time ? moment.duration(time) : null;
  }

  /** Whether planned activities can be made of it. */
  get isValid(): boolean {
    return this.templateType === RecurrenceTemplateType.PlannedActivity && this.recurEvery >= 1;
  }

  get isCustom(): boolean {
    return this.recurType > RecurType.Custom;
  }

  get weekDaysArray(): WeekDays[] {
    return isoWeekdaysOf(this.weekDays).map(weekdayFlag);
  }

  /** A copy of the series that lacks one occurrence. */
  excluding(index: number): CalendarRecurrence {
    return new CalendarRecurrence({ ...this.toJS(), excludedIndices: [...new Set([...this.excludedIndices, index])] });
  }

  /** A copy of the series that ends on the day before a stored day, or sooner if the series does. */
  endingBefore(day: StoredDay): CalendarRecurrence {
    const eve = day.clone().subtract(1, 'day');
    const endDate = this.endDate?.isBefore(eve) ? this.endDate : eve;
    return new CalendarRecurrence({ ...this.toJS(), endDate, occurrences: null });
  }

  /** The days of all positions, the excluded ones among them. */
  get days(): StoredDay[] {
    return occurrencesOf({ ...this.toJS(), excludedIndices: [] }).map(({ date }) => date);
  }

  /** Whether the occurrence at this position is still there. */
  has(index: number | null): boolean {
    return occurrencesOf(this.toJS()).some((occurrence) => occurrence.index === index);
  }

  /** If the series has ended before the day: the id of its next occurrence, with which another series may go on. */
  nextIdBefore(day: StoredDay): string | null {
    const { endDate } = this;
    if (!endDate?.isBefore(day, 'day')) return null;
    const days = occurrencesOf({ ...this.toJS(), endDate: day, occurrences: null, excludedIndices: [] });
    const next = days.find(({ date }) => date.isAfter(endDate, 'day'));
    return next ? occurrenceId(this.id, next.index) : null;
  }

  clone(): CalendarRecurrence {
    const dataTemplate = Object.fromEntries(
      Object.entries(this.dataTemplate).map(([key, value]) => [key, copyOf(value)]),
    );
    return new CalendarRecurrence({ ...this.toJS(), dataTemplate, excludedIndices: [...this.excludedIndices] });
  }

  equals(other: CalendarRecurrence): boolean {
    return JSON.stringify(this.toJS()) === JSON.stringify(other.toJS());
  }
}
