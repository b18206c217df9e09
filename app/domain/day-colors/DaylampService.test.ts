/*
 * Runs `DaylampService` on a test device with a mocked endpoint, and checks which day a colour
 * lands on, which periods are requested and how refreshes are merged. Unless a test queues another
 * answer, every request returns the same red day, whatever its range.
 */
import { DayColor } from '@app/core/enumerations';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { expect, test, vi } from 'vitest';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { DaylampEndpoint } from './DaylampEndpoint';
import { DaylampService } from './DaylampService';

const JUNE_15 = moment.utc('2024-06-15');

async function openColors(tzdbIdentifier = 'America/Los_Angeles') {
  const device = await openDeviceAlone({ tzdbIdentifier });
  // The spy sits on this one endpoint object, so the service must receive the same object from the
  // container for its requests to be seen.
  const get = vi.spyOn(device.container.get(DaylampEndpoint), 'get');
  get.mockResolvedValue([{ date: '2024-06-15T00:00:00', color: DayColor.Red }]);
  const ranges = () =>
    get.mock.calls.map(([start, end]) => `${start.format('YYYY-MM-DD')} ${end.format('YYYY-MM-DD')}`);
  return { device, get, ranges, colors: device.container.get(DaylampService) };
}

// One zone lies behind UTC and the other ahead of it, so a day key that was shifted between zones
// would show up.
test.each(['America/Los_Angeles', 'Pacific/Auckland'])('a colour keeps its day for a member in %s', async (zone) => {
  const { colors } = await openColors(zone);
  expect((await colors.fetchDayStatus(JUNE_15))?.color).toBe(DayColor.Red);
  expect([...colors.statusMap.keys()]).toEqual(['2024-06-15']);
});

test('each year is fetched once, and again after a failure or a sign-out', async () => {
  const { colors, get, ranges, device } = await openColors();
  get.mockRejectedValueOnce(new Error('offline'));
  await expect(colors.fetchPeriodStatuses(JUNE_15)).rejects.toThrow('offline');
  const days = ['2024-06-15', '2024-06-15', '2023-09-01'];
  // The calls overlap: the first marks its year before it waits for the answer, so the others find
  // that range taken and request nothing.
  await Promise.all(days.map((day) => colors.fetchPeriodStatuses(moment.utc(day))));
  await colors.fetchPeriodStatuses(moment.utc('2023-07-10'));
  // The first two ranges are equal because the failed request gave its range back. 1 September
  // 2023 is 11 weeks after the earliest day and needs nothing more, while 10 July is only 3 weeks
  // after it and brings in the year before.
  expect(ranges()).toEqual(['2023-06-15 2024-06-29', '2023-06-15 2024-06-29', '2022-06-15 2023-06-15']);

  colors.clearStatusMap();
  expect(colors.getDayStatus(JUNE_15)).toBeNull();
  expect(await colors.fetchDayStatus(JUNE_15)).not.toBeNull();

  await device.settings.addOrUpdate(MemberSettingKey.isDlEnabled, false);
  get.mockClear();
  await colors.refresh();
  // With the setting off, `refresh` makes no request, and the day reads as null although the map
  // still holds its colour.
  expect([colors.getDayStatus(JUNE_15), ranges()]).toEqual([null, []]);
});

test('many changes in a row ask for the colours once, and once more for those that come meanwhile', async () => {
  const { colors, get } = await openColors();
  let answer: (colors: []) => void = () => {};
  // Keeps the first request open until `answer` is called, so that the next changes arrive while
  // it is running.
  get.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const change = () => colors.refreshInBackground();
  [1, 2, 3].forEach(change);
  await vi.waitFor(() => expect(get).toHaveBeenCalledTimes(1));
  [1, 2, 3].forEach(change);
  // The first answer is empty, so the colour awaited below can only come from the second request.
  answer([]);
  await vi.waitFor(() => expect(colors.getDayStatus(JUNE_15)).not.toBeNull());
  expect(get).toHaveBeenCalledTimes(2);
});
