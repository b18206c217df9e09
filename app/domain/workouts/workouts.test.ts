/*
 * Checks workouts, ratings, profiles and favourites together, through services from the container
 * of a device opened for the test. Most tests store rows first and then read the cached entities,
 * so they also cover the way from a write to the caches. `onScreen` or `when` surrounds reads that
 * depend on observation or on a load that finishes later.
 */
import { durationOf } from '@app/core/dates/DateTime';
import { Locale, ProgressionId } from '@app/core/enumerations';
import { OUTSIDE_WORKOUT_TYPE_ID, TEST_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { ridegradeTable } from '@app/data/tables/levelTables';
import {
  memberWorkoutTable,
  workoutFavoriteTable,
  workoutProfileTable,
  workoutTable,
  workoutTranslationTable,
} from '@app/data/tables/workoutTables';
import { onScreen } from '@testing/onScreen';
import { openDeviceAlone } from '@testing/storedRows';
import { when } from 'mobx';
import moment from 'moment';
import { describe, expect, it, vi } from 'vitest';
import { observableRow } from '../entities/observableRow';
import { Roles } from '../member/Roles';
import { IMemberWorkoutServiceType } from './MemberWorkoutService';
import { IPartialWorkoutServiceType } from './PartialWorkoutService';
import { IRidegradeServiceType } from './RidegradeEntityService';
import { workoutIntervalsFromRaw } from './Workout';
import { WorkoutFavoriteService } from './WorkoutFavoriteService';
import { IWorkoutProfileServiceType } from './WorkoutProfileService';
import { IWorkoutServiceType } from './WorkoutService';

const { Tempo, Threshold } = ProgressionId;
/**
 * Durations are stored in milliseconds here, so 60 becomes 3,600,000.
 */
const minutes = (count: number) => durationOf(count * 60_000);

/**
 * Takes the member's settings, such as roles or locale, and adds the two workout services that
 * most tests need. Both come from the same container, so they see the same stored rows.
 */
async function open(...member: Parameters<typeof openDeviceAlone>) {
  const device = await openDeviceAlone(...member);
  const { container } = device;
  return {
    ...device,
    workouts: container.get(IWorkoutServiceType),
    summaries: container.get(IPartialWorkoutServiceType),
  };
}

// The lengths 61 and 121 matter most: the nearest outside rides have 60 and 120 minutes, yet the
// next longer ones are expected. A length of 90 shows that an equal one is good enough.
describe('a workout', () => {
  it.each([
    [45, 60],
    [61, 90],
    [90, 90],
    [121, 150],
  ])('of %d minutes is ridden outside for %d', async (length, outside) => {
    const { store, summaries } = await open();
    const level = { progressionId: Tempo, rungmark: 3 };
    const ride = (id: number) => ({ ...level, id, type: OUTSIDE_WORKOUT_TYPE_ID, duration: minutes(id) });
    // Each outside ride has its minutes as its id, so the result reads as a length. Ride 2 has the
    // right length and zone but another level, and stands first, so a match that ignored the level
    // would find it.
    await store(workoutTable, { ...ride(outside), id: 2, rungmark: 4 }, ...[60, 90, 120, 150].map(ride), {
      ...level,
      id: 1,
      duration: minutes(length),
    });
    expect(onScreen(() => summaries.entities.get(1)?.outsideWorkout?.id)).toBe(outside);
  });

  it('without a zone has no outside version among those whose rating is still unknown', async () => {
    const { store, summaries } = await open();
    // Neither row has a zone or a level. Two missing values must not count as a match.
    await store(
      workoutTable,
      { id: 1, duration: minutes(60) },
      { id: 2, duration: minutes(60), type: OUTSIDE_WORKOUT_TYPE_ID },
    );
    expect(onScreen(() => summaries.entities.get(1)?.hasOutside)).toBe(false);
  });

  it('is printed without the application behind it', async () => {
    const { store, workouts } = await open();
    await store(workoutTable, { id: 1 });
    const workout = workouts.entities.get(1)!;
    // The service can be reached from the workout but is not among its own enumerable values, so
    // printing a workout does not print the services.
    expect([workout.service, Object.values(workout).includes(workouts)]).toEqual([workouts, false]);

    // Declares `service` as an ordinary field, which would put it among the own values.
    // Constructing such an entity has to fail with an error that names the field.
    class WithField extends observableRow(workoutTable) {
      constructor(override readonly service: object) {
        super({ id: 1 });
      }
    }
    expect(() => new WithField(workouts)).toThrow('service');
  });

  it('shows only its top-level intervals', () => {
    // Deliberately out of order, with A1 nested in A and one interval over the whole hour. Only A
    // and B may remain, sorted by start.
    const intervals = [
      { name: 'B', start: 600, end: 1200 },
      { name: 'A1', start: 0, end: 300 },
      { name: 'Workout', start: 0, end: 3600 },
      { name: 'A', start: 0, end: 600 },
    ];
    expect(workoutIntervalsFromRaw(intervals).map(({ name }) => name)).toEqual(['A', 'B']);
  });

  it('takes a new course and level from a synchronisation, and has no level as a test', async () => {
    const { store, workouts, summaries } = await open();
    await store(workoutTable, { id: 1, progressionId: Tempo, rungmark: 3 });
    // The same id again, so this updates the entities that are already cached. Both the whole
    // workout and its summary must show the new zone, level and course.
    await store(workoutTable, { id: 1, progressionId: Threshold, rungmark: 4, coursePoints: '0,50;300,75' });
    for (const workout of [workouts.entities.get(1)!, summaries.entities.get(1)!]) {
      expect(onScreen(() => [workout.progressionId, workout.rungmark, workout.points[1]])).toEqual([
        Threshold,
        4,
        { seconds: 300, ftpPercent: 75 },
      ]);
    }
    // The row does carry a zone, but the type is that of a test, so the zone must read as null.
    await store(workoutTable, { id: 1, progressionId: Tempo, type: TEST_WORKOUT_TYPE_ID });
    expect(onScreen(() => summaries.entities.get(1)?.progressionId)).toBeNull();
  });

  it('keeps its level when other columns are written', async () => {
    const { store, workouts, summaries } = await open();
    await store(workoutTable, { id: 1, progressionId: Tempo, rungmark: 3 });
    // The written row holds only the id and the name. The missing level columns must not clear the
    // level in either cache.
    await workouts.repository.update({ id: 1, name: 'Renamed' }, undefined, true);
    for (const workout of [workouts.entities.get(1)!, summaries.entities.get(1)!]) {
      expect(onScreen(() => [workout.name, workout.progressionId, workout.rungmark])).toEqual(['Renamed', Tempo, 3]);
    }
  });

  it("follows the member's language, and falls back to English where a text is empty", async () => {
    const { store, workouts, members } = await open({ locale: Locale.French });
    await store(workoutTable, { id: 1, description: 'Steady', goals: 'Endure' });
    await store(
      workoutTranslationTable,
      { id: 1, locale: Locale.French, description: 'Régulier', goals: '' },
      { id: 1, locale: Locale.German, description: 'Stetig' },
    );
    const workout = workouts.entities.get(1)!;
    // Reading the text starts the load of the translation, and `when` reads it again once that
    // arrives. The French goals are empty, so the next check expects the English ones.
    await when(() => workout.displayDescription === 'Régulier');
    expect(workout.displayGoals).toBe('Endure');
    // Changing the member's locale must make the same workout object load the German row, without
    // being created anew.
    await members.updateWithCompositePromises({ locale: Locale.German }, { sync: false }).save;
    await when(() => workout.displayDescription === 'Stetig');
  });
});

describe('ratings', () => {
  it('are read with one query for a burst of workouts, and not again', async () => {
    const { store, summaries, container } = await open();
    await store(ridegradeTable, { id: 1, workoutId: 1, isPrimary: true }, { id: 2, workoutId: 1 });
    const all = vi.spyOn(container.get(IRidegradeServiceType).repository, 'all');
    // Storing the ratings may have cached them already. Emptying the service makes sure that they
    // have to be read by a query.
    container.get(IRidegradeServiceType).unloadService();
    await store(workoutTable, { id: 1 }, { id: 2 }, { id: 3 });
    // Asking for `levels` is what queues a workout's id, so one pass over the list queues all
    // three within the debounce time.
    const counts = () => summaries.entityList.map(({ levels }) => levels?.length);
    await when(() => counts()[0] === 2);
    // Workouts 2 and 3 have no ratings and stay undefined even after the load. This second pass
    // must not cause another query either, which the list of calls below confirms.
    expect(counts()).toEqual([2, undefined, undefined]);
    expect(all.mock.calls).toEqual([[{ filter: { workoutId: [1, 2, 3] } }]]);
  });

  it('give an early-access rider the level of a workout that was read before they arrived', async () => {
    const { store, summaries, container } = await open({ roles: [Roles.RidegradesV2EarlyAccess] });
    const ratings = container.get(IRidegradeServiceType);
    await store(workoutTable, { id: 1, progressionId: Tempo, rungmark: 3 });
    const workout = summaries.entities.get(1)!;
    // For this rider the level 3 in the workout's row does not count; until a primary rating
    // exists the level is null. This read also starts the load awaited next.
    expect(onScreen(() => workout.rungmark)).toBeNull();
    await when(() => ratings.hasLoadedPrimaryWorkoutId(1));

    // Arrives after the load has found nothing, so it must reach the workout through the service's
    // grouping and not through another query. The zone changes with it, from Tempo to Threshold.
    await store(ridegradeTable, { id: 7, workoutId: 1, progressionId: Threshold, value: 5.2, isPrimary: true });
    expect([workout.progressionId, workout.rungmark]).toEqual([Threshold, 5.2]);
    await ratings.deleteByIdBatch([7]);
    // Once the rating is deleted the level is null again, and does not fall back to the stored 3.
    expect(workout.rungmark).toBeNull();
  });
});

describe('the library', () => {
  it("lists the rider's own links to inside workouts, from joined rows too", async () => {
    const { store, container } = await open();
    const links = container.get(IMemberWorkoutServiceType);
    await store(workoutTable, { id: 1 }, { id: 2, type: OUTSIDE_WORKOUT_TYPE_ID }, { id: 3 });
    // Each link fails for one reason: 10 belongs to another member, and 11 leads to an outside
    // workout.
    await store(memberWorkoutTable, { id: 10, memberId: 2, workoutId: 1 }, { id: 11, memberId: 1, workoutId: 2 });
    // In a joined row `id` and `memberId` belong to the workout, and the link has columns of its
    // own. The result 12 shows that the link's id and member are the ones used.
    links.insertEntitiesFromDB([{ id: 3, memberId: 99, workoutId: 3, memberWorkoutId: 12, memberWorkoutMemberId: 1 }]);
    expect(links.workoutList.map(({ id }) => id)).toEqual([12]);
  });

  it('offers each profile once for a zone in which an inside workout has it', async () => {
    const { store, container } = await open();
    const profiles = container.get(IWorkoutProfileServiceType);
    await store(workoutProfileTable, { id: 1 }, { id: 2 });
    const tempo = { progressionId: Tempo, profileId: 1 };
    // Profile 2 occurs only in an outside workout and in one without a zone, so it must not be
    // listed. Workouts 1 and 2 share a profile, which must appear once.
    await store(
      workoutTable,
      { ...tempo, id: 1 },
      { ...tempo, id: 2 },
      { ...tempo, id: 3, profileId: 2, type: OUTSIDE_WORKOUT_TYPE_ID },
      { id: 4, profileId: 2 },
    );
    expect(onScreen(() => [...profiles.workoutProfilesByProgression])).toEqual([[Tempo, [profiles.entities.get(1)]]]);
  });

  it("lets a favourite from another device replace the row that opening a workout made, and keeps riders' apart", async () => {
    const { store, container } = await open();
    const favorites = container.get(WorkoutFavoriteService);
    // Another rider's favourite for the same workout. `getOrCreate` must make a separate row with
    // false instead of returning this one.
    await store(workoutFavoriteTable, { id: 1, memberId: 2, value: true });
    const favorite = (await favorites.getOrCreate(1))!;
    expect([favorite.value, favorite.updated?.year()]).toEqual([false, 1970]);

    // Stamped far ahead of the device's clock. It replaces the created row, and the rider's next
    // choice must still win over it, although the clock alone would give that choice an earlier
    // time.
    await store(workoutFavoriteTable, {
      id: 1,
      memberId: 1,
      value: true,
      isSynchronized: true,
      updated: moment.utc('2090-01-01'),
    });
    expect((await favorites.getOrCreate(1))?.value).toBe(true);
    await favorites.updateWorkoutFavorite(1, false);
    // `favorite` is the object from the first call, so this also shows that the cached entity is
    // updated in place. The choice is marked as not yet synchronised.
    expect(favorite).toMatchObject({ value: false, isSynchronized: false });
    // Only the other rider's row still holds true, so the change touched this member's row alone.
    expect(await favorites.repository.all({ filter: { value: true } })).toMatchObject([{ memberId: 2 }]);
  });
});
