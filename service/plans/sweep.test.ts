// What a coach looks at first, in every plan that the wizard can make for a rider who is new to the application.

import { ActivityType, CustomPlanDiscipline, CustomPlanVolume, ProgressionId } from '@app/core/enumerations';
import { sumBy } from '@app/core/tools/numbers';
import { PROGRESSION_ORDER } from '@app/core/training/levels';
import { estimateTss } from '@app/core/training/trainingStress';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import moment from 'moment';
import { describe, expect, it } from 'vitest';
import { WorkoutType } from '../../assets/workouts/readCatalogue';
import { addDays } from '../calendar/days';
import { draftPlan, isRide, type Ride, type Session } from './draftPlan';
import type { WeekKind } from './phases';
import { readPlanInput } from './planInput';

/**
 * A fixed day keeps the input the same on every run. It is a Monday, so a plan of whole weeks ends
 * on a Sunday.
 */
const START = '2027-01-04T00:00:00.000Z';
const { AdHocPlan } = CustomPlanDiscipline;
/**
 * The values of a numeric enum include its names as well, and the check on the type leaves only
 * the numbers.
 */
const DISCIPLINES = Object.values(CustomPlanDiscipline).filter(
  (each) => typeof each === 'number' && each !== AdHocPlan,
);
const VOLUMES = [CustomPlanVolume.Low, CustomPlanVolume.Mid, CustomPlanVolume.High];
const EXPERIENCES = [1, 2, 3];
/** The hours that the wizard's cards promise. */
const HOURS = [3.5, 5, 9];
/**
 * The intensity rating from which a session that is not a ride counts as hard. Rides carry their
 * own isHard.
 */
const HARD_SESSION = 7;

/**
 * One choice in the wizard. Its fields are spread into each week, so that tests can filter by
 * them.
 */
interface Wish {
  readonly discipline: CustomPlanDiscipline;
  readonly volume: CustomPlanVolume;
  readonly experience: number;
  readonly length: number;
  /** The time that the rider wants for every ride. */
  readonly preferredDuration?: number;
  readonly useOutsideAlternatives?: boolean;
}

interface PlannedWeek extends Wish {
  readonly name: string;
  readonly kind: WeekKind;
  readonly sessions: readonly Session[];
  readonly rides: readonly Ride[];
  readonly hard: readonly Ride[];
  readonly tss: number;
  /** The weeks of the plan before this one, the latest first. */
  readonly before: readonly PlannedWeek[];
}

/**
 * Both durations are in seconds, so 5400 gives 90 minutes.
 */
const minutesOf = (session: Session) => (isRide(session) ? session.workout.duration : session.session.duration) / 60;
/**
 * A ride has the load of its workout. Other sessions have none here, so theirs is estimated from
 * intensity and duration.
 */
const tssOf = (session: Session) =>
  isRide(session)
    ? session.workout.tss
    : estimateTss(session.session.intensityRating, moment.duration(session.session.duration, 'seconds'));

/**
 * Drafts the plan for one wish and cuts it into weeks. Each week knows its predecessors, so a test
 * can judge growth and repetition from the week alone.
 */
function weeksOf(wish: Wish): PlannedWeek[] {
  const { discipline, volume, experience, length, preferredDuration, useOutsideAlternatives } = wish;
  // The race falls on the last day of the last week: for 8 weeks that is 55 days after the start,
  // because the start itself counts as day one.
  const date = addDays(START, 7 * length - 1);
  const day = (weekday: number) => [
    { day: weekday, activityType: ActivityType.Cycling, preferredDuration, useOutsideAlternatives },
  ];
  // The seven days are spelt out only if the rider wishes for a duration or for outside rides.
  // Otherwise null goes in, as from a rider who has set no training days.
  const input = readPlanInput({
    startDate: START,
    discipline,
    experienceLevel: experience,
    defaultVolume: volume,
    aEvents: [{ id: 'race', date, discipline }],
    defaultTrainingDays: preferredDuration || useOutsideAlternatives ? [0, 1, 2, 3, 4, 5, 6].map(day) : null,
  });
  // Each zone starts one above the experience, so a rider with experience 1 starts at level 2. The
  // test of small steps assumes the same start, so change both together.
  const levels = Object.fromEntries(PROGRESSION_ORDER.map((zone) => [zone, experience + 1]));
  const draft = draftPlan({ input, basis: { day: START, levels } });
  const weeks: PlannedWeek[] = [];
  for (const week of draft.weeks) {
    // Sessions point to the week object itself, so they are matched by identity.
    const sessions = draft.sessions.filter((session) => session.week === week);
    const rides = sessions.filter(isRide);
    // The argument is built before the push, so the week's number is the old length plus one, and
    // the reversed copy holds only earlier weeks. Later pushes don't change that copy.
    weeks.push({
      ...wish,
      name: `${CustomPlanDiscipline[discipline]} ${CustomPlanVolume[volume]} ${experience}, week ${weeks.length + 1} of ${length}`,
      kind: week.kind,
      sessions,
      rides,
      hard: rides.filter(({ isHard }) => isHard),
      tss: sumBy(sessions, tssOf),
      before: weeks.toReversed(),
    });
  }
  return weeks;
}

/**
 * Drafts a plan for every combination of the given values and returns all their weeks in one flat
 * list. Three lengths with the default volumes and experiences make 27 plans for each discipline.
 */
const sweep = (
  lengths: readonly number[],
  volumes = VOLUMES,
  experiences = EXPERIENCES,
  preferredDuration?: number,
  useOutsideAlternatives?: boolean,
) =>
  DISCIPLINES.flatMap((discipline) =>
    volumes.flatMap((volume) =>
      experiences.flatMap((experience) =>
        lengths.flatMap((length) =>
          weeksOf({
            discipline: Number(discipline),
            volume,
            experience,
            length,
            preferredDuration,
            useOutsideAlternatives,
          }),
        ),
      ),
    ),
  );

/**
 * Drafted once, when the module loads, and shared by most tests, which must therefore not change
 * it.
 */
const all = sweep([8, 16, 24]);
/**
 * Only the judged weeks are filtered. Their lists of earlier weeks still hold the recovery weeks.
 */
const loading = all.filter(({ kind }) => kind === 'load');

/**
 * An empty list gives NaN, which fails each comparison with a limit, so a sweep that yields
 * nothing to count doesn't pass.
 */
const share = <Item>(items: readonly Item[], holds: (item: Item) => boolean) =>
  items.filter(holds).length / items.length;
/**
 * Tests compare names with an empty list, so a failure prints which plan and week broke the rule.
 */
const namesOf = (weeks: readonly PlannedWeek[]) => weeks.map(({ name }) => name);

describe('load', () => {
  it('never lies above 130 percent of the highest of the four weeks before', () => {
    // The highest of the four is the measure, so a light recovery week doesn't forbid the return
    // to full load. After 300, 320, 340 and 200 the limit is 442. The first week has nothing to
    // compare with.
    const isJump = ({ tss, before }: PlannedWeek) =>
      before.length > 0 && tss > 1.3 * Math.max(...before.slice(0, 4).map((week) => week.tss));
    expect(namesOf(loading.filter(isJump))).toEqual([]);
  });

  it('falls by an eighth at most within a block', () => {
    // Only two loading weeks in direct succession are compared. After one of 400, the next needs
    // at least 350.
    const isDrop = ({ tss, before: [last] }: PlannedWeek) => last?.kind === 'load' && tss < (7 / 8) * last.tss;
    expect(namesOf(loading.filter(isDrop))).toEqual([]);
  });

  it('lets the longest run grow by a quarter of an hour at most', () => {
    // Any session that is neither a ride nor measured by distance counts here. The leading 0 keeps
    // a week without one from giving minus infinity.
    const longestRunOf = ({ sessions }: PlannedWeek) =>
      Math.max(0, ...sessions.map((each) => (isRide(each) || each.session.distance ? 0 : minutesOf(each))));
    // If the longest in the four weeks before was 40 minutes, 55 are allowed now.
    const isJump = (week: PlannedWeek) =>
      week.before.length > 0 && longestRunOf(week) > 15 + Math.max(...week.before.slice(0, 4).map(longestRunOf));
    expect(namesOf(loading.filter(isJump))).toEqual([]);
  });

  it('lets the longest ride grow by three quarters of an hour at most', () => {
    const longestOf = ({ rides }: PlannedWeek) => Math.max(...rides.map(minutesOf));
    // After a longest ride of 120 minutes in those four weeks, up to 165 are allowed.
    const isJump = (week: PlannedWeek) =>
      week.before.length > 0 && longestOf(week) > 45 + Math.max(...week.before.slice(0, 4).map(longestOf));
    expect(namesOf(loading.filter(isJump))).toEqual([]);
  });

  it.each(VOLUMES)('at volume %i lies near the hours that the wizard promises', (volume) => {
    const hours = loading
      .filter((week) => week.volume === volume)
      .map(({ sessions }) => sumBy(sessions, minutesOf) / 60);
    // For an even count this takes the upper of the two middle values.
    const median = hours.toSorted((a, b) => a - b)[Math.floor(hours.length / 2)]!;
    // The promised hours are looked up by the enum's number, so their order must follow it. For 5
    // promised hours the median may lie between about 4 and 6.
    expect(Math.abs(median / HOURS[volume]! - 1)).toBeLessThanOrEqual(0.2);
  });

  it('leaves a day between hard ones, and never comes in five weeks in a row', () => {
    const hardDays = (week: PlannedWeek) =>
      week.sessions.filter((each) => (isRide(each) ? each.isHard : each.session.intensityRating >= HARD_SESSION));
    const isRow = (week: PlannedWeek) => {
      // The week before is included so that a hard Sunday followed by a hard Monday is found too.
      const days = [week, ...week.before.slice(0, 1)].flatMap(hardDays).map(({ date }) => date);
      return days.some((date) => days.includes(addDays(date, 1)));
    };
    expect(namesOf(all.filter(isRow))).toEqual([]);
    // The check of the length is needed because a shorter list of loading weeks would satisfy
    // every() as well.
    const isFifth = ({ before }: PlannedWeek) =>
      before.length >= 4 && before.slice(0, 4).every(({ kind }) => kind === 'load');
    expect(namesOf(loading.filter(isFifth))).toEqual([]);
  });
});

describe('rest', () => {
  it('comes on a whole day in every recovery week', () => {
    // Dates are counted once each, so two sessions on one day still leave room for a day of rest.
    const isFull = ({ kind, sessions }: PlannedWeek) =>
      kind === 'recovery' && new Set(sessions.map(({ date }) => date)).size === 7;
    expect(namesOf(all.filter(isFull))).toEqual([]);
  });

  it('is worth more than a run of less than 20 minutes', () => {
    const isShort = (each: Session) =>
      !isRide(each) && each.session.activityType === ActivityType.Running && minutesOf(each) < 20;
    expect(namesOf(all.filter(({ sessions }) => sessions.some(isShort)))).toEqual([]);
  });

  it('leaves a beginner at low volume two hard days and an endurance ride in the first weeks', () => {
    const early = loading.filter(
      ({ before, experience, volume }) => before.length < 3 && experience === 1 && volume === CustomPlanVolume.Low,
    );
    // Only the longest plans, and in them weeks made of rides alone, are judged. Three rides with
    // two hard ones pass, but two rides that are both hard don't.
    const isHarsh = ({ length, hard, rides, sessions }: PlannedWeek) =>
      length === 24 && sessions.length === rides.length && (hard.length > 2 || hard.length === rides.length);
    expect(namesOf(early.filter(isHarsh))).toEqual([]);
  });
});

describe('hard rides', () => {
  it('rise by small steps, from what a rider of that level can finish', () => {
    // Without a hard ride in the zone this is minus infinity, which the search for an earlier week
    // sorts out by asking for more than 0.
    const levelIn = ({ hard }: PlannedWeek, zone: ProgressionId) =>
      Math.max(...hard.flatMap(({ workout }) => (workout.progressionId === zone ? workout.rungmark! : [])));
    const steps = loading.flatMap((week) =>
      [...new Set(week.hard.map(({ workout }) => workout.progressionId!))].map((zone) => {
        // Earlier weeks stand latest first, so this finds the most recent loading week with a hard
        // ride in the zone.
        const last = week.before.find((each) => each.kind === 'load' && levelIn(each, zone) > 0);
        const from = last ? levelIn(last, zone) : week.experience + 1;
        // Before the first ride in a zone, the plan counts on half a level more in each four weeks.
        const gain = last ? 0 : week.before.length / 8;
        // With experience 1, a first ride of level 3.6 after eight weeks is a step of 0.6: 3.6
        // less the start of 2 and the gain of 1. Rounding keeps floating-point noise from lifting
        // a step over a limit.
        return {
          name: week.name,
          zone: ProgressionId[zone],
          step: Number((levelIn(week, zone) - from - gain).toFixed(2)),
        };
      }),
    );
    expect(steps.filter(({ step }) => step > 1.5)).toEqual([]);
    expect(share(steps, ({ step }) => step > 1)).toBeLessThanOrEqual(0.02);
  });

  // Hard rides of loading weeks are measured against the minutes planned for them. For 60 minutes,
  // a workout of 48 to 65 fits.
  const fillTheirDay = (weeks: readonly PlannedWeek[]) =>
    share(
      weeks.flatMap(({ kind, hard }) => (kind === 'load' ? hard : [])),
      (ride) => minutesOf(ride) >= 0.8 * ride.minutes && minutesOf(ride) <= ride.minutes + 5,
    );

  it.each(EXPERIENCES)('fill the time of their day at experience %i', (experience) => {
    expect(fillTheirDay(all.filter((week) => week.experience === experience))).toBeGreaterThanOrEqual(0.9);
  });

  it.each([30, 45, 60, 75, 90, 105, 120])('last %i minutes for a beginner who asks for that', (minutes) => {
    expect(fillTheirDay(sweep([16], [CustomPlanVolume.Low], [1], minutes))).toBeGreaterThanOrEqual(0.8);
  });

  it('never come again in the next week', () => {
    const idsOf = (rides: readonly Ride[]) => rides.map(({ workout }) => workout.id);
    // The last week counts whatever its kind, so a recovery week is compared too.
    const isRepeated = ({ hard, before: [last] }: PlannedWeek) =>
      last !== undefined && idsOf(hard).some((id) => idsOf(last.hard).includes(id));
    expect(namesOf(all.filter(isRepeated))).toEqual([]);
  });
});

it.each([150, 180, 210, 240, 270, 300])('an endurance ride of %i minutes can be had', (minutes) => {
  const weeks = sweep([8], [CustomPlanVolume.High], [1], minutes).filter(({ kind }) => kind === 'load');
  // Every ride that isn't hard is checked, not just the longest: for 150 minutes, each must last
  // 135 to 165.
  const calm = weeks.flatMap(({ rides }) => rides.filter(({ isHard }) => !isHard));
  expect(calm.filter((ride) => Math.abs(minutesOf(ride) - minutes) > 15).map(({ workout }) => workout.name)).toEqual(
    [],
  );
});

it('no week is made of one workout', () => {
  // A single ride is always one workout, so such weeks are left out.
  const isMonotonous = ({ rides }: PlannedWeek) =>
    rides.length > 1 && new Set(rides.map(({ workout }) => workout.id)).size === 1;
  expect(namesOf(all.filter(isMonotonous))).toEqual([]);
});

describe('a rider who trains outside', () => {
  const outside = sweep([24], VOLUMES, EXPERIENCES, undefined, true);
  // Rides don't know the rider's experience, so it is copied from the week for the beginners'
  // share below.
  const rides = outside.flatMap((week) => week.rides.map((ride) => ({ ...ride, experience: week.experience })));
  const hard = rides.filter(({ isHard }) => isHard);

  it('gets nearly every ride for the road', () => {
    const long = rides.filter(({ minutes }) => minutes >= 120);
    // The lowest of the four shares is tested, so that a poor one can't hide behind the others.
    const sharesOf = [rides, hard, hard.filter(({ experience }) => experience === 1), long].map((each) =>
      share(each, ({ workout }) => workout.type === OUTSIDE_WORKOUT_TYPE_ID),
    );
    expect(Math.min(...sharesOf)).toBeGreaterThanOrEqual(0.9);
  });
});

describe('variety', () => {
  /** The share of the rides whose workout stood in the three weeks before, or earlier in the same week. */
  const repeatsAmong = (weeks: readonly PlannedWeek[], isCounted: (ride: Ride) => boolean) => {
    const counted = weeks.flatMap((week) => {
      // The ride's own week is in the list too. The comparison of dates below drops the ride
      // itself and whatever follows it.
      const past = [...week.before.slice(0, 3), week].flatMap(({ rides }) => rides);
      return week.rides.filter(isCounted).map((ride) => ({ ride, past }));
    });
    return share(counted, ({ ride, past }) =>
      past.some(({ date, workout }) => date < ride.date && workout.id === ride.workout.id),
    );
  };
  const isEndurance = ({ isHard, workout }: Ride) => !isHard && workout.type === Number(WorkoutType.Regular);

  it('lets few workouts return within four weeks', () => {
    expect(repeatsAmong(all, ({ isHard }) => isHard)).toBeLessThanOrEqual(0.05);
    expect(repeatsAmong(all, isEndurance)).toBeLessThanOrEqual(0.02);
  });
});
