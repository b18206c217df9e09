import type { ListRow } from '@app/components/long-list/RowLayout';
import type { CalendarItem, CalendarWeekItem } from '@app/domain/calendar/calendarItems';
import type { CalendarService } from '@app/domain/calendar/CalendarService';
import { WEEK_HEADER_HEIGHT } from '@app/widgets/calendar-cards/cardHeights';
import { computed, type IComputedValue, makeObservable } from 'mobx';
import { type DayFacts, getDayHeight } from './dayLayout';

export interface CalendarRow extends ListRow {
  /** The hint stands in for the first week's header, and the spinner follows the last day. */
  readonly content: CalendarItem | 'hint' | 'spinner';
  /** The day that the row stands for: a week's Monday, and the nearest day for the hint and the spinner. */
  readonly dayId: string;
}

const SPINNER_HEIGHT = 48;

/** A week's header and its Monday have the same id. */
export const rowKey = (type: CalendarItem['type'], id: string): string => `${type} ${id}`;

/** The rows of the list. A row stays the same object while its height does, so a change renders only its own day. */
export class CalendarRows {
  private readonly byWeek = new Map<CalendarWeekItem, IComputedValue<readonly CalendarRow[]>>();

  constructor(
    private readonly calendar: CalendarService,
    private readonly facts: DayFacts,
  ) {
    makeObservable(this, { all: computed });
  }

  get all(): readonly CalendarRow[] {
    const [first, ...rest] = this.calendar.weeks.flatMap((week) => this.rowsOf(week));
    if (!first) return [];
    const { dayId } = rest.at(-1) ?? first;
    return [
      { ...first, content: 'hint' },
      ...rest,
      { key: 'spinner', height: SPINNER_HEIGHT, content: 'spinner', dayId },
    ];
  }

  private rowsOf(week: CalendarWeekItem): readonly CalendarRow[] {
    const rows = this.byWeek.get(week) ?? this.follow(week);
    this.byWeek.set(week, rows);
    return rows.get();
  }

  private follow(week: CalendarWeekItem): IComputedValue<readonly CalendarRow[]> {
    const header = rowOf(week, WEEK_HEADER_HEIGHT);
    const days = week.days.map((day) =>
      computed(() => rowOf(day, getDayHeight(day, this.facts)), {
        equals: (one, other) => one.height === other.height,
      }),
    );
    return computed(() => [header, ...days.map((day) => day.get())]);
  }
}

function rowOf(item: CalendarItem, height: number): CalendarRow {
  return { key: rowKey(item.type, item.id), height, content: item, dayId: item.id };
}
