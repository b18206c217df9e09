/*
 * Runs scripted fitness machines against the app and compares the commands that reach them with
 * the state that the paired device shows. Many cases start from a helper that pairs a trainer and
 * clears its list of commands; those about the start or about odd machines do the pairing
 * themselves. Time moves on through pass(seconds), during which intervals deliver data and queued
 * commands go out. A habit of a machine therefore has to be set before the wait in which it should
 * matter.
 */
import { SensorType, TrainerMode } from '@app/core/enumerations';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { addCyclingPower, addSpeedAndCadence, ScriptedFitnessMachine } from '@testing/bluetooth/standardDevices';
import { openRide, pass, ridersForFile } from '@testing/controlledRides';
import { configure, reaction } from 'mobx';
import { describe, expect, test } from 'vitest';
import { Characteristics } from '../gatt/characteristics';
import { Services } from '../gatt/services';

// MobX then warns about a change of observable state outside an action even if nothing observes
// that state.
configure({ enforceActions: 'always' });
const { mount } = ridersForFile();
const BIKE_DATA = Characteristics.FitnessMachineIndoorBikeData;

/** A paired trainer that has granted control, with the commands of the start forgotten. */
async function controlled(trainer = new ScriptedFitnessMachine()) {
  const rig = await mountWithBluetooth(mount);
  const device = await rig.pair(trainer);
  // Control is requested after two seconds, so by now an ordinary trainer has been given its start
  // commands and the default target of 50 W. Clearing them leaves only what the test itself brings
  // about.
  await pass(2.5);
  trainer.forgetWrites();
  const erg = (targetWatts: number) => device.compositeDevice.setTrainerMode({ mode: TrainerMode.Erg, targetWatts });
  return { ...rig, trainer, device, erg };
}

describe('control', () => {
  test('is requested after two seconds; then the machine is started and given the target that was waiting', async () => {
    const trainer = new ScriptedFitnessMachine();
    const device = await (await mountWithBluetooth(mount)).pair(trainer);
    expect(device).toMatchObject({ sensorType: SensorType.Trainer, supportsSpindownCalibration: true });
    // The waits of 0.9 s and 1.5 s put one check before the request and one after it.
    await pass(0.9);
    expect(trainer.commands).toEqual([]);
    await pass(1.5);
    // The order matters: control comes first, then the start, then the target. 32 00 is 50 W with
    // the low byte first.
    expect(trainer.commands).toEqual(['00', '07', '05 32 00']);
  });

  test.each([
    ['requests for control', [0x00]],
    ['any command', [0x00, 0x04, 0x05, 0x07]],
  ])('is taken for granted by a trainer that does not answer %s', async (_, unanswered) => {
    const { trainer, erg } = await controlled(Object.assign(new ScriptedFitnessMachine(), { unanswered }));
    setInterval(() => trainer.report(), 1000);
    await pass(9);
    expect(trainer.targetWatts).toBe(50);
    erg(210);
    // A command without an answer holds the queue for ANSWER_TIMEOUT, 2 s. The wait is a little
    // longer, so that the new target gets its turn even then.
    await pass(2.2);
    expect(trainer.targetWatts).toBe(210);
    // Going on without answers must not turn into starting the machine again and again.
    expect(trainer.commands.filter((command) => command === '07')).toHaveLength(1);
  });

  // The last column is the highest number of commands allowed in 300 s, so that a machine in use
  // elsewhere is not flooded with requests.
  test.each([
    ['refuses', 15],
    ['ignores', 50],
  ] as const)('is gained without a press once another application lets a machine go that %s us', async (way, most) => {
    const trainer = new ScriptedFitnessMachine();
    trainer.control = way;
    const { device } = await controlled(trainer);
    // The bytes are flags, then EA 0B for 3050 hundredths of a km/h, B4 00 for 180 half turns a
    // minute and FA 00 for 250 W. They keep the readings alive, so the checks can tell a lack of
    // control from a lack of data.
    setInterval(() => trainer.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00'), 1000);
    await pass(300);
    expect([device.power, trainer.targetWatts, trainer.connections]).toEqual([250, null, 1]);
    expect(device.refusesControl).toBe(true);
    expect(trainer.commands.length).toBeLessThanOrEqual(most);
    trainer.control = 'grants';
    // The requests have become rarer by now, so the next one may take a while to come.
    await pass(35);
    expect([trainer.targetWatts, device.refusesControl]).toEqual([50, false]);
  });

  test('is gained soon after a quick reconnection, while the machine still keeps it for the connection before', async () => {
    const { trainer, device } = await controlled();
    setInterval(() => trainer.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00'), 1000);
    // Set before the link drops, so that the first request over the new link already meets the
    // refusal.
    trainer.control = 'refuses';
    trainer.dropOut();
    trainer.comeBack();
    await pass(5);
    trainer.control = 'grants';
    // Far less than the 35 s granted above: soon after a reconnection, the repeats have to follow
    // closely.
    await pass(4);
    expect([trainer.targetWatts, device.refusesControl]).toEqual([50, false]);
  });

  test('is asked for a few times, ever later, while the machine grants it and refuses each target', async () => {
    const trainer = new ScriptedFitnessMachine();
    // In the fitness machine standard, 05 says that control is not permitted. The request itself
    // is still granted, so without a limit, request and refused target would follow each other for
    // ever.
    trainer.targetResult = '05';
    const { device } = await controlled(trainer);
    setInterval(() => trainer.report(), 1000);
    await pass(600);
    // The request of the start was forgotten in controlled(), so it is not among these five.
    expect(trainer.commands.filter((command) => command === '00')).toHaveLength(5);
    expect(trainer.commands.length).toBeLessThan(20);
    expect(device.refusesControl).toBe(true);

    trainer.targetResult = '01';
    trainer.dropOut();
    trainer.comeBack();
    // Ten seconds are short beside ten minutes with five requests, so it is the new link that has
    // to bring the target back.
    await pass(10);
    expect([device.isConnected, trainer.targetWatts]).toEqual([true, 50]);
  });

  test('counts as refused when the machine, whatever it promised, supports no target', async () => {
    const { trainer, device } = await controlled();
    setInterval(() => trainer.report(), 1000);
    // The trainer took its 50 W before this, so an earlier success must not hide that targets now
    // fail.
    trainer.targetResult = '02';
    await pass(10);
    expect(device.refusesControl).toBe(true);
    trainer.targetResult = '01';
    // No reconnection happens here. The target has to be tried again over the same link for the
    // refusal to be lifted.
    await pass(10);
    expect(device.refusesControl).toBe(false);
  });

  test('is not asked of a bike that takes no targets, since some then stop sending', async () => {
    // The last four bytes are the targets that a machine says it takes, and here they are zero. If
    // 00 or 07 were sent after all, silencedBy would end the data and the readings below would be
    // missing.
    const bike = Object.assign(new ScriptedFitnessMachine('IC Bike SE', '02 40 00 00  00 00 00 00'), {
      silencedBy: ['00', '07'],
    });
    const device = await (await mountWithBluetooth(mount)).pair(bike);
    for (let second = 0; second < 30; second++) {
      await pass(1);
      bike.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00');
    }
    expect(device).toMatchObject({ power: 250, cadence: 90, speed: 30.5 });
    expect([bike.commands, bike.connections]).toEqual([[], 1]);
  });

  // The two bikes need opposite treatment: one speaks only after it is started, the other falls
  // silent when it is asked. From outside both are just silent, so asking over every other link
  // gives each of them a link that suits it.
  test.each([
    ['sends nothing before it is started', [], 0],
    ['rests for long, and stops sending once it is asked', ['00', '07'], 20],
  ])('is asked of a bike without targets over every other silent link: one that %s', async (_, silencedBy, rest) => {
    const bike = Object.assign(new ScriptedFitnessMachine('Console 3', '02 40 00 00  00 00 00 00'), { silencedBy });
    const device = await (await mountWithBluetooth(mount)).pair(bike);
    await pass(rest);
    setInterval(() => {
      if (silencedBy.length > 0) bike.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00');
      else bike.report({ power: 250 });
    }, 1000);
    await pass(60);
    expect(device.power).toBe(250);
    expect(bike.commands).toContain('00');
  });

  test('is not asked again of a bike without targets that refuses it, once that sends its data', async () => {
    const bike = new ScriptedFitnessMachine('Console 3', '02 40 00 00  00 00 00 00');
    Object.assign(bike, { control: 'refuses', answerDelay: 1500 });
    const device = await (await mountWithBluetooth(mount)).pair(bike);
    // Data begins with the first tick after a command, at most a second later. The refusal takes
    // 1.5 s, so it arrives when the readings are already there and must not lead to another
    // request.
    setInterval(() => bike.commands.length > 0 && bike.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00'), 1000);
    await pass(200);
    expect([device.power, bike.commands]).toEqual([250, ['00']]);
  });

  test('is asked of a Hammer too, if that lacks the service of its maker', async () => {
    const { trainer, erg } = await controlled(new ScriptedFitnessMachine('HAMMER 51234'));
    erg(210);
    await pass(0.2);
    expect(trainer.targetWatts).toBe(210);
  });

  test('is requested even if discovery takes longer than the two seconds', async () => {
    const trainer = Object.assign(new ScriptedFitnessMachine(), { latency: 700 });
    const pairing = (await mountWithBluetooth(mount)).pair(trainer);
    // The steps of the connection now take time themselves, so time has to pass before the pairing
    // is awaited.
    await pass(12);
    await pairing;
    expect(trainer.targetWatts).toBe(50);
  });

  test.each([false, true])('is regained with the target after it was taken away (silently: %s)', async (silently) => {
    const { trainer, erg } = await controlled();
    trainer.revokeControl({ silently });
    // Another value than the 50 W of the start, so that the check cannot be met by a target from
    // before the loss.
    erg(210);
    await pass(2.5);
    expect(trainer.targetWatts).toBe(210);
  });

  test('stays with another application that has taken it, also when the machine then ignores our requests', async () => {
    const { trainer, device } = await controlled();
    setInterval(() => trainer.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00'), 1000);
    // Set before control is taken away, so that the first request after the loss already goes
    // unanswered.
    trainer.control = 'ignores';
    trainer.revokeControl();
    await pass(60);
    // At the start of a connection, silence is taken for consent. After a loss it is not: neither
    // the start nor a target may follow the requests.
    expect(new Set(trainer.commands)).toEqual(new Set(['00']));
    expect(device.refusesControl).toBe(true);
  });

  test('does not count as refused yet when the machine has just been connected again', async () => {
    const trainer = new ScriptedFitnessMachine();
    trainer.control = 'refuses';
    const { device } = await controlled(trainer);
    setInterval(() => trainer.notify(BIKE_DATA, '44 00 EA 0B B4 00 FA 00'), 1000);
    const seen: boolean[] = [];
    // A reaction reports changes and not the value it begins with. So true is the refusal that
    // comes to count within 40 s, and false is its end with the new link. A second true within the
    // last 20 s would fail the test.
    reaction(
      () => device.refusesControl,
      (isRefused) => seen.push(isRefused),
    );
    await pass(40);
    trainer.latency = 50;
    trainer.dropOut();
    trainer.comeBack();
    await pass(20);
    expect([device.isConnected, seen]).toEqual([true, [true, false]]);
  });
});

test('a bike with resistance levels alone gets one in an ERG workout, which the rider can change', async () => {
  const { app, pair, devices } = await mountWithBluetooth(mount);
  const bike = new ScriptedFitnessMachine('Spinner 7', '02 40 00 00  04 00 00 00');
  const device = await pair(bike);
  setInterval(() => bike.report({ power: 150 }), 500);
  await (await openRide(app)).rideTo(3);
  // 21 is 33, about a third of a scale that ends at 100. The rider's 0.5 below becomes 50, which
  // is 32.
  expect(bike.commands.at(-1)).toBe('04 21');
  const choice = devices.trainerModes.getUserConfiguration(device)!;
  expect(choice.trainerMode).toBe(TrainerMode.Resistance);
  choice.useResistance(0.5);
  await pass(0.2);
  expect(bike.commands.at(-1)).toBe('04 32');
});

describe('targets', () => {
  // A target is sent as a whole number in two bytes, low byte first. 249.5 is rounded to 250,
  // which is FA 00, and -5 is raised to 0. 65535 just fits as FF FF, while 65536 does not, and
  // nothing is sent rather than a wrong number.
  test.each([
    [250, ['05 FA 00']],
    [249.5, ['05 FA 00']],
    [-5, ['05 00 00']],
    [65535, ['05 FF FF']],
    [65536, []],
  ])('%d W is sent as %j', async (watts, commands) => {
    // The widest range keeps the machine from refusing a value, since a refusal would add a second
    // command.
    const { trainer, erg } = await controlled(Object.assign(new ScriptedFitnessMachine(), { range: [0, 65535] }));
    erg(watts);
    await pass(0.2);
    expect(trainer.commands).toEqual(commands);
  });

  // Without a range, 0.5 is sent as 50, in one byte or, on the Tacx, in two. The named range ends
  // at D0 07, which is 2000, so 0.33 becomes 660, or 94 02 with the low byte first. A scale above
  // 1 is not sent.
  test.each([
    ['Roadrunner 4F21', null, 0.5, ['04 32']],
    ['Roadrunner 4F21', '00 00 D0 07 0A 00', 0.33, ['04 94 02']],
    ['Tacx Flux-2 1234', null, 0.5, ['04 32 00']],
    ['Roadrunner 4F21', null, 1.01, []],
  ])('on a %s with the range %s, the resistance %d is sent as %j', async (name, range, scale, commands) => {
    const machine = new ScriptedFitnessMachine(name);
    if (range) machine.add(Services.FitnessMachine, Characteristics.FitnessMachineResistanceRange, { value: range });
    const { trainer, device } = await controlled(machine);
    device.compositeDevice.setTrainerMode({ mode: TrainerMode.Resistance, scale });
    await pass(0.2);
    expect(trainer.commands).toEqual(commands);
  });

  test('outside of its range, which a machine refuses, become the nearest that it takes', async () => {
    const machine = Object.assign(new ScriptedFitnessMachine(), { range: [60, 600], leastResistance: 10 });
    machine.add(Services.FitnessMachine, Characteristics.FitnessMachinePowerRange, { value: '3C 00 58 02 01 00' });
    machine.add(Services.FitnessMachine, Characteristics.FitnessMachineResistanceRange, { value: '0A 00 64 00 0A 00' });
    const { trainer, device, erg } = await controlled(machine);
    const taken = [];
    // The machine names 60 to 600 W. When it refuses 45, onRefused clamps that to 60, and 700
    // likewise to 600. 61 comes last to show that a target within the range is left as it is after
    // such corrections.
    for (const watts of [280, 45, 700, 61]) {
      erg(watts);
      await pass(0.5);
      taken.push(trainer.targetWatts);
    }
    expect(taken).toEqual([280, 60, 600, 61]);
    device.compositeDevice.setTrainerMode({ mode: TrainerMode.Resistance, scale: 0 });
    await pass(0.5);
    // The range matters only after a refusal: 0 is sent as it stands, and then the named minimum
    // of 0A, which is 10.
    expect(trainer.commands.slice(-2)).toEqual(['04 00', '04 0A']);
  });

  test.each([
    ['03', null],
    ['04', '00 00 A0 0F 01 00'],
  ] as const)(
    'are moved until the machine takes them, if it answers %s and names the range %s',
    async (answer, range) => {
      const machine = Object.assign(new ScriptedFitnessMachine(), { range: [100, 400], outOfRangeResult: answer });
      // The named range goes up to A0 0F, which is 4000, though the machine takes only 100 to 400
      // W. Clamping to it changes nothing, so TargetRange has to find the limits in steps, just as
      // it does without a range.
      if (range) machine.add(Services.FitnessMachine, Characteristics.FitnessMachinePowerRange, { value: range });
      const { trainer, erg } = await controlled(machine);
      trainer.report();
      await pass(0.5);
      const taken = [];
      // From the default of 50 W, the steps led over 60, 72 and 86 to 103. As 86 is remembered as
      // too low, 50 and 54 are refused once and go straight to 86 + 17 = 103. 600 is refused, then
      // 600 - 120 = 480, and 480 - 96 = 384 is taken, which makes three commands.
      for (const watts of [240, 50, 54, 130, 600]) {
        trainer.forgetWrites();
        erg(watts);
        await pass(0.6);
        taken.push(`${trainer.targetWatts} W, ${trainer.commands.length}`);
      }
      // The default target of the connection has shown what is too low.
      expect(taken).toEqual(['240 W, 1', '103 W, 2', '103 W, 2', '130 W, 1', '384 W, 3']);
    },
  );

  test('that fail while the pedals stand are sent again as soon as they turn', async () => {
    const { trainer, device, erg } = await controlled(
      Object.assign(new ScriptedFitnessMachine(), { failsWhileStanding: true }),
    );
    trainer.report({ cadence: 0, speed: 0 });
    await pass(2);
    // No target has been taken so far, but a failure while the pedals stand must not count as a
    // refusal of control.
    expect([trainer.targetWatts, device.refusesControl]).toEqual([null, false]);
    trainer.report();
    erg(220);
    await pass(1);
    trainer.report({ cadence: 0 });
    erg(90);
    await pass(1);
    expect(trainer.targetWatts).toBe(220);
    trainer.report({ cadence: 40 });
    // So short a wait shows that the turning pedals themselves cause the repeat.
    await pass(0.2);
    expect(trainer.targetWatts).toBe(90);
  });

  // The first range lies far above any usual target, so that whatever is tried in those seconds is
  // refused.
  test('that fail for the first seconds of a connection cost neither ERG mode nor the low targets', async () => {
    const { trainer } = await controlled(
      Object.assign(new ScriptedFitnessMachine(), { range: [5000, 6000], outOfRangeResult: '04' }),
    );
    setInterval(() => trainer.report(), 1000);
    await pass(3);
    trainer.range = [60, 4000];
    await pass(10);
    // 50 W is too low for the new range, and the shortest step of 10 leads to 60. Had the refusals
    // of the first seconds been kept as limits, the search would have gone on from a higher value
    // and ended above 60.
    expect(trainer.targetWatts).toBe(60);
  });

  test('wait for a slow answer, and only the newest is sent', async () => {
    const { trainer, erg } = await controlled();
    trainer.answerDelay = 900;
    for (const watts of [100, 110, 120, 130]) erg(watts);
    await pass(2);
    // 100 W, 64, goes out at once and its answer is due for 900 ms. Meanwhile each new target
    // replaces the one that waits, so 110 and 120 are dropped and 130, 82, is sent.
    expect(trainer.commands).toEqual(['05 64 00', '05 82 00']);
  });

  test('are repeated soon when the machine refuses the write, and the newest comes last', async () => {
    const { trainer, erg } = await controlled();
    trainer.spoil('fails', 'fails');
    erg(100);
    await pass(0.5);
    trainer.spoil('fails');
    erg(110);
    erg(120);
    await pass(0.2);
    // A write that fails is not listed, so 64 stands here once although two attempts failed
    // before. 110 W, 6E, was already being written when 120 came, so it is repeated first and 120
    // W, 78, ends the row.
    expect(trainer.commands).toEqual(['05 64 00', '05 6E 00', '05 78 00']);
  });

  test('are repeated a little later when the machine keeps refusing the write, unless there is a newer one', async () => {
    const { trainer, erg } = await controlled();
    trainer.report();
    await pass(0.2);
    trainer.forgetWrites();
    setInterval(() => trainer.report(), 1000);
    // Two failures are made up for at once, as the case above shows, but with three the target has
    // to wait for a later repeat. 110 W arrives before that, so 100 W must not appear. 120 W has
    // no successor and is repeated.
    trainer.spoil('fails', 'fails', 'fails');
    erg(100);
    await pass(0.2);
    erg(110);
    await pass(2.2);
    trainer.spoil('fails', 'fails', 'fails');
    erg(120);
    await pass(2.5);
    expect(trainer.commands).toEqual(['05 6E 00', '05 78 00']);
  });
});

describe('readings', () => {
  test('are gathered from split notifications, and a cut one invents nothing', async () => {
    const { trainer, device } = await controlled();
    // The first part has the speed and 181 half turns, so 90.5, shown as 91. The second has no
    // speed, but 250 W and a heart rate of 8C, which is 140. The third announces a power and
    // breaks off after one of its two bytes, so the 250 W must stay.
    trainer.notify(BIKE_DATA, '04 00 EA 0B B5 00');
    trainer.notify(BIKE_DATA, '41 02 FA 00 8C');
    trainer.notify(BIKE_DATA, '41 00 07');
    expect(device).toMatchObject({ speed: 30.5, cadence: 91, power: 250, heartRate: 140 });
  });

  test('are averages only while nothing better comes', async () => {
    const { trainer, device } = await controlled();
    // Average speed, cadence and power.
    const sendAverages = () => trainer.notify(BIKE_DATA, '8B 00 B8 0B A0 00 C8 00');
    // B8 0B is 3000 hundredths of a km/h, A0 00 is 160 half turns and C8 00 is 200 W.
    sendAverages();
    expect(device).toMatchObject({ power: 200, cadence: 80, speed: 30 });
    trainer.report({ power: 250, cadence: 90, speed: 31 });
    // The averages come last here and still must not replace the momentary values.
    sendAverages();
    expect(device).toMatchObject({ power: 250, cadence: 90, speed: 31 });
    // Six seconds are enough for the momentary values to lapse, after which the averages count
    // again.
    for (let second = 0; second < 6; second++) {
      await pass(1);
      sendAverages();
    }
    expect(device).toMatchObject({ power: 200, cadence: 80, speed: 30 });
  });

  test.each([
    ['cadence', 'cycling power', '40 00 EA 0B FA 00', addCyclingPower],
    ['cadence', 'speed and cadence', '40 00 EA 0B FA 00', addSpeedAndCadence],
    ['power', 'cycling power', '04 00 EA 0B B4 00', addCyclingPower],
  ])('lack the %s until it is taken from the %s service', async (_, _service, data, addService) => {
    const machine = new ScriptedFitnessMachine();
    const report = addService(machine);
    const { device } = await controlled(machine);
    const ride = async (seconds: number) => {
      for (let second = 0; second < seconds; second++) {
        machine.notify(BIKE_DATA, data);
        report({ power: 250, cadence: 90 });
        await pass(1);
      }
    };
    // The other service is tried after ROUND, 5 s of riding. Nine seconds leave time to subscribe
    // to it and to receive its values.
    await ride(9);
    expect(device).toMatchObject({ power: 250, cadence: 90, speed: 30.5 });
    // A trial is settled only after another 6 s, ROUND and AFTERGLOW together. So the links end
    // while it is still open as well as after it, and the missing value has to be back after each
    // of them.
    for (const seconds of [2, 15, 2]) {
      machine.dropOut();
      machine.comeBack();
      await pass(2);
      await ride(seconds);
      expect(device).toMatchObject({ power: 250, cadence: 90, speed: 30.5 });
    }
  });

  // Turns of 3 s are too short to start a trial, while 6 to 8 s start one that the rest interrupts
  // before it is settled. Such a rest looks like a machine that the new subscriptions have
  // silenced. If it were taken for that for good, the cadence would be missing at the end.
  test.each([
    ['Roadrunner', [3, 7], 30, 'a last 0'],
    ['Roadrunner', [3], 30, 'nothing'],
    ['Roadrunner', [6], 30, 'nothing'],
    ['Roadrunner', [6], 18, 'nothing'],
    ['Roadrunner', [8], 30, 'nothing'],
    ['KICKR', [8], 30, 'nothing'],
  ])(
    'of a %s gain the cadence elsewhere also after %j s and rests of %d s that bring %s',
    async (name, turns, rest, sent) => {
      const machine = new ScriptedFitnessMachine(name);
      const report = addCyclingPower(machine);
      const { device } = await controlled(machine);
      const ride = async (seconds: number) => {
        for (let second = 0; second < seconds; second++) {
          machine.notify(BIKE_DATA, '40 00 EA 0B FA 00');
          report({ power: 250, cadence: 90 });
          await pass(1);
        }
      };
      for (const seconds of turns) {
        await ride(seconds);
        if (sent === 'a last 0') machine.notify(BIKE_DATA, '40 00 00 00 00 00');
        await pass(rest);
      }
      await ride(9);
      expect(device).toMatchObject({ power: 250, cadence: 90, speed: 30.5 });
    },
  );

  test('go on after each short turn of the pedals, though the machine bears no other subscription', async () => {
    const machine = Object.assign(new ScriptedFitnessMachine(), { notifiesOnlyFor: Services.FitnessMachine });
    addCyclingPower(machine);
    const { device } = await controlled(machine);
    for (let second = 0; second < 90; second++) {
      // The pedals turn for 3 s in every 30. The zeros in between set the count in SupplementTrial
      // back, so the turns never add up to the 5 s of ROUND. A trial would silence this machine
      // and cost it a connection.
      const isTurning = second % 30 < 3;
      machine.notify(BIKE_DATA, isTurning ? '40 00 EA 0B FA 00' : '40 00 00 00 00 00');
      await pass(1);
      expect(device.power).toBe(isTurning ? 250 : 0);
    }
    expect(machine.connections).toBe(1);
  });

  test('end with the turns of the pedals, but not the link, if no other service has the cadence', async () => {
    const machine = new ScriptedFitnessMachine();
    machine.add(Services.BatteryService, Characteristics.BatteryLevel, { value: [85] });
    const { device } = await controlled(machine);
    for (let second = 0; second < 6; second++) {
      machine.notify(BIKE_DATA, '40 00 EA 0B FA 00');
      await pass(1);
    }
    await pass(8);
    // The battery level is not among the SUPPLEMENTS, so no service here can add the cadence. The
    // power lapses after the last report, but this silence is a rest and no reason to replace the
    // link.
    expect([device.power, machine.connections]).toEqual([null, 1]);
  });

  test.each([
    [0, 0],
    [30, 0],
    [700, 0],
    [30, 1],
    [200, 20],
  ])(
    'come back without the cadence if the machine falls silent as it is asked for (%d ms a step, %d s off the air)',
    async (latency, absence) => {
      const habits = { latency, notifiesOnlyFor: Services.FitnessMachine };
      const machine: ScriptedFitnessMachine = Object.assign(new ScriptedFitnessMachine(), habits);
      const reportOnOtherService = addCyclingPower(machine);
      addSpeedAndCadence(machine);
      const pairing = (await mountWithBluetooth(mount)).pair(machine);
      await pass(12);
      const device = await pairing;
      const report = () => machine.notify(BIKE_DATA, '40 00 EA 0B FA 00');
      report();
      // So one report comes between the request for the other services and the first subscription to them.
      await pass(0.015);
      setInterval(report, 1000);
      // Longer than ROUND, so that the other services are asked for and the machine falls silent.
      await pass(7);
      // The other service may still send something before it falls silent too.
      machine.notifiesOnlyFor = null;
      reportOnOtherService({ power: 0 });
      machine.notifiesOnlyFor = Services.FitnessMachine;
      if (absence > 0) machine.dropOut();
      await pass(absence);
      machine.comeBack();
      await pass(45);
      const { connections } = machine;
      // The trust begins at 4, and a machine that speaks at once without the supplements loses 2
      // of it. Two failed trials therefore settle the matter, with one new link after each, which
      // makes three. If the machine drops out during the first trial, that trial goes on over the
      // next link and costs one more.
      expect([device.power, connections]).toEqual([250, absence > 0 ? 4 : 3]);
      await pass(100);
      // Once settled, no further trial may interrupt the readings.
      expect([device.power, machine.connections]).toEqual([250, connections]);
    },
  );

  // Both times are shorter than the 6 s after which a trial counts as passed, so bearing the other
  // service for that long must not settle it.
  test.each([2, 5])(
    'come back for good if the machine falls silent %d s after it bears another service',
    async (borne) => {
      const machine = new ScriptedFitnessMachine();
      const reportOnOtherService = addCyclingPower(machine);
      const { device } = await controlled(machine);
      for (let second = 0, beside = 0; second < 120; second++) {
        // The count begins again with each subscription, so the machine falls silent in a second
        // trial just as in the first.
        beside = machine.isSubscribed(Characteristics.CyclingPowerMeasurement) ? beside + 1 : 0;
        machine.notifiesOnlyFor = beside > borne ? Services.FitnessMachine : null;
        machine.notify(BIKE_DATA, '40 00 EA 0B FA 00');
        reportOnOtherService({ power: 250 });
        await pass(1);
      }
      expect([device.power, machine.connections]).toEqual([250, 3]);
    },
  );

  test('may all come from another service once that is subscribed to', async () => {
    const machine = new ScriptedFitnessMachine();
    const reportOnOtherService = addCyclingPower(machine);
    const { device } = await controlled(machine);
    for (let second = 0; second < 60; second++) {
      // The machine's own data stops with the subscription, as it does when a machine is silenced.
      // The difference is that the other service goes on supplying both values, so they must not
      // be lost.
      if (!machine.isSubscribed(Characteristics.CyclingPowerMeasurement))
        machine.notify(BIKE_DATA, '40 00 EA 0B FA 00');
      reportOnOtherService({ power: 250, cadence: 90 });
      await pass(1);
    }
    expect(device).toMatchObject({ power: 250, cadence: 90 });
  });

  test('lapse one by one, whatever else the trainer goes on sending', async () => {
    const machine = new ScriptedFitnessMachine();
    const reportOnOtherService = addCyclingPower(machine);
    const { trainer, device, erg } = await controlled(machine);
    trainer.report({ power: 200 });
    for (let second = 0; second < 6; second++) {
      // Only the speed is still sent, so only the speed may remain. Neither the 123 W of the other
      // service nor the answers to the changing targets may keep up a power that the machine no
      // longer sends.
      trainer.notify(BIKE_DATA, '00 00 EA 0B');
      reportOnOtherService({ power: 123 });
      erg(200 + second);
      await pass(1);
    }
    expect(device).toMatchObject({ power: null, cadence: null, speed: 30.5 });
  });

  // The first half of the bytes says what is measured, with 04 in the second byte for the heart
  // rate. The second half says which targets are taken, with 08 for the power. A machine without
  // any target counts as a power sensor and not as a trainer.
  test.each([
    ['00 04 00 00  00 00 00 00', { sensorType: SensorType.Power, supportedTrainerModes: [], supportsHeartRate: true }],
    ['00 00 00 00  08 00 00 00', { supportedTrainerModes: [TrainerMode.Erg], supportsSpindownCalibration: false }],
  ])('the features %s tell what the machine can do', async (features, expected) => {
    const { device } = await controlled(new ScriptedFitnessMachine(null, features));
    expect(device).toMatchObject(expected);
  });
});

describe('a spindown', () => {
  async function spinning(answer?: string) {
    const rig = await controlled();
    if (answer) rig.trainer.spindownAnswer = answer;
    await rig.device.requestCalibration();
    // A spindown is already underway, so this request has to return without a second 13 01.
    await rig.device.requestCalibration();
    await pass(0.2);
    return rig;
  }

  // Speeds come in hundredths of a km/h, the low one first. A low speed of 10 or exactly 16 is not
  // above HIGHEST_END_SPEED, so the high one, 30, is used, while 25 is above it and counts. Zeros
  // leave the default of 32. After the refusal, 04, the spindown stays underway but is not ready.
  test.each([
    ['01 E8 03 B8 0B', true, 30],
    ['01 C4 09 B8 0B', true, 25],
    ['01 40 06 B8 0B', true, 30],
    ['01 00 00 00 00', true, 32],
    ['04', false, 32],
  ])('answered with %s is ready: %s, at %d km/h', async (answer, isCalibrationReady, spindownCalibrationReadySpeed) => {
    const { trainer, device } = await spinning(answer);
    expect(trainer.commands).toEqual(['13 01']);
    expect(device).toMatchObject({ isCalibrating: true, isCalibrationReady, spindownCalibrationReadySpeed });
  });

  // D4 30 is 12500 milliseconds, so 12.5 s. A success without a time is still a success.
  test.each([
    ['14 02 D4 30', { successful: true, data: { time: 12.5, timestamp: expect.any(Number) } }],
    ['14 02', { successful: true, data: { time: undefined, timestamp: expect.any(Number) } }],
    ['14 03', { successful: false }],
  ])('ends with the status %s, and the trainer gets its target back', async (status, result) => {
    const { trainer, device } = await spinning();
    // A status that is neither success nor error must not end the spindown.
    trainer.sendStatus('14 04');
    expect(device.isCalibrating).toBe(true);
    trainer.sendStatus(status);
    await pass(0.2);
    expect(device.spindownCalibrationResult).toEqual(result);
    expect(trainer.commands).toEqual(['13 01', '05 32 00']);
  });

  test('is not disturbed by a target that the machine refuses as it begins', async () => {
    const machine = Object.assign(new ScriptedFitnessMachine(), { range: [60, 600] });
    machine.add(Services.FitnessMachine, Characteristics.FitnessMachinePowerRange, { value: '3C 00 58 02 01 00' });
    const { trainer, device, erg } = await controlled(machine);
    // The refusal of 45 W, 2D, arrives only after the spindown has been asked for. Normally 60 W
    // would be sent next, but here that would break into the spindown, so 13 01 has to be the last
    // command.
    trainer.answerDelay = 500;
    erg(45);
    await pass(0.2);
    void device.requestCalibration();
    await pass(5);
    expect(trainer.commands).toEqual(['05 2D 00', '13 01']);
  });

  test('that is asked for right after the connection gets control first, and nothing afterwards', async () => {
    const trainer = new ScriptedFitnessMachine();
    const device = await (await mountWithBluetooth(mount)).pair(trainer);
    void device.requestCalibration();
    await pass(10);
    expect(device.isCalibrationReady).toBe(true);
    // Control and start still come first, but the default target, which otherwise follows them, is
    // held back.
    expect(trainer.commands).toEqual(['00', '07', '13 01']);
  });

  test('is cancelled once', async () => {
    const { trainer, device } = await spinning();
    // The first call clears isUnderway before it writes, so the second finds nothing to cancel.
    // Time has to pass alongside, for the calls to finish.
    await Promise.all([device.cancelCalibration(), device.cancelCalibration(), pass(0.3)]);
    expect(trainer.commands.filter((command) => command.startsWith('13'))).toEqual(['13 01', '13 02']);
    expect(device).toMatchObject({ isCalibrating: false, spindownCalibrationResult: null });
  });

  test('fails when the trainer drops out', async () => {
    const { trainer, device } = await spinning();
    trainer.dropOut();
    // Checked without a wait, because the loss of the link has to end the spindown at once. Unlike
    // a cancelled one, it leaves a failed result.
    expect(device).toMatchObject({ isCalibrating: false, spindownCalibrationResult: { successful: false } });
  });
});
