// Whole rides of a modelled rider on machines that take only some commands.

import { mean } from '@app/core/tools/numbers';
import { type Physique, RiderOnTrainer } from '@testing/bluetooth/RiderOnTrainer';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { ScriptedFitnessMachine } from '@testing/bluetooth/standardDevices';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { installWorkout, type Stretch, TEST_WORKOUT_ID } from '@testing/rides';
import { expect, test, vi } from 'vitest';

// Every modelled second is ten awaited steps, so the last test alone makes 5000 of them; the usual
// limit for a test would be too short.
vi.setConfig({ testTimeout: 120_000 });

const { mount } = ridersForFile();
const EIGHT_MINUTE_TEST = 1271;

/**
 * The habits are copied over the fields of the scripted machine, so an entry names only what
 * differs from its defaults.
 */
type Machine = readonly [features: string, habits: Partial<ScriptedFitnessMachine>];
const ONLY_TARGETS: Machine = ['02 40 00 00  08 00 00 00', { lacks: [0x04, 0x11] }];
/**
 * The names complete the test titles, but tests also lean on them: one skips a check for names
 * that begin with "takes only levels", and the last test takes the last entry. Mind both when
 * renaming or adding machines.
 */
const MACHINES: readonly (readonly [string, Machine])[] = [
  ['takes only targets', ONLY_TARGETS],
  ['takes only targets, and counts no turns', ['02 40 00 00  08 00 00 00', { countsNoTurns: true }]],
  ['takes targets and can imitate a road', ['02 40 00 00  08 20 00 00', { lacks: [0x04] }]],
  ['refuses the levels that it promises', ['02 40 00 00  0C 20 00 00', { lacks: [0x04] }]],
  ['calls every level invalid', ['02 40 00 00  0C 20 00 00', { leastResistance: 300 }]],
  ['refuses the road too', ['02 40 00 00  0C 20 00 00', { lacks: [0x04, 0x11] }]],
  ['takes only levels, whatever it promises', ['02 40 00 00  0C 20 00 00', { lacks: [0x05, 0x11] }]],
  ['takes only levels', ['02 40 00 00  04 00 00 00', { lacks: [0x05, 0x11] }]],
  ['refuses low targets', ['02 40 00 00  0C 00 00 00', { range: [60, 2000] }]],
];

/** The rider's FTP is set to 200 W, and is 260 W in truth. */
async function sitDown([features, habits]: Machine, workout: readonly Stretch[] | number, body?: Partial<Physique>) {
  const { app, pair } = await mountWithBluetooth(mount);
  // A number picks an existing workout by its id; a list of stretches is installed first, under
  // the id for tests.
  const workoutId = typeof workout === 'number' ? workout : TEST_WORKOUT_ID;
  if (typeof workout !== 'number') await installWorkout(app, workout);
  // The habits are in place before pairing, so the application never meets the machine without
  // them.
  const machine = Object.assign(new ScriptedFitnessMachine('Console 5', features), habits);
  await pair(machine);
  await pass(3);
  const { ride, prompts } = await openRide(app, { workoutId });
  // The body comes last and so replaces the defaults: a strength of 180 wins over 260.
  const rider = new RiderOnTrainer({ strength: 260, reserve: 20_000, ...body });

  /** Gives what the legs did in the last ten seconds. With an ambition, in watts, the rider goes as hard as that. */
  async function pedal(seconds: number, ambition: number | null = null) {
    // Set anew by each call, so an effort does not run on into the next call unless it is asked
    // for again.
    rider.ambition = ambition;
    const felt: { watts: number; cadence: number }[] = [];
    for (let second = 0; second < seconds; second++) {
      machine.report(rider.trainerReadings);
      // The machine reports once a second, but its brake is read for every tenth, so the legs feel
      // a new load within 0.1 seconds.
      for (let tenth = 0; tenth < 10; tenth++) {
        rider.step(machine.brake);
        await pass(0.1);
      }
      felt.push({ watts: rider.effort, cadence: rider.cadence });
    }
    // After 40 seconds this is the mean of the last ten, which leaves out the change of load at
    // the start. A call for one second gives that single reading.
    const last = felt.slice(-10);
    return { watts: mean(last.map(({ watts }) => watts)), cadence: mean(last.map(({ cadence }) => cadence)) };
  }
  return { ride, prompts, rider, machine, pedal };
}

test.each(MACHINES)(
  'efforts and sprints meet a load on a machine that %s, and recoveries their own',
  async (name, machine) => {
    // A stretch gives its seconds and its percentage of the FTP that is set: 45 means 0.45 × 200 =
    // 90 W.
    const workout: Stretch[] = [
      [40, 45],
      [60, 108, 'Effort', 'free'],
      [40, 45],
      [15, 200, 'Sprint', 'free'],
      [40, 45],
    ];
    // Each body gets a ride of its own: the default legs, then legs with a lag and lateness.
    for (const body of [{}, { lag: 4, lateness: 2 }]) {
      const { pedal } = await sitDown(machine, workout, body);
      // This covers the first stretch of 40 seconds and four more. The calls after it last as long
      // as their stretches, 60, 40 and 15 seconds, and so keep that offset.
      await pedal(44);
      const effort = await pedal(60, 260);
      expect(effort.watts).toBeGreaterThan(250);
      expect(effort.cadence).toBeLessThan(110);
      const recovery = await pedal(40);
      // A precision of -1 allows a difference of less than 5 W. Machines that take only levels are
      // excused from meeting the 90 W so closely.
      if (!name.startsWith('takes only levels')) expect(recovery.watts).toBeCloseTo(90, -1);
      expect((await pedal(15, 800)).watts).toBeGreaterThan(400);
    }
  },
);

test.each(MACHINES)('a free ride goes at any pace on a machine that %s', async (_, machine) => {
  const { pedal } = await sitDown(machine, [[600, 0]]);
  // The pace goes up and then down again within one ride, and the 270 seconds fit into the single
  // stretch of 600.
  for (const watts of [160, 260, 200]) {
    const felt = await pedal(90, watts);
    expect(felt.watts).toBeCloseTo(watts, -1);
    expect(felt.cadence).toBeGreaterThan(50);
    expect(felt.cadence).toBeLessThan(110);
  }
});

test('a test on a machine that takes only targets finds the true FTP', async () => {
  const { ride, prompts, pedal } = await sitDown(ONLY_TARGETS, EIGHT_MINUTE_TEST);
  // The start belongs to the interval and the end does not, so a tick on the border of two
  // intervals counts for the later one.
  const isInTest = (tick: number) =>
    ride.intervals.some(({ isTest, start, end }) => isTest && tick >= start && tick < end);
  // The rider decides every ten seconds whether to go at 260 W. Nothing but the new title ends the
  // loop, so a ride that never suggests an FTP fails by running out of time.
  while (prompts.title !== 'NewFTP') await pedal(10, isInTest(ride.lastPlayedTick ?? 0) ? 260 : null);
  // The test takes nine tenths of the mean power.
  expect(prompts.newFtp.suggestedFtp / 0.9).toBeCloseTo(260, -1);
});

test('a rider who can no longer turn the pedals gets relief from a machine that refuses low targets', async () => {
  const workout: Stretch[] = [
    [60, 50],
    [400, 120, 'Effort'],
    [60, 45],
  ];
  // The last machine is the one with a range from 60 to 2000. The effort asks for 240 W of a rider
  // with a strength of 180, so the legs must fail at some point.
  const { rider, machine, pedal } = await sitDown(MACHINES.at(-1)![1], workout, { strength: 180, reserve: 10_000 });
  const loads = new Set<number | null>();
  for (let second = 0; second < 500; second++) {
    // One second at a time, so that a target that holds for just a few seconds is still seen.
    await pedal(1);
    loads.add(machine.targetWatts);
  }
  // A set keeps the order in which values first came: 50% of 200 W, then 120%, then the relief at
  // the lower end of the machine's range, then the recovery at 45%. A return to 240 W after the
  // relief would not show here.
  expect([...loads]).toEqual([100, 240, 60, 90]);
  expect(rider.stalls).toBeLessThan(5);
});
