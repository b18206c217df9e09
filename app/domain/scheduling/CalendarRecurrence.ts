import { inject } from '@app/core/container/inject';
import type { Duration } from '@app/core/dates/DateTime';
import { copyOf } from '@app/data/context/DomainEntity';
import { CalendarRecurrenceRepository } from '@app/data/repositories/plainRepositories';
import { calendarRecurrenceTable, type DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import moment from 'moment';
import { MemberOwnedService } from '../entities/MemberOwnedService';
import { observableRow } from '../entities/observableRow';

/** The repeating schedule of a planned activity: a rule, and a template of its occurrences. */
export class CalendarRecurrence extends observableRow(calendarRecurrenceTable) {
  /** The time of day of every occurrence. */
  get timeOfDate(): Duration | null {
    const time = 'TimeOfDay' in this.dataTemplate ? this.dataTemplate.TimeOfDay : null;
    return time ? moment.duration(time) : null;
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

export class CalendarRecurrenceService extends MemberOwnedService<CalendarRecurrence, DbCalendarRecurrence> {
  constructor(repository = inject(CalendarRecurrenceRepository)) {
    super(repository);
  }

  createDomainEntity(row: DbCalendarRecurrence): CalendarRecurrence {
    return new CalendarRecurrence(row);
  }
}

export const ICalendarRecurrenceServiceType = CalendarRecurrenceService;
