/*
 * Checks which commands a trainer receives second by second while a course is ridden. The first
 * group replays courses, seeks, cadences and mode changes, and compares the commands with the tick
 * at which they were sent. The second adds a power meter that disagrees with the trainer, and
 * checks how the commands are corrected. Both rest on setUp, which connects a scripted trainer and
 * then drives the ticks on fake timers, so a command is noted under the tick whose second it fell
 * into.
 */
import { SensorType, TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { memberTable } from '@app/data/tables/memberTables';
import { Devices } from '@app/devices/Devices';
import type { TrainerModeCommand } from '@app/devices/model/trainerModes';
import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import { makeCourseFromWorkoutFile } from '@app/formats/workout-file/makeCourse';
import type { TrainerModeTransition } from '@app/formats/workout-file/WorkoutFile';
import { connect, connectSimulated, POWER_METER, ScriptedRadio, TRAINER } from '@testing/devices';
import { openDeviceAlone } from '@testing/storedRows';
import { BehaviorSubject, Subject } from 'rxjs';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { TrainerControlFactory } from './TrainerControl';
import { WattlinkHelper } from './WattlinkHelper';

// Opening the device in setUp comes before its switch to fake timers, so it needs the real ones
// back after the test before.
afterEach(() => void vi.useRealTimers());

/** Points are written as second:percent. With an FTP of 200 W, a target in watts is twice its percent. */
function courseOf(points: string, trainerModes: TrainerModeTransition[] = []) {
  // Two points at the same second make a jump, and different percentages at different seconds a
  // ramp. So 0:50 5:50 5:100 holds 100 W for five seconds and then steps to 200 W.
  const sparsePoints = points
    .split(' ')
    .map((point) => point.split(':').map(Number))
    .map(([seconds = 0, ftpPercent = 0]) => ({ seconds, ftpPercent }));
  const file = { sparsePoints, realIntervals: [], trainerModes, workoutTexts: [], cooldownTextStart: null };
  return makeCourseFromWorkoutFile(file, 1, 200);
}
/**
 * A transition fills only the data that belongs to its type and leaves the other null.
 */
const slopeAt = (tick: number) => ({
  tick,
  type: TrainerMode.Standard,
  ergModeData: null,
  standardModeData: { level: 5 },
});
const ergAt = (tick: number, power: number) => ({
  tick,
  type: TrainerMode.Erg,
  ergModeData: { power },
  standardModeData: null,
});
/**
 * An hour at one percentage, longer than any ride here, so the end of the course never plays a
 * part.
 */
const steady = (percent: number) => courseOf(`0:${percent} 3600:${percent}`);

/**
 * In ERG the watts matter. For other modes the name is looked up in the enum by its number, so a
 * level or slope does not show in the expectations.
 */
const inWords = (command: TrainerModeCommand) =>
  command.mode === TrainerMode.Erg ? `${command.targetWatts} W` : TrainerMode[command.mode];

/** The whole device layer, with a connected trainer that takes two seconds to follow a command. */
async function setUp() {
  const radio = new ScriptedRadio();
  const { container, logs, store, credentials, members } = await openDeviceAlone({}, { configure: radio.install });
  // Switched on only after the device has been opened, so that opening it can use real time.
  vi.useFakeTimers();
  const trainer = radio.add('trainer', { ...TRAINER, supportsTilt: true });
  const device = await connect(container, 'trainer');
  await vi.advanceTimersByTimeAsync(0);
  // Connecting may already have sent commands. They are dropped, so that the first ones noted
  // belong to the course.
  trainer.commands.length = 0;

  // The next tick can be given to start in the middle of a course, as a resumed ride does.
  // Commands sent before the first tick come back as atStart.
  async function load(course: CourseReader, nextTick = 0) {
    const [course$, nextTick$, willTick$, disposed$] = [
      new BehaviorSubject(course),
      new BehaviorSubject(nextTick),
      new Subject<{ tick: number }>(),
      new Subject<void>(),
    ];
    const control = container.get(TrainerControlFactory).makeTrainerControl(course$, nextTick$, willTick$, disposed$);
    await vi.advanceTimersByTimeAsync(0);
    /** Gives what the trainer was sent since the last call, by tick. */
    async function ride(from: number, to: number, eachSecond?: (tick: number) => void) {
      const sent: Record<number, string> = {};
      for (let tick = from; tick <= to; tick++) {
        // Readings and course changes come before the tick is announced, so they can influence the
        // command of that very tick. The full second afterwards leaves room for timed commands
        // such as the repetition.
        eachSecond?.(tick);
        willTick$.next({ tick });
        nextTick$.next(tick + 1);
        await vi.advanceTimersByTimeAsync(1000);
        if (trainer.commands.length > 0) sent[tick] = takeCommands().join(', ');
      }
      return sent;
    }
    async function close() {
      // The advance by zero lets commands that disposal sets off arrive before the caller looks.
      disposed$.next();
      await vi.advanceTimersByTimeAsync(0);
    }
    return { control, course$, ride, close, atStart: takeCommands() };
  }
  async function signIn(memberId: number) {
    void credentials.clear();
    void credentials.updateMemberId(memberId);
    // The two credential changes above are not awaited. This is the point where the new member has
    // to be in place.
    await members.whenCurrent();
    await vi.advanceTimersByTimeAsync(0);
  }
  // Emptying the list while reading it keeps a command from being counted in two ticks.
  const takeCommands = () => trainer.commands.splice(0).map(inWords);
  return { container, logs, radio, trainer, device, load, takeCommands, store, signIn };
}

describe('the commands for a course', () => {
  test('each target is sent two seconds early, a steady one again after 9.5 s, and the last one stays', async () => {
    const { load, trainer, takeCommands } = await setUp();
    const course = courseOf('0:50 5:50 5:100 20:100 20:100 23:115 23:40 26:40');
    const { atStart, ride, close } = await load(course);

    expect(atStart).toEqual(['100 W']);
    // The jump at 5 is sent at 3. Its repetition falls due at 12.5, within tick 12. From 19 on the
    // ramp is followed two seconds ahead: second 21 has 105 %, or 210 W, and the drop at 23 goes
    // out at 21.
    expect(await ride(0, 26)).toEqual({ 3: '200 W', 12: '200 W', 19: '210 W', 20: '220 W', 21: '80 W' });
    expect(trainer.tilts).toEqual([0, 5, 6, 7, 0]);

    await close();
    // Ending the ride sends one more command that lowers the load to 50 W.
    expect(takeCommands()).toEqual(['50 W']);
  });

  test('a slope section runs in test mode, and ERG returns with the power of its transition', async () => {
    const { load } = await setUp();
    const { ride } = await load(courseOf('0:50 60:50', [slopeAt(5), ergAt(10, 123)]));
    // Transitions are sent two seconds early as well. The 123 W hold for one tick, and then the
    // course takes over with its 50 %, or 100 W.
    expect(await ride(0, 12)).toEqual({ 3: 'Resistance', 8: '123 W', 9: '100 W' });
  });

  test('a transition that a seek or the look-ahead skips still takes effect', async () => {
    const { load } = await setUp();
    const { ride } = await load(courseOf('0:50 600:50', [slopeAt(0), ergAt(100, 123)]));
    expect(await ride(0, 1)).toEqual({ 0: 'Resistance' });
    // The jump to 200 passes the transition at 100, so ERG is back, but with the target of the
    // course and not the 123 W. Going back to 50 makes the slope from second 0 apply again.
    expect(await ride(200, 201)).toEqual({ 200: '100 W' });
    expect(await ride(50, 51)).toEqual({ 50: 'Resistance' });
  });

  test('a new course applies at once, and a ride that is resumed starts with the target of its place', async () => {
    const { load, takeCommands } = await setUp();
    const { ride, course$ } = await load(steady(50));
    expect(await ride(0, 4, (tick) => tick === 3 && course$.next(steady(60)))).toEqual({ 3: '120 W' });
    // No tick follows here: the change of course alone must send the command.
    course$.next(steady(70));
    await vi.advanceTimersByTimeAsync(0);
    expect(takeCommands()).toEqual(['140 W']);
    expect((await load(courseOf('0:50 60:50 60:100 600:100'), 100)).atStart).toEqual(['200 W']);
  });

  // A cadence for each second, and perhaps a speed.
  test.each([
    [
      'forced below 45 rpm, until 50 rpm have lasted three seconds',
      '90 60 44 40 35 50 52 49 50 55 60 60',
      { 3: '50 W', 11: '200 W' },
    ],
    ['that rises again within a second', '90 44 46 43 44 45 60', {}],
    ['that is merely slow', '60 52 52 53 52 52 52', {}],
    ['of a rider who stops', '90 0 0 0 0 0', {}],
    ['that nobody measures', '- - - - - -', {}],
    ['that is misread for a while, as the speed shows', '90/30 90/30 44/30 44/30 90/30 30/30 30/29 90/30', {}],
    ['that the wheel follows', '90/30 90/30 44/15 40/14 60/20 60/20 60/20 60/20', { 3: '50 W', 7: '200 W' }],
    ['that lasts, although the speed does not fall', '90/30 90/30 40/30 40/30 40/30 40/30 40/30 40/30', { 4: '50 W' }],
    ['that falls step by step, beside a computed speed', '90/30 70/30 55/30 44/30 33/30 33/30 33/30', { 4: '50 W' }],
  ])('the load is lifted for a cadence %s', async (_, cadences, expected) => {
    const { load, trainer } = await setUp();
    const { ride } = await load(steady(100));
    const each = cadences.split(' ').map((readings) => readings.split('/'));
    // Each reading is written as cadence/speed. A dash means that no cadence is reported, which
    // differs from a cadence of 0, and without a slash there is no speed.
    const report = (tick: number) => {
      const [cadence, speed] = each[tick]!;
      trainer.report({
        power: 200,
        cadence: cadence === '-' ? null : Number(cadence),
        speed: speed ? Number(speed) : null,
      });
    };
    // In the first case 44 and 40 rpm lift the load at second 3. The 49 at second 7 restarts the
    // wait for recovery, so the load returns at 11, three seconds after the 50 at second 8.
    expect(await ride(0, each.length - 1, report)).toEqual(expected);
  });

  test('the load is not raised for a slow cadence below 50 W', async () => {
    const { load, trainer } = await setUp();
    // 20 % is 40 W. Going to the relief of 50 W would make pedalling harder, so nothing may be
    // sent.
    const { atStart, ride } = await load(steady(20));
    const commands = await ride(0, 6, () => trainer.report({ power: 40, cadence: 40 }));
    expect([atStart, commands]).toEqual([['40 W'], {}]);
  });

  test('a free ride never runs in ERG', async () => {
    const { load } = await setUp();
    const { atStart, ride } = await load({ ...steady(0), isFreeRide: true });
    // A target of 0 % must not turn into an ERG command. The resistance command is repeated after
    // 9.5 s, within tick 9.
    expect([atStart, await ride(0, 10)]).toEqual([['Resistance'], { 9: 'Resistance' }]);
  });

  test('the mode that the rider chooses wins over the workout', async () => {
    const { load, container, device } = await setUp();
    const { ride } = await load(courseOf('0:50 100:150'));
    const choice = container.get(Devices).trainerModes.getUserConfiguration(device)!;
    await ride(0, 0);
    choice.useStandard(4);
    expect(await ride(1, 5)).toEqual({ 1: 'Standard' });
    choice.useMode(TrainerMode.Erg);
    // The ramp climbs 2 W a second. Choosing ERG sends the target for second 7 at once, 57 % or
    // 114 W, and tick 6 then sends that for second 8, 116 W.
    expect(await ride(6, 6)).toEqual({ 6: '114 W, 116 W' });
  });

  test('nothing is sent while any device calibrates, and the target follows at once afterwards', async () => {
    const { load, container, takeCommands } = await setUp();
    const meter = await connectSimulated(container, SensorType.Power);
    const { ride, course$ } = await load(steady(50));
    // The power meter calibrates here, not the trainer, and yet the trainer must be left in peace.
    // The course change during it is not lost: tick 1 sends its 120 W.
    await meter.device.requestCalibration();
    course$.next(steady(60));
    expect([await ride(0, 1), takeCommands()]).toEqual([{ 1: '120 W' }, []]);
  });

  test('a failing tick is logged and the next one works', async () => {
    const { load, logs } = await setUp();
    const { ride, course$ } = await load(steady(50));
    // Throws as soon as the control asks this course for a transition. The error must not end the
    // subscription, or tick 1 would send nothing.
    const broken = { ...steady(60), trainerModeTransitionAtTick: () => expect.unreachable('no transitions') };
    expect(await ride(0, 1, (tick) => course$.next(tick === 0 ? broken : steady(70)))).toEqual({ 1: '140 W' });
    expect(logs.join()).toMatch(/onTick error\. .*no transitions/);
  });
});

describe('power matching', () => {
  /**
   * The trainer starts to follow a command after two seconds, and then closes 40 % of the gap each second. The meter
   * reads 8 % below it, a second late. Gives the meter's watts and the commanded watts of every second.
   */
  async function rideWithMeter(
    mode: WattlinkMode,
    course: CourseReader,
    seconds: number,
    noise = (_tick: number) => 0,
  ) {
    const { load, container, radio, trainer, device } = await setUp();
    const meter = radio.add('meter', POWER_METER);
    await connect(container, 'meter');
    device.wattlinkChanged(mode, -150);
    const { ride, control } = await load(course);
    // The power is read from the configuration in force, which gives a value for every second,
    // even when no command goes out.
    const actual = container.get(Devices).trainerModes.getActualConfiguration(device)!;
    const [measured, commanded]: [number[], number[]] = [[], []];
    // The trainer starts at the commanded power, so a ride begins settled and a first correction
    // comes from the meter alone.
    let watts = actual.ergPower;
    await ride(0, seconds, (tick) => {
      commanded.push(actual.ergPower);
      // The meter reports before the trainer's watts move, which makes it a second late. The noise
      // goes into the report only, so the limits below judge the true watts.
      measured.push(0.92 * watts);
      meter.report({ power: 0.92 * watts + noise(tick) });
      // Reads the command of two seconds ago, or no gap at all in the first two seconds. From 200
      // W towards 250 W the trainer gives 220, then 232, then 239.2.
      watts += 0.4 * ((commanded.at(-3) ?? watts) - watts);
      trainer.report({ power: watts });
    });
    return { measured, commanded, control };
  }
  const spread = (values: number[]) => Math.max(...values) - Math.min(...values);
  const worstError = (values: number[], target: number) => Math.max(...values.map((each) => Math.abs(each - target)));

  test.each([
    ['AutoV2', WattlinkMode.AutoV2, 30],
    ['Auto', WattlinkMode.Auto, 60],
  ])('%s settles on the target without overshoot, and then stands still', async (_, mode, settledAfter) => {
    const { measured, commanded } = await rideWithMeter(mode, steady(125), 300);
    // Uncorrected, the meter shows 0.92 × 250 = 230 W. To bring it to 250 the trainer has to be
    // sent about 272 W.
    expect(measured[0]).toBeCloseTo(230);
    expect(Math.max(...measured)).toBeLessThan(251.5);
    expect(worstError(measured.slice(settledAfter), 250)).toBeLessThan(2.5);
    // From second 100 on not a single command may differ from the others, so a small lasting swing
    // would fail as well.
    expect(spread(commanded.slice(100))).toBe(0);
  });

  test.each([
    ['AutoV2', WattlinkMode.AutoV2],
    ['Auto', WattlinkMode.Auto],
  ])('%s settles again after each step, and does not chase a noisy meter', async (_, mode) => {
    const intervals = courseOf('0:50 120:50 120:150 300:150 300:50 600:50');
    // Repeatable noise in whole watts from -10 to 10, so that a failure can be run again with the
    // same readings.
    const noise = (tick: number) => ((tick * 7919) % 21) - 10;
    const { measured } = await rideWithMeter(mode, intervals, 420, noise);
    expect(Math.max(...measured)).toBeLessThan(300 * 1.03);
    // The stretches judged start 70 and 40 seconds after their steps. The first ends before the
    // step down at 300, which is sent two seconds early.
    expect(worstError(measured.slice(190, 298), 300)).toBeLessThan(5);
    expect(worstError(measured.slice(340), 100)).toBeLessThan(4);
  });

  test('Auto moves an easier target by a fifth at most too, whatever it has learnt in a harder one', () => {
    const matching = new WattlinkHelper();
    const learn = () => matching.getOffset(250, 300, 150);
    // A hundred rounds drive the correction up to its limit, a fifth of 300. For a target of 160
    // the limit is 32: the learnt 60 would be more than a third of it.
    expect(Array.from({ length: 100 }, learn).at(-1)).toBe(60);
    expect(matching.getOffset(160, 160, 80)).toBe(32);
  });

  test.each([
    ['AutoV2', WattlinkMode.AutoV2],
    ['Auto', WattlinkMode.Auto],
  ])('what %s has learnt from one rider does not load the next, who may have another meter', async (_, mode) => {
    const { load, container, radio, trainer, device, store, signIn } = await setUp();
    const meter = radio.add('meter', POWER_METER);
    const course = courseOf('0:50 30:50 30:125 300:125');
    // The meter shows a fixed share of the trainer's power, which stands for one rider's
    // equipment. Only the distinct commands are returned, so repetitions do not count.
    const rideWith = async (share: number) => {
      await connect(container, 'meter');
      device.wattlinkChanged(mode);
      const { ride, close } = await load(course);
      const sent = await ride(0, 100, (tick) => {
        const power = tick < 30 ? 100 : 250;
        trainer.report({ power });
        meter.report({ power: share * power });
      });
      await close();
      return new Set(Object.values(sent));
    };
    // The course has two targets. A third value proves that a correction was learnt, without which
    // the check of the next rider would show nothing.
    expect((await rideWith(0.84)).size).toBeGreaterThan(2);

    await store(memberTable, { id: 2 });
    await signIn(2);
    await connect(container, 'trainer');
    // With a meter that agrees, the plain targets must be all that is sent. A leftover from the
    // first rider would add other values.
    expect(await rideWith(1)).toEqual(new Set(['100 W', '250 W']));
  });

  test('a manual offset is added, unless the target would fall below zero', async () => {
    const course = courseOf('0:100 5:100 5:45 60:45');
    const { commanded } = await rideWithMeter(WattlinkMode.Manual, course, 5);
    // The first value was sent on loading, before the offset applies: 200 - 150 = 50 from then on.
    // The 90 W of second 5 would become -60, so that target is sent unchanged.
    expect(commanded).toEqual([200, 50, 50, 50, 90, 90]);
  });

  test('without matching the trainer gets the plain target', async () => {
    const { commanded } = await rideWithMeter(WattlinkMode.Disable, steady(125), 30);
    expect(new Set(commanded)).toEqual(new Set([250]));
  });

  test('the log texts tell the tick', async () => {
    const { control } = await rideWithMeter(WattlinkMode.Manual, steady(125), 0);
    expect(control).toMatchObject({
      mostRecentWattlinkLog: 'Workout: 250\tAdjusted: 100\tOffset: -150\tPower Meter: 230\tTrainer Power: 250',
      mostRecentPowerMeterAndTrainerDifferencesLog: 'Wattlink Average - 5 sec -4, 10 sec -2, 20 sec -1}',
    });
  });
});
