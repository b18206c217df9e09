/*
 * Checks how rides, survey answers, FTP changes and idle time move a rider's levels. The first
 * groups drive a Ledger directly with fixed dates, so their numbers show the bare arithmetic. The
 * group over HTTP sends rides, marks and FTPs to a service and reads the levels back, which takes
 * in the replay of all events in updateLevels as well. Its dates are counted back from now,
 * because marks, plans and decay are compared with the clock. A rider there starts with an FTP of
 * 245 and with level 1 in Anaerobic and VO2 max.
 */
import {
  CyclingRungmarkChangeReasonSimplified as Reason,
  FitnessThresholdSource as Source,
  ProgressionId,
  SurveyOptionKind as Answer,
  SurveyWorkoutType,
  WorkoutRecordMlClassificationType as Outcome,
} from '@app/core/enumerations';
import { noorsToken, robin, sentRide, serviceForEachTest } from '@testing/service';
import { describe, expect, it } from 'vitest';
import { surveyOptions } from '../catalogue/surveyOptions';
import { gainOf, Ledger, type LevelEvent } from './Ledger';
import { beginAt } from './updateLevels';

// The rider is at level 3. A pass at level 5 gains the whole distance of 2, while a struggle or an
// all-out effort gains half of it. Failing for intensity costs 0.5 at the rider's own level, but
// nothing at level 5, which was a stretch anyway. Reasons such as sickness, sleep or time cost
// nothing.
it.each([
  [Outcome.Pass, Answer.None, 5, 2],
  [Outcome.Pass, Answer.AllOut, 5, 1],
  [Outcome.Struggle, Answer.None, 5, 1],
  [Outcome.Pass, Answer.Easy, 2, 0],
  [Outcome.Fail, Answer.Intensity, 3, -0.5],
  [Outcome.Fail, Answer.Intensity, 5, 0],
  [Outcome.Fail, Answer.Sick, 3, 0],
  [Outcome.Pass, Answer.Sleep, 5, 0],
  [Outcome.Pass, Answer.Intensity, 3, -0.5],
  [Outcome.CutShort, Answer.Time, 5, 0],
  [Outcome.CutShort, Answer.Intensity, 3, -0.5],
  [Outcome.Struggle, Answer.Intensity, 5, 0],
])('at level 3, outcome %d with answer %d in a workout of level %d gains %d', (outcome, answer, level, gain) => {
  // The second argument is the rider's level before the ride. toBe tells -0 from 0, so a gain of
  // nothing must be a plain zero.
  expect(gainOf({ workout: { zone: ProgressionId.Tempo, level, type: 1 }, outcome, answer }, 3)).toBe(gain);
});

// An Anaerobic pass from 1 to 4 gains 3, and half of that carries over to VO2 max: 2 becomes 3.5.
// The level of the workout is the ceiling, so 3.5 becomes 4 and not 5, and a level of 6 that is
// already above it stays.
it.each([
  [2, 3.5],
  [3.5, 4],
  [6, 6],
])('a first anaerobic pass at level 4 takes VO2 max from level %d to %d', (from, to) => {
  const date = '2027-01-04T10:00:00.000Z';
  const ledger = new Ledger(date);
  const pass = { date, workoutRecordId: 'ride', plannedActivityId: null, keepScore: true, answer: Answer.None };
  // This pass only brings VO2 max to the starting level of the row. The Anaerobic pass after it is
  // the one under test, so the two must stay in this order.
  ledger.score({ ...pass, outcome: Outcome.Pass, workout: { zone: ProgressionId.VO2Max, level: from, type: 1 } });
  ledger.score({ ...pass, outcome: Outcome.Pass, workout: { zone: ProgressionId.Anaerobic, level: 4, type: 1 } });
  expect(ledger.levels.get(ProgressionId.VO2Max)!.rungmark).toBe(to);
});

describe('a level that no workout keeps', () => {
  const { Endurance, Tempo, Threshold, VO2Max, Anaerobic } = ProgressionId;
  // Date.UTC carries surplus days over into later months, so day(44) is 13 February and day(400)
  // lies in 2025.
  const day = (number: number) => new Date(Date.UTC(2024, 0, number)).toISOString();
  // The date also serves as the id of the ride, so passes on different days count as different
  // rides.
  const pass = (ledger: Ledger, date: string, zone: ProgressionId, level: number) =>
    ledger.score({
      date,
      workoutRecordId: date,
      plannedActivityId: null,
      keepScore: true,
      answer: Answer.None,
      outcome: Outcome.Pass,
      workout: { zone, level, type: 1 },
    });
  // Asking for a level lets the ledger itself decay, so a test must ask for its dates in ascending
  // order.
  const levelOn = (ledger: Ledger, date: string, zone: ProgressionId) => {
    ledger.decayUntil(date);
    return ledger.levels.get(zone)!.rungmark;
  };

  // The pass on day 13 lifts VO2 max from 1 to 3, half of the Anaerobic gain of 4. Day 26 is one
  // day short of a fortnight; on day 27 the first step of 0.3 is due.
  it('stays for two weeks after each gain, also after one from a harder zone', () => {
    const ledger = new Ledger(day(1));
    pass(ledger, day(13), Anaerobic, 5);
    expect(levelOn(ledger, day(26), VO2Max)).toBe(3);
    expect(levelOn(ledger, day(27), VO2Max)).toBe(2.7);
  });

  // Tempo stands at 3.8 from day 2, and by day 44 three fortnights could take it to 2.9. A
  // Threshold pass at 3 holds it at 3.5, half a level above, and a Tempo pass at 3.4 would hold
  // anything up to 3.9, so 3.8 stays. Endurance and Anaerobic passes hold nothing here.
  it.each([
    [Threshold, 3.8, 3.8],
    [Threshold, 3, 3.5],
    [Tempo, 3.4, 3.8],
    [Endurance, 3.8, 2.9],
    [Anaerobic, 3.8, 2.9],
  ])('stays with workouts of its own or a harder zone, up to half a level above them: %d, %d', (zone, level, left) => {
    const ledger = new Ledger(day(1));
    pass(ledger, day(2), Tempo, 3.8);
    // With these days, each of the fortnights that end on days 16, 30 and 44 contains a pass. A
    // gap would let Tempo decay whatever the zone of the passes.
    for (const number of [3, 15, 28, 41]) pass(ledger, day(number), zone, level);
    expect(levelOn(ledger, day(44), Tempo)).toBe(left);
  });

  // The level of 4.4 falls by 0.3 to 4.1, and the next step stops at the 4 that was given on day
  // 10, however long the rider stays away.
  it('falls back to what the zone began with, and no further', () => {
    const ledger = new Ledger(day(1));
    ledger.begin({ [Threshold]: 4 }, day(10));
    pass(ledger, day(11), Threshold, 4.4);
    expect(levelOn(ledger, day(200), Threshold)).toBe(4);

    const cause = { date: day(201), reason: Reason.ManualFtpChange, workoutRecordId: null, plannedActivityId: null };
    ledger.changeFtp(200, 201, cause);
    // The rise to 201 takes a tenth off what the zone began with, and the cut to 190 does not put
    // it back. So 3.9 is where the level comes to rest by day 400.
    ledger.changeFtp(201, 190, cause);
    expect(levelOn(ledger, day(400), Threshold)).toBe(3.9);
  });
});

it('a test at a guessed FTP costs nothing of what a zone began with, and still names itself on the levels', () => {
  const { Endurance, Threshold } = ProgressionId;
  const date = '2027-01-04T10:00:00.000Z';
  // Dates are compared as strings, and '9999' sorts after every date of this test, so the FTP
  // counts as guessed throughout.
  const ledger = new Ledger(date, { until: '9999', lastEntry: '' });
  const workout = { zone: Threshold, level: 3, type: 1 };
  const ride = { date, workoutRecordId: 'ride', plannedActivityId: null, keepScore: true };
  ledger.score({ ...ride, outcome: Outcome.Pass, answer: Answer.Easy, workout });
  const cause = { date, reason: Reason.FitnessAssessment, workoutRecordId: 'test', plannedActivityId: null };
  ledger.changeFtp(200, 180, cause);
  expect(ledger.levels.get(Threshold)).toMatchObject({ rungmark: 3 });
  // This is a rise of 20 percent. Threshold loses the 2 levels that the ride had earned and is
  // back at 1, while Endurance keeps its 3.5. Both must still carry the id of the test, even where
  // the number has not moved.
  ledger.changeFtp(180, 216, cause);
  expect(ledger.levels.get(Threshold)).toMatchObject({ rungmark: 1, workoutRecordId: 'test' });
  expect(ledger.levels.get(Endurance)).toMatchObject({ rungmark: 3.5, workoutRecordId: 'test' });
});

describe('over HTTP', { timeout: 20_000 }, () => {
  const { call, read, current } = serviceForEachTest();
  const { Anaerobic, VO2Max } = ProgressionId;
  const [entered, tested] = [Source.ManualProfile, Source.AcceptedRampTestResult];
  /** Anaerobic, at level 5.3. */
  const WorkoutId = 20602;
  // Reads the clock at each call, so two calls differ by some milliseconds. A test that needs the
  // same moment twice keeps it in a constant. Negative days lie in the future.
  const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();
  // The ride has the id ride-1 unless Id is given, so sending it again replaces it. Without an
  // effort it is ridden as prescribed and passes.
  const ride = (fields: object = {}, effort = {}) =>
    call('PUT', 'v4/workoutrecords', sentRide({ WorkoutId, ...fields }, effort));
  const levels = async () =>
    (await read(`v1/cyclingrungmarks?ids=${Anaerobic},${VO2Max}`)).map(
      ({ rungmark }: { rungmark: number }) => rungmark,
    );

  // Levels are worked out afresh from the rides that are stored, so sending, excluding and
  // deleting all have to lead back to the same history.
  it('counts a ride once however often it is sent, and not at all once it is excluded or deleted', async () => {
    const initial = await read('v1/cyclingrungmarks/history');
    expect(initial).toHaveLength(7);
    await ride();
    // Anaerobic gains 4.3, from 1 to 5.3. Half of that is 2.15, which counts as 2.2 and brings VO2
    // max to 3.2.
    expect(await levels()).toEqual([5.3, 3.2]);
    expect(await read('v1/activityprogressions?ids=ride-1')).toMatchObject([
      {
        progressionId: Anaerobic,
        keyLevel: 5.3,
        delta: 4.3,
        difficultyRating: 3,
        secondaryProgressions: [{ progressionId: VO2Max, delta: 2.2 }],
      },
    ]);
    const history = await read('v1/cyclingrungmarks/history');
    await ride();
    // The comparison covers the ids too. The rows are replaced at each update, so an event with
    // the same date, zone and ride must get its former id back.
    expect(await read('v1/cyclingrungmarks/history')).toEqual(history);

    await call('POST', 'v4/workoutrecords', { id: 'ride-1', excludeFromProgressionHistory: true });
    expect(await levels()).toEqual([1, 1]);
    await call('DELETE', 'v4/workoutrecords?id=ride-1');
    expect([await read('v1/cyclingrungmarks/history'), await read('v1/activityprogressions')]).toEqual([initial, []]);

    // The riders of one device share a table, so their rows must not share ids.
    const ids = [...initial, ...(await read('v1/cyclingrungmarks/history', noorsToken))].map(({ id }) => id);
    // Each of the two riders has seven entries before the first ride.
    expect(new Set(ids).size).toBe(14);
  });

  it('counts a workout that is marked as done, until that is taken back or the ride arrives', async () => {
    // Midnight in UTC, of which only the calendar day counts: doneWorkouts reads it as a day in
    // the rider's own time zone.
    const date = `${daysAgo(2).slice(0, 10)}T00:00:00.000Z`;
    const planned = { id: 'outside', created: date, date, workoutId: WorkoutId };
    const mark = (isManualComplete: boolean, fields = {}) =>
      call('PUT', 'v3/plannedactivities', { ...planned, isManualComplete, ...fields });
    await call('PUT', 'v4/members', { TzdbIdentifier: 'America/Los_Angeles' });
    // The day is still to come, so the mark must not lift anything yet.
    await mark(true, { date: daysAgo(-2) });
    expect(await levels()).toEqual([1, 1]);
    // This is noon or one o'clock in Los Angeles, so it falls within the rider's day and before
    // its end.
    const FtpUpdated = `${date.slice(0, 10)}T20:00:00.000Z`;
    await call('PUT', 'v4/members', { Ftp: 300, FtpUpdated, FtpSource: entered });
    // The mark arrives after its day has ended, so it is dated at the end of that day and thus
    // after the new FTP.
    await mark(true);
    // Nobody knows how it went, so it lifts less than a ride.
    expect(await levels()).toEqual([1.3, 1.2]);
    const [{ changed }] = await read(`v1/cyclingrungmarks?ids=${Anaerobic}`);
    // A day in California ends seven or eight hours after that of UTC, and a new FTP of the day comes first.
    expect(Date.parse(changed) - Date.parse(date)).toBeGreaterThan(30 * 3_600_000);
    await mark(false);
    expect(await levels()).toEqual([1, 1]);
    await mark(true);
    await call('DELETE', 'v3/plannedactivities?id=outside');
    expect(await levels()).toEqual([1, 1]);
    await mark(true);
    // A recorded ride of the same zone on that day displaces the mark. At 150 watts it earns
    // nothing itself, so the levels return to 1.
    await ride({ DateTime: FtpUpdated }, { watts: 150 });
    expect(await levels()).toEqual([1, 1]);
  });

  // The answer about time belongs to a ride that was cut short. Once the ride is sent again in
  // full, that answer no longer holds, the pass counts and the survey is due again.
  it('lifts the level of a rider who was short of time, and has resumed and passed the ride since', async () => {
    const DateTime = daysAgo(0.1);
    const missedSurvey = async () => (await read('v1/surveyresponses/check'))?.type;
    await ride({ DateTime }, { seconds: 300 });
    const [type, created] = [SurveyWorkoutType.ThresholdCutShort, daysAgo(0)];
    // The option is looked up by type and kind, so the test does not depend on the ids in the
    // catalogue.
    const { id: surveyOptionId } = surveyOptions.all().find((each) => each.type === type && each.kind === Answer.Time)!;
    await call('PUT', 'v1/surveyresponses', { id: 'ride-1', surveyOptionId, type, created });
    expect([await levels(), await missedSurvey()]).toEqual([[1, 1], undefined]);
    await ride({ DateTime });
    expect([await levels(), await missedSurvey()]).toEqual([[5.3, 3.2], SurveyWorkoutType.ThresholdPass]);
  });

  // The resumed ride keeps its place before the new FTP. A projection must therefore replay that
  // FTP after the ride, or it would promise the full 5.3.
  it('promises a rider who has resumed a ride no level that a new FTP has cost meanwhile', async () => {
    await ride({ Id: 'earlier', DateTime: daysAgo(3) });
    await ride({ DateTime: daysAgo(1) }, { seconds: 300 });
    await call('PUT', 'v4/members', { Ftp: 300, FtpUpdated: daysAgo(0.5), FtpSource: entered });
    await ride({ DateTime: daysAgo(1) });
    const options = await read('v1/surveyresponses/options/ride-1');
    expect(options[0].projections).toEqual([{ id: Anaerobic, value: (await levels())[0] }]);
  });

  it('judges a ride by its power against its targets', async () => {
    const efforts = [{ watts: 220 }, { watts: 200 }, { watts: 182 }, { watts: 160 }, { seconds: 300 }];
    const types = [];
    for (const effort of efforts) {
      const sent = { id: 'ride-1', package: sentRide({}, effort).Package };
      const { type, isCutShort } = (await call('POST', 'v1/classifications', sent)).body;
      // Being cut short is reported beside the type, so it is folded in here to compare all
      // efforts with one list.
      types.push(isCutShort ? Outcome.CutShort : type);
    }
    expect(types).toEqual([Outcome.SuperPass, Outcome.Pass, Outcome.Struggle, Outcome.Fail, Outcome.CutShort]);
  });

  it('judges a ride of five hours too', async () => {
    const { Package } = sentRide({}, { seconds: 5 * 3600 });
    expect((await call('POST', 'v1/classifications', { id: 'ride-1', package: Package })).status).toBe(200);
  });

  // Thirty days hold two full fortnights: 5.3 falls to 5 and then to 4.7, which is why the
  // previous level is 5. A second request within a day must not work the levels out again, as each
  // time gives them a new version.
  it('lets levels decay once for each two weeks, however often it is asked', async () => {
    await ride({ DateTime: daysAgo(30) });
    const decay = async () => (await call('POST', 'v1/cyclingrungmarks/decay', {})).headers.get('Velantor-Levels');
    const version = await decay();
    // Devices fetch the levels whenever this has grown, and they ask at each return of the rider.
    expect(await decay()).toBe(version);
    expect(await read(`v1/cyclingrungmarks?ids=${Anaerobic}`)).toMatchObject([
      { rungmark: 4.7, previousLevel: 5, reason: Reason.TimeDecay },
    ]);
    expect(await read('v1/membersettings?ids=lastProgressionDecay')).toHaveLength(1);
  });

  it('counts what a device gives back once, however often it is interrupted', async () => {
    await ride();
    // Built once, so that both attempts send exactly the same row with the same times.
    const answer = { id: 'ride-1', surveyOptionId: 5, type: 1, text: null, created: daysAgo(0), updated: daysAgo(0) };
    const giveBack = async () => {
      const { body, headers } = await call('PUT', 'v1/returnedrows', { table: 'SurveyResponse', rows: [answer] });
      expect(body).toEqual({ refused: [] });
      return headers.get('Velantor-Levels');
    };
    expect(await giveBack()).toBe(await giveBack());
  });

  it('lowers levels when a test raises the FTP, and keeps the history of FTPs', async () => {
    await ride({ DateTime: daysAgo(3) });
    // The test is ridden about half an hour before its FTP is accepted. An FTP is only linked to a
    // test that precedes it by less than a day.
    await ride({ Id: 'test', WorkoutId: 385142, DateTime: daysAgo(1.02) });
    const FtpUpdated = daysAgo(1);
    // Four percent more than 245.
    await call('PUT', 'v4/members', { Ftp: 255, FtpUpdated, FtpSource: 3 });
    expect(await read(`v1/cyclingrungmarks?ids=${Anaerobic}`)).toMatchObject([
      { rungmark: 4.5, reason: Reason.FitnessAssessment, workoutRecordId: 'test' },
    ]);
    expect(await read('v1/fitnessthresholds')).toHaveLength(2);
    expect(await read('v1/personalrecord/ftp-change')).toEqual({ ChangeDate: FtpUpdated });
  });

  // The reason follows the source of the corrected value, which was typed, in both rows. The ride
  // behind it remains only while the correction stays close to the result of the test: 254 does,
  // 290 does not.
  it.each([
    ['names the test', 254, 'test'],
    ['does not name the test', 290, null],
  ])('%s behind the levels once its FTP of 255 is corrected to %d', async (_, Ftp, workoutRecordId) => {
    await ride({ DateTime: daysAgo(3) });
    await ride({ Id: 'test', WorkoutId: 385142, DateTime: daysAgo(1.02) });
    await call('PUT', 'v4/members', { Ftp: 255, FtpUpdated: daysAgo(1), FtpSource: tested });
    await call('PUT', 'v4/members', { Ftp, FtpUpdated: daysAgo(0.01), FtpSource: entered });
    expect(await read(`v1/cyclingrungmarks?ids=${Anaerobic}`)).toMatchObject([
      { reason: Reason.ManualFtpChange, workoutRecordId },
    ]);
  });

  // The rise from 245 to 320 is about 31 percent, yet it must cost Endurance nothing, since the
  // old value was only a guess.
  it('keeps the levels of a new rider whose first test corrects the guessed FTP', async () => {
    await ride({ Id: 'test', WorkoutId: 385142, DateTime: daysAgo(1.02) });
    await call('PUT', 'v4/members', { Ftp: 320, FtpUpdated: daysAgo(1), FtpSource: 3 });
    expect(await read(`v1/cyclingrungmarks?ids=${ProgressionId.Endurance}`)).toMatchObject([{ rungmark: 3.5 }]);
  });

  // Only the step from 245 to the final value costs levels: 248 takes 0.2 from each, and 245 takes
  // nothing. A mistyped 348 also vanishes from the list of FTPs, whereas one accepted from a test
  // stays in it.
  it.each([
    // A little more than one percent above 245.
    ['mistyped', entered, 248, [5.1, 3], [245, 248]],
    ['mistyped, and then put back', entered, 245, [5.3, 3.2], [245]],
    ['accepted from a test', tested, 248, [5.1, 3], [245, 348, 248]],
    ['accepted from a test, and then put back', tested, 245, [5.3, 3.2], [245, 348, 245]],
  ])('takes an FTP that was %s and corrected within a day for none', async (_, FtpSource, Ftp, left, shown) => {
    await ride({ DateTime: daysAgo(3) });
    await call('PUT', 'v4/members', { Ftp: 348, FtpUpdated: daysAgo(1), FtpSource });
    // While it stands, the 348 costs everything that was earned, so the later levels show that the
    // correction really undoes it.
    expect(await levels()).toEqual([1, 1]);
    await call('PUT', 'v4/members', { Ftp, FtpUpdated: daysAgo(0.9), FtpSource: entered });
    expect(await levels()).toEqual(left);
    const ids = (await read('v1/fitnessthresholds')).map(({ id }: { id: number }) => id);
    const entries = await read(`v1/fitnessthresholds?ids=${ids.join()}`);
    expect(entries.map(({ value }: { value: number }) => value)).toEqual(shown);
  });

  it.each([
    ['an accepted test', tested],
    ['an FTP that was typed', entered],
  ])('leaves what was earned since %s when that is corrected within a day', async (_, FtpSource) => {
    await ride({ Id: 'earlier', DateTime: daysAgo(4) });
    const FtpUpdated = daysAgo(2.5);
    await call('PUT', 'v4/members', { Ftp: 255, FtpUpdated, FtpSource });
    expect(await levels()).toEqual([4.5, 2.4]);
    await ride({ DateTime: daysAgo(2) });
    // Each correction comes less than a day after the one before, though the last is almost two
    // days after the first FTP. All count at the time of that first one, before the ride, so the
    // 5.3 of the ride stands.
    for (const [Ftp, days] of [
      [254, 1.8],
      [255, 1.4],
      [256, 0.6],
    ]) {
      await call('PUT', 'v4/members', { Ftp, FtpUpdated: daysAgo(days!), FtpSource: entered });
      expect((await levels())[0]).toBe(5.3);
    }
    // A typing mistake can be larger than the change was.
    await call('PUT', 'v4/members', { Ftp: 526, FtpUpdated: daysAgo(0.5), FtpSource: entered });
    await call('PUT', 'v4/members', { Ftp: 256, FtpUpdated: daysAgo(0.4), FtpSource: entered });
    expect((await levels())[0]).toBe(5.3);
    // The date of the change is still that of the first FTP, not of a correction.
    expect(await read('v1/personalrecord/ftp-change')).toEqual({ ChangeDate: FtpUpdated });
  });

  it.each([
    ['a small change', [246]],
    ['a typing mistake', [300, 245]],
  ])('counts a test from its own time, also on the day after %s', async (_, typed) => {
    await ride({ Id: 'earlier', DateTime: daysAgo(4) });
    // The position in the list serves as minutes, so the second value is typed one minute after
    // the first.
    for (const [minutes, Ftp] of typed.entries())
      await call('PUT', 'v4/members', { Ftp, FtpUpdated: daysAgo(2.5 - minutes / 1440), FtpSource: entered });
    await ride({ DateTime: daysAgo(2) });
    // This comes less than a day after the typed FTP but must not be taken for its correction.
    // Dated back before the ride, it would leave 5.3 instead of 4.5.
    await call('PUT', 'v4/members', { Ftp: 255, FtpUpdated: daysAgo(1.8), FtpSource: tested });
    expect(await levels()).toEqual([4.5, 2.4]);
  });

  it('has the levels of a new plan before its first ride, which may begin at once', async () => {
    const { Tempo } = ProgressionId;
    const owner = { data: current.service.data, memberId: robin.member.Id };
    await call('PUT', 'v4/members', { Ftp: 260, FtpUpdated: daysAgo(0), FtpSource: entered });
    // Called right after the new FTP and just before the ride. Until the first ride an FTP changes
    // no level, so these levels are dated three minutes back.
    beginAt(owner, { [Tempo]: 2 });
    const DateTime = daysAgo(0);
    await ride({ DateTime });
    const ids = (await read('v1/cyclingrungmarks/history')).map(({ id }: { id: number }) => id);
    const events: LevelEvent[] = await read(`v1/cyclingrungmarks/history?ids=${ids.join()}`);
    // Devices take these for the ride's.
    const ofRide = events.filter(({ date }) => Math.abs(Date.parse(date) - Date.parse(DateTime)) < 120_000);
    // Tempo would appear here if its beginning lay within two minutes of the ride. Both lists are
    // sorted because the order does not matter.
    expect(ofRide.map(({ progressionId }) => progressionId).sort()).toEqual([VO2Max, Anaerobic].sort());
  });

  // A ride exists already, so the new FTP does change levels, and the plan was made for the
  // result. Its levels keep their own time here; three minutes earlier, the FTP would still lower
  // the 4.
  it('begins a plan at the levels that it was made for, also right after a new FTP', async () => {
    const { Tempo } = ProgressionId;
    await ride({ DateTime: daysAgo(3) });
    await call('PUT', 'v4/members', { Ftp: 260, FtpUpdated: daysAgo(0), FtpSource: tested });
    beginAt({ data: current.service.data, memberId: robin.member.Id }, { [Tempo]: 4 });
    expect(await read(`v1/cyclingrungmarks?ids=${Tempo}`)).toMatchObject([{ rungmark: 4 }]);
  });

  // The performance is described in the zone that the workout was meant for, even though no second
  // of this ride reached it. That gives level 1 and a share of 0.
  it('tells how hard a workout is, and how hard a ride of it was', async () => {
    const { primary } = await read(`v1/ridegrade/workout-difficulty?workoutId=${WorkoutId}`);
    expect(primary).toMatchObject({ zone: Anaerobic, level: 5.3, isPrimary: true });
    await ride();
    expect(await read('v1/ridegrade/ride-difficulty?workoutRecordId=ride-1')).toMatchObject({
      prescribed: { primary },
      performance: { primary: { zone: Anaerobic, level: 1, zonePercentage: 0 } },
    });
  });
});
