// What a rider feels: whole rides on a modelled trainer, with a brake that lags and legs that tire.

import { TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { type Physique, RiderOnTrainer } from '@testing/bluetooth/RiderOnTrainer';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { connect, POWER_METER, ScriptedRadio, TRAINER } from '@testing/devices';
import { installWorkout, type Stretch } from '@testing/rides';
import { expect, test, vi } from 'vitest';

// The longest ride here lasts 1200 seconds and is stepped in tenths, which makes 12,000 steps in a
// single test.
vi.setConfig({ testTimeout: 120_000 });

const { mount } = ridersForFile();
const MATCHING = [
  ['AutoV2', WattlinkMode.AutoV2],
  ['Auto', WattlinkMode.Auto],
] as const;

interface Setup extends Partial<Physique> {
  /** Adds a power meter, to which the trainer is matched in this way. */
  readonly matching?: WattlinkMode;
  /** The trainer reports this one in km/h, whatever its wheel does. */
  readonly speed?: number;
}

/** Begins to pedal. The rider's FTP is 200 W, so a target in watts is twice its percent. */
async function sitDown(workout: readonly Stretch[], { matching, speed, ...physique }: Setup = {}) {
  const radio = new ScriptedRadio();
  const device = await mount({ configure: radio.install });
  await installWorkout(device, workout);
  // With an offset of 1 the commands run one tick ahead of the course, so the target changes a
  // second before the plan does.
  const trainer = radio.add('trainer', { ...TRAINER, supportsCadence: true, trainerTimeOffset: 1 });
  const connected = await connect(device.container, 'trainer');
  const meter = matching === undefined ? null : radio.add('meter', POWER_METER);
  if (meter) await connect(device.container, 'meter');
  if (matching !== undefined) connected.wattlinkChanged(matching);
  const { ride } = await openRide(device);
  const rider = new RiderOnTrainer(physique);
  /** The meter reports this from now on, whatever the rider does. */
  let stuckAt: number | null = null;

  const target = () => {
    const command = trainer.commands.at(-1);
    return command?.mode === TrainerMode.Erg ? command.targetWatts : 0;
  };
  /** Gives the target and the meter's true power of each second. */
  async function pedal(seconds: number) {
    const felt: { target: number; metered: number; planned: number }[] = [];
    for (let second = 0; second < seconds; second++) {
      // Spreading `false` adds nothing, so without a given speed the rider's own reading stays in
      // the report.
      trainer.report({ ...rider.trainerReadings, ...(speed !== undefined && { speed }) });
      meter?.report({ ...rider.meterReadings, ...(stuckAt !== null && { power: stuckAt }) });
      for (let tenth = 0; tenth < 10; tenth++) {
        // The command is read again for each tenth, so one that arrives within the second loads
        // the rider at once.
        rider.step(target());
        await pass(0.1);
      }
      const planned = ride.display.targetPowerSameAsRedIve.rightWatts ?? 0;
      // The metered power comes from the rider's effort and not from the report, so a stuck meter
      // cannot hide what the legs really do.
      felt.push({ target: target(), metered: 0.92 * rider.effort, planned });
    }
    return felt;
  }
  return { ride, rider, pedal, target, stickAt: (watts: number) => void (stuckAt = watts) };
}

test.each([
  ['a quick trainer', { lag: 1, lateness: 1 }],
  ['a slow one with late readings', { lag: 4, lateness: 2 }],
])('on %s, power matching is exact from 20 seconds after a step on', async (_, physique) => {
  const workout: Stretch[] = [
    [60, 50],
    [120, 100, 'Effort 1'],
    [90, 50],
    [120, 120, 'Effort 2'],
  ];
  const { pedal } = await sitDown(workout, { ...physique, strength: 300, matching: WattlinkMode.AutoV2 });
  const felt = await pedal(385);
  // The trainer hears of a step a little early, so the last seconds before it do not count.
  const isSettled = (second: number) =>
    felt.slice(second - 20, second + 5).every((each) => each.planned === felt[second]!.planned);
  // The lower bound keeps `second - 20` from going negative, where `slice` would count from the
  // end. The upper bound leaves room for the five seconds from `second` on within the 385
  // recorded.
  const errors = felt.flatMap(({ metered, planned }, second) =>
    second > 70 && second < 380 && isSettled(second) ? [Math.abs(metered / planned - 1)] : [],
  );
  // Without enough samples the next check would mean nothing, since `Math.max()` of an empty list
  // is -Infinity and passes. The settled parts of the three later stretches give about 250.
  expect(errors.length).toBeGreaterThan(200);
  expect(Math.max(...errors)).toBeLessThan(0.025);
});

// The plan is 108 % of 200 W, which is 216 W. A fifth of that is 43.2 W, so the target may rise to
// 259.2 W when the meter sticks too low and fall to 172.8 W when it sticks too high. The minute
// before the meter sticks lets the matching settle on honest readings, and each case starts a new
// ride so that no offset carries over.
test.each(MATCHING)('a stuck meter moves the load by a fifth at most with %s', async (_, matching) => {
  for (const [stuckAt, least, most] of [
    [150, 216, 260],
    [300, 172, 240],
  ] as const) {
    const { rider, pedal, stickAt } = await sitDown([[600, 108, 'Effort']], { strength: 300, matching });
    await pedal(60);
    stickAt(stuckAt);
    const targets = (await pedal(180)).map((each) => each.target);
    expect([Math.min(...targets), Math.max(...targets), rider.stalls]).toEqual([
      expect.toSatisfy((watts) => watts >= least),
      expect.toSatisfy((watts) => watts <= most),
      0,
    ]);
  }
});

test('a rider who cannot hold the target is not pressed harder, and gets the pedals turning again', async () => {
  const { ride, rider, pedal } = await sitDown(
    [
      [60, 50],
      [1200, 108, 'Effort'],
    ],
    { strength: 190, lag: 2, matching: WattlinkMode.AutoV2 },
  );
  const targets = (await pedal(1200)).map((each) => each.target);
  expect(Math.max(...targets)).toBeLessThan(216 * 1.2);
  // Neither stretch can lead to 50 W: the easy one plans 100 W, and matching takes off a fifth at
  // most. A target of 50 therefore shows that the load was released.
  expect(targets).toContain(50);
  expect(rider.stalls).toBeLessThan(5);
  // Of the 1200 seconds pedalled, fewer than about 50 may be lost to pauses.
  expect(ride.lastPlayedTick).toBeGreaterThan(1150);
});

test.each([
  ['follows the wheel', {}],
  ['is computed', { speed: 30 }],
])('a rider who cannot hold the target gets relief before the pedals stand, if the speed %s', async (_, reported) => {
  const workout: Stretch[] = [
    [60, 50],
    [600, 120, 'Effort'],
  ];
  // Both strengths are far below the 240 W of the effort, so neither rider can simply hold it.
  for (const strength of [150, 180]) {
    const { rider, pedal } = await sitDown(workout, { strength, ...reported });
    await pedal(660);
    expect(rider.stalls).toBe(0);
  }
});

test('the ride pauses within five seconds after the pedals, although the flywheel still gives power', async () => {
  const { ride, rider, pedal } = await sitDown([[600, 50]], { lateness: 2 });
  await pedal(60);
  rider.isPedalling = false;
  await pedal(5);
  // The second value proves that the trainer still reported over 50 W, so the pause cannot have
  // waited for its power to reach zero.
  expect([ride.stage, rider.trainerReadings.power > 50]).toEqual(['Paused', true]);
});

test('a lower intensity and a jump to a recovery reach the trainer while the ride is paused', async () => {
  const workout: Stretch[] = [
    [120, 110, 'Effort'],
    [120, 40],
  ];
  const { ride, rider, pedal, target } = await sitDown(workout);
  await pedal(60);
  ride.pause();
  rider.isPedalling = false;
  await pedal(20);
  // Pausing alone does not release the load: 110 % of 200 W is still commanded after 20 seconds.
  expect(target()).toBe(220);
  for (let step = 0; step < 10; step++) ride.intensityChange(-1);
  await pedal(1);
  // Ten steps down lower the intensity to 90 %, and 0.9 * 220 is 198.
  expect(target()).toBe(198);
  ride.requestSeek(150);
  await pedal(1);
  // Second 150 lies in the recovery, where 40 % is 80 W. The lowered intensity still applies after
  // the jump, which gives 72.
  expect(target()).toBe(72);
  ride.rewind();
  await pedal(1);
  expect(target()).toBe(198);
});
