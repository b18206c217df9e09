/*
 * Saves recurrences through `CalendarRecurrenceService` on a test device and checks which
 * occurrences the calendar then shows. Before each test, a newly opened calendar gets one daily
 * series, `abc`, with two days; the tests save over it, add to it, sign out or expand it. The last
 * one checks the two date limits as numbers.
 */
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { RecurrenceTemplateType, RecurType } from '@app/core/enumerations';
import type { DbCalendarRecurrence } from '@app/data/tables/calendarTables';
import { openCalendar, type TestCalendar } from '@testing/calendars';
import { noor, robin, serviceForEachTest } from '@testing/service';
import { beforeEach, expect, it } from 'vitest';
import { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarRecurrenceExpanderService } from './CalendarRecurrenceExpanderService';
import { CalendarRecurrenceService, FIRST_DATE_IN_UNIX, MAX_DATE_IN_UNIX } from './CalendarRecurrenceService';

const { current } = serviceForEachTest();
let calendar: TestCalendar;

function save(fields: Partial<DbCalendarRecurrence> = {}) {
  const rule = { recurType: RecurType.Daily, startDate: parseDay('1971-11-04'), occurrences: 2, weekDays: 1 };
  const owner = { memberId: robin.member.Id, creatorId: robin.member.Id };
  const series = new CalendarRecurrence({ id: 'abc', ...owner, dataTemplate: { Name: 'Run' }, ...rule, ...fields });
  return calendar.device.container.get(CalendarRecurrenceService).save(series);
}

beforeEach(async () => {
  calendar = await openCalendar(current.service.apiAddress);
  await save();
  // Shows that both entries were there, so an empty list in a test below means a loss and not a
  // series that never appeared.
  expect(calendar.entries()).toEqual(['11-04 Run', '11-05 Run']);
}, 60_000);

it.each<[string, Partial<DbCalendarRecurrence>]>([
  ['starts too early', { startDate: parseDay('1971-11-01') }],
  ['ends too late', { endDate: parseDay('2201-01-01') }],
  ['has no step', { recurEvery: 0 }],
  ['repeats an annotation', { templateType: RecurrenceTemplateType.Annotation }],
])('a series that %s loses its occurrences', async (_, fields) => {
  // The id is `abc` again, so the unacceptable rule takes the place of the cached series, and the
  // two days must go with it.
  await save(fields);
  expect(calendar.entries()).toEqual([]);
});

it("the occurrences go at a sign-out, and another rider's never show", async () => {
  await save({ id: 'def', memberId: noor.member.Id });
  // The other rider's series falls on the same two days, so four entries would mean that it
  // showed.
  expect(calendar.entries()).toHaveLength(2);
  await calendar.device.login.logout();
  expect(calendar.entries()).toEqual([]);
});

it('a list of series gives the occurrences of each in turn, and leaves the calendar as it is', () => {
  const expander = calendar.device.container.get(CalendarRecurrenceExpanderService);
  const [first] = calendar.device.container.get(CalendarRecurrenceService).entityList;
  const later = new CalendarRecurrence({ ...first!.toJS(), id: 'def', startDate: parseDay('1971-11-03') });
  const days = expander.generatePlannedActivitiesFromRecurringList([first!, later]).map(({ date }) => dayIdOf(date));
  // `later` starts a day sooner and also has two occurrences. The result is neither sorted nor
  // merged by day, so 4 November appears twice.
  expect(days).toEqual(['1971-11-04', '1971-11-05', '1971-11-03', '1971-11-04']);
  expect(calendar.entries()).toEqual(['11-04 Run', '11-05 Run']);
});

it('the first and the last day count in 100 nanoseconds since the year 1, as the database does', () => {
  // Both are midnights, a whole number of days times 864,000,000,000: 719,833 and 803,168 days.
  // They exceed 2^53, hence the bigints.
  expect([FIRST_DATE_IN_UNIX, MAX_DATE_IN_UNIX]).toEqual([621_935_712_000_000_000n, 693_937_152_000_000_000n]);
});
