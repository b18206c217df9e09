/*
 * Stores history rows and checks which level changes the history service derives from them for one
 * ride. `historyOf` writes the workouts, the ride and the timed events first, then hands over the
 * service, so each test asks about tables that are already filled. The cases cover the starting
 * level, other zones that changed at nearly the same time, ramp tests, and how the ride's zone is
 * found.
 */
import { ProgressionId } from '@app/core/enumerations';
import { RAMP_TEST_ID } from '@app/core/training/workoutIds';
import { workoutRecordTable } from '@app/data/tables/activityTables';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { cyclingRungmarksHistoryTable, ridegradeTable } from '@app/data/tables/levelTables';
import { workoutTable } from '@app/data/tables/workoutTables';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { expect, it } from 'vitest';
import { Roles } from '../member/Roles';
import { ICyclingRungmarksHistoryServiceType } from './CyclingRungmarksHistoryService';

const { Endurance, Tempo, Threshold } = ProgressionId;

/**
 * `more` is spread last into the stored row, so it can override the default member 1 and
 * `keepScore: true`.
 */
type Event = [
  zone: ProgressionId,
  level: number,
  seconds: number,
  more?: { workoutRecordId?: string; keepScore?: boolean; memberId?: number },
];

const ofRide = { workoutRecordId: 'ride' };
const change = (progressionId: ProgressionId, fromRungmark: number | null, toRungmark: number | null) => ({
  progressionId,
  fromRungmark,
  toRungmark,
});

/** The ride's workout is a Tempo one. The events' seconds count from the ride's own event. */
async function historyOf(events: Event[], workoutId: number | null = 5, roles: string[] = []) {
  const { store, container } = await openDeviceAlone({ roles });
  await store(workoutTable, { id: 5, progressionId: Tempo }, { id: RAMP_TEST_ID, progressionId: Tempo });
  // This row rates workout 5 as Threshold while the workout itself says Tempo, so a test can tell
  // which of the two sources gave the zone.
  await store(ridegradeTable, { id: 1, workoutId: 5, progressionId: Threshold, isPrimary: true });
  await store(workoutRecordTable, { id: 'ride', memberId: 1, workoutId });
  await store(
    cyclingRungmarksHistoryTable,
    ...events.map(([progressionId, rungmark, seconds, more], id) => ({
      id,
      progressionId,
      rungmark,
      memberId: 1,
      keepScore: true,
      date: moment.utc('2024-03-10').add(seconds, 'seconds'),
      ...more,
    })),
  );
  return { store, history: container.get(ICyclingRungmarksHistoryServiceType) };
}

// The events are deliberately out of order: in the first case level 2 at -500 seconds beats level
// 1 at -900 because the service sorts by date, and level 9 at +60 is too late to be a start. A
// ride event that is not kept ends where it began, hence 2 to 2.
it.each<[string, Event[], ReturnType<typeof change> | null]>([
  [
    'the last kept level',
    [
      [Tempo, 2, -500],
      [Tempo, 1, -900],
      [Tempo, 9, 60],
      [Tempo, 3, 0, ofRide],
    ],
    change(Tempo, 2, 3),
  ],
  [
    "no level that was not kept, or another rider's",
    [
      [Tempo, 1, -900],
      [Tempo, 7, -500, { keepScore: false }],
      [Tempo, 8, -400, { memberId: 2 }],
      [Tempo, 3, 0, ofRide],
    ],
    change(Tempo, 1, 3),
  ],
  [
    'no earlier level of the same ride',
    [
      [Tempo, 3, 0, ofRide],
      [Tempo, 2, -10, ofRide],
    ],
    change(Tempo, null, 3),
  ],
  [
    'the level that stays, if its own is not kept',
    [
      [Tempo, 2, -500],
      [Tempo, 3, 0, { ...ofRide, keepScore: false }],
    ],
    change(Tempo, 2, 2),
  ],
  ['nothing without an event in its zone', [[Endurance, 2, 0, ofRide]], null],
])("a ride's change starts from %s", async (_, events, expected) => {
  expect(await (await historyOf(events)).history.getProgressionChange('ride')).toEqual(expected);
});

// The difference is cut to whole minutes and may be at most 1, so 119 seconds still counts and 120
// does not. Tempo at 30 seconds is left out as the ride's own zone.
it('counts the other zones that changed within two minutes as secondary', async () => {
  const { history } = await historyOf([
    [Endurance, 1, -900],
    [Tempo, 3, 0, ofRide],
    [Tempo, 4, 30],
    [Endurance, 2, 119],
    [Threshold, 2, 120],
  ]);
  expect(await history.getSecondaryProgressionChanges('ride')).toEqual([change(Endurance, 1, 2)]);
});

// Tempo goes from 6 to 3: the row 45 seconds later replaces the ride's own 5. Endurance has
// neither an earlier nor a later row, so its 4 serves as both ends.
it('follows a ramp test through to the levels of the new FTP', async () => {
  const { history } = await historyOf(
    [
      [Tempo, 6, -900],
      [Endurance, 4, 0, ofRide],
      [Tempo, 5, 0, ofRide],
      [Tempo, 3, 45],
    ],
    RAMP_TEST_ID,
  );
  expect(await history.getProgressionChange('ride')).toBeNull();
  expect(await history.getRampTestProgressionChanges('ride')).toEqual([change(Endurance, 4, 4), change(Tempo, 6, 3)]);
});

// The ride has no workout id, so the zone stays null until a planned activity that names the ride
// supplies workout 5.
it('takes the zone of an outdoor ride from the workout that was planned for it', async () => {
  const { store, history } = await historyOf([], null);
  expect(await history.getProgressionIdForWorkoutRecord('ride')).toBeNull();
  await store(plannedActivityTable, { id: 'a', memberId: 1, workoutRecordId: 'ride', workoutId: 5 });
  expect(await history.getProgressionIdForWorkoutRecord('ride')).toBe(Tempo);
});

it("knows an early-access rider's zone at the first call", async () => {
  const { history } = await historyOf([], 5, [Roles.RidegradesV2EarlyAccess]);
  expect(await history.getProgressionIdForWorkoutRecord('ride')).toBe(Threshold);
});
