/*
 * Runs the behaviours of the makers' trainers against scripted ones, through the mounted
 * application. A test builds a trainer, hands it to paired, lets time pass with ride while the
 * trainer reports, and then compares the readings of the device or the bytes that the trainer has
 * received. Four groups cover which behaviours a trainer gets, its readings, its commands and its
 * spindown. Time moves on through pass, so the order of report, pass and expectation matters, and
 * forgetWrites sets the point from which commands are counted.
 */
import { SensorType, StandardLevel, TrainerMode } from '@app/core/enumerations';
import { ScriptedSmartControl, ScriptedZeZido } from '@testing/bluetooth/kineticTrainers';
import {
  ScriptedEliteTrainer,
  ScriptedPowerBeam,
  ScriptedTacxTrainer,
  type ScriptedTrainer,
  ScriptedWahooTrainer,
} from '@testing/bluetooth/makersTrainers';
import { expectSoundReadingsUnderNoise } from '@testing/bluetooth/noise';
import { mountWithBluetooth } from '@testing/bluetooth/ScriptedBluetooth';
import { addCyclingPower, addSpeedAndCadence, type Riding } from '@testing/bluetooth/standardDevices';
import { pass, ridersForFile } from '@testing/controlledRides';
import { configure } from 'mobx';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { TrainerModeCommand } from '../model/trainerModes';
import { Characteristics } from './gatt/characteristics';
import { Services } from './gatt/services';

// MobX then warns of an observable that is changed outside an action, even if nothing observes it.
configure({ enforceActions: 'always' });
const { mount } = ridersForFile();

/** That is 30.31 km/h with the rider's wheel of 2105 mm, and 30.18 km/h where the trainer assumes 2096 mm. */
const RIDING: Riding = { power: 230, cadence: 90, wheelRpm: 240 };
const erg = (targetWatts: number): TrainerModeCommand => ({ mode: TrainerMode.Erg, targetWatts });
const resistance = (scale: number): TrainerModeCommand => ({ mode: TrainerMode.Resistance, scale });
const standard = (level: StandardLevel): TrainerModeCommand => ({ mode: TrainerMode.Standard, level });

const kickr = (name?: string) => new ScriptedWahooTrainer(name);
const oneUp = () => new ScriptedWahooTrainer('1UPUSA 77');
const tacx = (name?: string) => new ScriptedTacxTrainer(name);
const elite = (name?: string) => new ScriptedEliteTrainer(name);
/**
 * Also used with the names Magnus and PowerBeam 5: the scripted class stays the same, and the name
 * alone makes the application choose another behaviour.
 */
const hammer = (name?: string) => Object.assign(new ScriptedPowerBeam(name), { reportNumber: 7 });
const zeZido = () => new ScriptedZeZido();
const smartControl = () => new ScriptedSmartControl();

/**
 * Mounts the application and pairs the one trainer. Readings are checked on the device, while
 * trainer modes are set on its composite device.
 */
async function paired<Trainer extends ScriptedTrainer>(trainer: Trainer) {
  const rig = await mountWithBluetooth(mount);
  const device = await rig.pair(trainer);

  /** The trainer reports four times a second. */
  async function ride(seconds: number, riding = RIDING): Promise<void> {
    // The report comes before the pause, so when ride returns, the last report is a quarter of a
    // second old. A ride of 0.25 seconds is a single report.
    for (let quarter = 0; quarter < 4 * seconds; quarter++) {
      trainer.report(riding);
      await pass(0.25);
    }
  }
  async function reconnect(): Promise<void> {
    trainer.dropOut();
    await pass(3);
    expect(device).toMatchObject({ power: null, cadence: null, speed: null });
    // The writes are forgotten before the trainer comes back, so that commands afterwards holds
    // just what the new connection has sent.
    trainer.forgetWrites();
    trainer.comeBack();
    while (!trainer.isConnected) await pass(0.25);
    // This quarter of a second is what the new connection gets to write its first commands before
    // a test looks at them.
    await pass(0.25);
  }
  return { ...rig, trainer, device, composite: device.compositeDevice, ride, reconnect };
}

describe('recognition', () => {
  const withFitnessMachine = (trainer: ScriptedTrainer) =>
    trainer.add(Services.FitnessMachine, Characteristics.FitnessMachineIndoorBikeData, { notifies: true });
  const withStandardServices = (trainer: ScriptedTrainer) => {
    addCyclingPower(trainer);
    addSpeedAndCadence(trainer);
    return trainer;
  };

  // The last column lists the behaviours in the order in which the composite device holds them, so
  // a change of order fails as well. The rows also fix how names are matched: KiCkR passes in
  // mixed case and Kick does not, while ku and KU lead to different behaviours. A fitness machine
  // service replaces the Tacx behaviour, joins those of a KICKR and a Magnus, and is passed over
  // on a Hammer.
  test.each<[string, () => ScriptedTrainer, string]>([
    ['a KICKR', () => withFitnessMachine(kickr('Wahoo KiCkR 9')), 'WahooKickr FitnessMachine CyclingPower'],
    ['rollers', () => kickr('e-MOTION 3'), 'Emotion CyclingPower'],
    ['a 1Up', oneUp, 'OneUpUsa CyclingPower'],
    ['an unknown name', () => kickr('Kick 3'), 'CyclingPower'],
    ['a Tacx', tacx, 'Tacx SpeedCadence'],
    ['a renamed Tacx', () => tacx('Cellar'), 'Tacx SpeedCadence'],
    ['a Tacx that is a fitness machine', () => withFitnessMachine(tacx()), 'FitnessMachine'],
    ['an Elite', () => elite('ku'), 'Elite CyclingPower SpeedCadence'],
    ['a Kura', () => elite('KU'), 'EliteKura CyclingPower SpeedCadence'],
    ['a Hammer that is a fitness machine', () => withFitnessMachine(hammer()), 'CycleOpsHammer CyclingPower'],
    [
      'a Magnus that is one',
      () => withFitnessMachine(hammer('Magnus')),
      'FitnessMachine CycleOpsMagnusBeamPro CyclingPower',
    ],
    ['a nameless PowerBeam', () => new ScriptedPowerBeam(null), 'PowerBeamPro CyclingPower'],
    ['a ZeZido', zeZido, 'ZeZidoTwo'],
    ['a Smart Control with standard services', () => withStandardServices(smartControl()), 'SmartControl'],
  ])('%s', async (_what, make, behaviors) => {
    const { composite } = await paired(make());
    expect(composite.bleBehaviors.map(({ name }) => name?.replace('BLEBehavior', '')).join(' ')).toBe(behaviors);
  });

  // Just the listed traits are compared; others may differ without failing the test.
  test.each<[string, () => ScriptedTrainer, object]>([
    [
      'KICKR BIKE 1',
      () => kickr('KICKR BIKE 1'),
      { supportedTrainerModes: [TrainerMode.Erg, TrainerMode.Standard], supportsSpindownCalibration: false },
    ],
    ['KICKR BIKE', () => kickr('KICKR BIKE'), { supportsSpindownCalibration: true }],
    [
      'Tacx NEO 2T',
      () => tacx('Tacx NEO 2T'),
      { defaultTestMode: { Scale: 0.6 }, trainerTimeOffset: 0, supportsSpindownCalibration: false },
    ],
    ['Tacx Neo Smart', () => tacx('Tacx Neo Smart'), { defaultTestMode: { Scale: 0.15 } }],
    ['Tacx Flux S', tacx, { defaultTestMode: { Scale: 0.2 }, trainerTimeOffset: 2, spindownCalibrationReadySpeed: 32 }],
    ['DR', () => elite('DR'), { defaultTestMode: { Scale: 0.1 } }],
    ['KU', () => elite('KU'), { sensorType: SensorType.Power, isTrainer: false, supportedTrainerModes: [] }],
  ])('the name %s tells what the trainer can do', async (_name, make, traits) => {
    expect((await paired(make())).composite).toMatchObject(traits);
  });
});

describe('readings', () => {
  // The numbers are power, cadence and speed, and null stands for a reading that the trainer does
  // not give. The ZeZido differs from the ridden 230 W and 90 rpm because both are computed:
  // 0.8652 * 90 + 5.2617 is 83, and its power model gives 226 W at 30 km/h.
  test.each<[string, () => ScriptedTrainer, number, number | null, number | null]>([
    ['KICKR', kickr, 230, 90, 30],
    ['E-Motion', () => kickr('E-Motion'), 230, null, 30.18],
    ['1Up', oneUp, 230, 90, 30.31],
    ['Tacx', tacx, 230, 90, 30.18],
    ['Elite', elite, 230, 90, 30.31],
    ['Elite with a small roller', () => elite('TM'), 230, 90, 1.72],
    ['Kura', () => elite('KU'), 230, 90, 8.84],
    ['Hammer', hammer, 230, 90, 30.31],
    ['PowerBeam', () => hammer('PowerBeam 5'), 230, null, 30.31],
    ['ZeZido', zeZido, 226, 83, 30],
    ['Smart Control', smartControl, 230, 90, 30.18],
  ])(
    '%s reports, and has nothing from before a drop-out to report after it',
    async (_make, make, power, cadence, speed) => {
      const { device, ride, reconnect } = await paired(make());
      await ride(2);
      expect(device).toMatchObject({ power, cadence, speed });
      await reconnect();
      // The trainer is connected again but has not reported yet, so a value here could only be
      // left over from the earlier connection.
      expect(device).toMatchObject({ isConnected: true, power: null, cadence: null, speed: null });
      await ride(2);
      expect(device).toMatchObject({ power, cadence, speed });
    },
  );

  // The wheel revolutions say 120 rpm, which is 15.16 km/h with 2105 mm, while the trainer's own
  // pages say 30.18. The rows show which source wins while both arrive, and whether the pages take
  // over once the revolutions stop: they do for the Flux S, but the Neo stays at 15.16.
  test.each([
    ['Tacx Neo', 15.16, 15.16],
    ['Tacx Flux-2 7', 30.18, 30.18],
    ['Tacx Flux S 7', 15.16, 30.18],
  ])('%s reads %d km/h while both of its speeds arrive, then %d', async (name, both, pagesOnly) => {
    const { trainer, device, ride } = await paired(tacx(name));
    // Each turn sends the revolutions once and then two reports of the other kind, half a second
    // in all.
    for (let turn = 0; turn < 3; turn++) {
      trainer.reportRevolutions({ wheelRpm: 120 });
      await ride(0.5);
    }
    expect(device.speed).toBe(both);
    await ride(1.5);
    expect(device.speed).toBe(pagesOnly);
  });

  // In each of the eight seconds one report is complete and three carry power alone. Cadence and
  // speed have to outlast those gaps, but not the six seconds without them at the end.
  test('a KICKR keeps cadence and speed while some of its notifications lack them, and no longer', async () => {
    const { device, ride } = await paired(kickr());
    await ride(1);
    for (let second = 0; second < 8; second++) {
      await ride(0.25);
      await ride(0.75, { power: 231 });
      expect(device).toMatchObject({ power: 231, cadence: 90, speed: 30 });
    }
    await ride(6, { power: 232 });
    expect(device).toMatchObject({ power: 232, cadence: null, speed: null });
  });

  // Both standard services report a cadence of 0 here while the trainer's pages say 90, so a
  // behaviour that preferred the crank counter would fail.
  test('a Tacx Neo 2T, whose crank counter stands still for seconds, gives the cadence of its own pages', async () => {
    const trainer = tacx('Tacx Neo 2T 18541');
    const reportPower = addCyclingPower(trainer);
    const { device, ride } = await paired(trainer);
    await ride(1);
    for (let second = 0; second < 8; second++) {
      trainer.reportRevolutions({ cadence: 0, wheelRpm: 240 });
      reportPower({ power: 230, cadence: 0 });
      await ride(1);
      expect(device).toMatchObject({ power: 230, cadence: 90 });
    }
  });

  // The device is looked up again by its id after the pause, and the power must come from the one
  // second of riding that follows.
  test('a Tacx is back at once when the application wakes', async () => {
    const { devices, device, ride } = await paired(tacx());
    await devices.service.suspend();
    await devices.service.resume();
    await pass(2);
    await ride(1);
    expect(devices.model.getDevice(device.id)).toMatchObject({ isConnected: true, power: RIDING.power });
  });

  // The last byte of an intact message is the XOR of those before it. For the first message that
  // would be 6B, not 00, and the second one ends after ten bytes.
  test('a Tacx message that is cut or damaged neither changes the power nor keeps it alive', async () => {
    const { trainer, device, ride } = await paired(tacx());
    await ride(1);
    for (let second = 0; second < 6; second++) {
      trainer.notify(Characteristics.TacxNotifyRx, 'A4 09 4E 05 19 00 5A 00 00 FF 01 30 00');
      trainer.notify(Characteristics.TacxNotifyRx, 'A4 09 4E 05 19 00 5A 00 00 FF');
      // The last good report is 0.25 seconds old at the first check and 4.25 at the fifth, where
      // the power still stands. At the sixth it is 5.25 seconds old and has lapsed, which shows
      // that the bad messages have not renewed it.
      expect(device.power).toBe(second < 5 ? 230 : null);
      await pass(1);
    }
  });

  // The samples are well-formed messages of each make, from which the noise is made.
  test.each<[string, () => ScriptedTrainer, string[]]>([
    [
      'KICKR',
      () => kickr().addClimb(),
      ['30 00 E6 00 01 00 00 00 00 02 01 00 00 04', '01 49 01', '02 5A 10 27 00 00 01 00'],
    ],
    ['1Up', oneUp, ['30 00 E6 00 01 00 00 00 00 02 01 00 00 04']],
    ['Tacx', tacx, ['A4 09 4E 05 19 00 5A 00 00 FE 0F 30 64', 'A4 09 4E 05 10 19 00 00 FE FF FF 30 21']],
    ['Elite', elite, ['03 01 00 00 00 00 02 01 00 00 04']],
    ['Hammer', hammer, ['01 00 05 10 00 00 00 00 00 00', '01 00 09 10 B8 0B 00 00 00 05']],
    ['ZeZido', zeZido, ['40 65 0A 13 0A 07 36 16 19 14 F5 1A 14 3E 8E 4A 6B 17 22 0F']],
    ['Smart Control', smartControl, ['93 8E 0A 17 00 11 22 33 44 55 66 77 88 99 AA BB CC 00']],
  ])(
    'noise from the %s raises nothing and gives no unsound reading, also during a spindown',
    async (_make, make, samples) => {
      const { app, trainer, device, ride } = await paired(make());
      // Errors on the console are collected instead of printed, and the spy is removed even if an
      // expectation fails. Further down, a call counts if one of its arguments is an Error object.
      const complaints = vi.spyOn(console, 'error').mockImplementation(() => {});
      onTestFinished(() => complaints.mockRestore());
      // The noise has to arrive while a calibration is under way, so the request comes before the
      // ride.
      await device.requestCalibration();
      await ride(3);
      expectSoundReadingsUnderNoise(trainer, device, samples);
      await pass(1);
      expect(app.logs.filter((line) => line.includes('failed'))).toEqual([]);
      expect(complaints.mock.calls.filter((call) => call.some((part) => part instanceof Error))).toEqual([]);
    },
  );
});

describe('commands', () => {
  const fec = (rest: string) => `A4 09 4F 05 ${rest}`;

  // The target is the last command of a row, with its low byte first where it takes two: 32 00 is
  // 50 W, and 3C 00 is 60 W. A ZeZido has no trainer modes and so receives nothing.
  test.each<[string, () => ScriptedTrainer, string[]]>([
    ['KICKR', kickr, ['20 EE FC', '42 32 00']],
    ['KICKR that never answers', () => Object.assign(kickr(), { answers: false }), ['20 EE FC', '42 32 00']],
    ['1Up', oneUp, ['20 EE FC', '42 3C 00']],
    ['Elite', elite, ['00 32 00']],
    ['Hammer', hammer, ['00 10 01 3C 00 00 00 00 00 00']],
    ['ZeZido', zeZido, []],
  ])('the %s is given its target at once on every connection', async (_make, make, commands) => {
    const { trainer, ride, reconnect } = await paired(make());
    await ride(1);
    expect(trainer.commands).toEqual(commands);
    await reconnect();
    expect(trainer.commands).toEqual(commands);
  });

  // Null means that nothing is sent. The rows fix how each make treats odd values. A KICKR rounds
  // 249.6 to 250 (FA 00) and refuses 65,536, which does not fit into two bytes. A Hammer cuts
  // 300.7 down to 300 (2C 01), and a Smart Control cuts 250.7 down to 250. An Elite stops at 4000
  // W (A0 0F). The Tacx counts in quarter watts, so 200 W become 800 (20 03). The resistance of a
  // KICKR runs backwards, from 3FFF at 0 to 0000 at 1.
  test.each<[string, () => ScriptedTrainer, [TrainerModeCommand, string | null][]]>([
    [
      'KICKR',
      kickr,
      [
        [erg(250), '42 FA 00'],
        [erg(249.6), '42 FA 00'],
        [erg(-5), '42 00 00'],
        [erg(65_535), '42 FF FF'],
        [erg(65_536), null],
        [resistance(0), '40 FF 3F'],
        [resistance(0.5), '40 FF 1F'],
        [resistance(1), '40 00 00'],
        [resistance(1.01), null],
        [standard(StandardLevel.Nine), '41 09'],
      ],
    ],
    [
      'Tacx',
      tacx,
      [
        [erg(200), fec('31 FF FF FF FF FF 20 03 0A')],
        [erg(-50), fec('31 FF FF FF FF FF 00 00 29')],
        [resistance(0.5), fec('30 FF FF FF FF FF FF 64 B3')],
        [standard(StandardLevel.Three), null],
      ],
    ],
    [
      'Elite',
      elite,
      [
        [erg(250), '00 FA 00'],
        [erg(5000), '00 A0 0F'],
        [erg(-5), '00 00 00'],
        [resistance(0.5), '01 64'],
      ],
    ],
    [
      'Hammer',
      hammer,
      [
        [resistance(0.5), null],
        [erg(300.7), '00 10 01 2C 01 00 00 00 00 00'],
        [erg(-5), '00 10 01 00 00 00 00 00 00 00'],
        [standard(StandardLevel.Three), '00 10 02 70 17 1E 00 00 00 00'],
      ],
    ],
    [
      'Smart Control',
      smartControl,
      [
        [erg(250), '93 8E 0A 17 00'],
        [erg(250.7), '93 8E 0A 17 00'],
        [resistance(0.5), '93 8C 69 D7 00'],
      ],
    ],
  ])('the %s receives the exact bytes', async (_make, make, cases) => {
    const { trainer, composite, ride } = await paired(make());
    await ride(1);
    for (const [command, bytes] of cases) {
      trainer.forgetWrites();
      composite.setTrainerMode(command);
      // A Hammer takes a target every three seconds. The application's own may follow meanwhile.
      await ride(trainer instanceof ScriptedPowerBeam ? 3.25 : 0.25);
      // The command is put on both sides so that a failure names the case. Just the first write
      // counts, as others may follow during the ride.
      expect({ command, sent: trainer.commands.slice(0, 1) }).toEqual({ command, sent: bytes ? [bytes] : [] });
    }
  });

  // The 300 is set two seconds after the 100, and the check comes three seconds after the 300. The
  // 101 in between may be skipped, as just the final target is compared.
  test('a Hammer, which ignores a target that comes too soon, gets the newest one within three seconds', async () => {
    const { trainer, composite, ride } = await paired(hammer());
    await ride(1);
    for (const watts of [100, 101, 300]) {
      composite.setTrainerMode(erg(watts));
      await ride(1);
    }
    await ride(2);
    expect(trainer.targetWatts).toBe(300);
  });

  // The ride of one second also brings four reports, so a behaviour may repeat a failed write on
  // its own or when the next message arrives.
  test.each([kickr, tacx, elite, hammer, smartControl])(
    'that fail twice reach the trainer within a second or with its next message, not with the next refresh (%#)',
    async (make) => {
      const { trainer, composite, ride } = await paired<ScriptedTrainer>(make());
      await ride(4);
      trainer.spoil('fails', 'fails');
      composite.setTrainerMode(erg(200));
      await ride(1);
      expect(trainer.targetWatts).toBe(200);
    },
  );

  // 64 is 100 W and C8 is 200 W. The 100 fails while the 200 is already waiting, and repeating it
  // would put the older target back on the trainer.
  test('that fail are not repeated after a newer one', async () => {
    const { trainer, composite, ride } = await paired(elite());
    await ride(1);
    trainer.forgetWrites();
    trainer.latency = 300;
    trainer.spoil('fails');
    composite.setTrainerMode(erg(100));
    composite.setTrainerMode(erg(200));
    await ride(2);
    expect(trainer.commands).toEqual(['00 64 00', '00 C8 00']);
  });

  // The tilt is sent in hundredths with the low byte first: 5.5 becomes 550, or 26 02, and -1
  // becomes -100, or 9C FF.
  test('a KICKR tilts by the grade', async () => {
    const { trainer, composite } = await paired(kickr().addClimb());
    composite.setTargetTilt(5.5);
    composite.setTargetTilt(-1);
    await pass(0);
    expect(trainer.writesTo(Characteristics.WahooAdvancedFitnessMachineControlPoint).slice(-2)).toEqual([
      '66 26 02',
      '66 9C FF',
    ]);
  });

  // Three hundred targets are given without a pause, and then the connection drops. None of them
  // may be sent later: the new connection carries a single command, the 50 W that the application
  // wants by then.
  test('a Tacx is told the weight first, and after a drop-out only the target of that moment', async () => {
    const { trainer, device, composite, ride, reconnect } = await paired(tacx());
    await ride(1);
    expect(trainer.commands[0]).toBe(fec('37 4C 1D FF 8F 0C 46 00 BB'));
    for (let watts = 100; watts < 400; watts++) composite.setTrainerMode(erg(watts));
    await device.requestCalibration();
    trainer.dropOut();
    await device.cancelCalibration();
    await reconnect();
    await ride(1);
    expect([trainer.commands.length, trainer.targetWatts]).toEqual([1, 50]);
  });
});

describe('a spindown', () => {
  // The argument is how long the spindown took; 0 makes the trainer report a failure.
  type Calibrating = ScriptedTrainer & { endSpindown(milliseconds: number): void };
  const HEADLESS = '00 10 00 00 00 00 00 00 00 00';
  const ROLL_DOWN = '00 10 05 00 00 00 00 00 00 00';
  // Each row ends with the commands that a request for a spindown must send, in order. The Smart
  // Control has to stay last, because the test of failures leaves out the last row, and the Tacx
  // is left out elsewhere by its exact name. In the ZeZido's command, two bytes picked from the
  // System ID come before 03, which starts the calibration.
  const MAKES: [string, () => Calibrating, string[]][] = [
    ['KICKR', kickr, ['41 03', '49']],
    ['1Up', oneUp, ['41 03', '49']],
    ['Tacx', tacx, ['A4 09 4F 05 01 C0 00 00 00 00 00 00 26']],
    ['Hammer', hammer, [HEADLESS, '00 10 04 00 00 00 00 00 00 00', ROLL_DOWN]],
    ['PowerBeam', () => hammer('PowerBeam 5'), [HEADLESS, ROLL_DOWN]],
    ['ZeZido', zeZido, ['21 65 03']],
    ['Smart Control', smartControl, ['90 FD 2C 00']],
  ];

  /** Begins a spindown as the calibration panel does, and rides until the trainer waits for the coasting. */
  async function begin({ trainer, device, ride }: Awaited<ReturnType<typeof paired<Calibrating>>>) {
    await ride(1);
    trainer.forgetWrites();
    await device.requestCalibration();
    await ride(3);
    expect(device).toMatchObject({ isCalibrating: true, isCalibrationReady: true });
    // The Hammer and the PowerBeam send the roll-down command once the warm-up is over. The empty
    // pass lets that write go out before the commands are compared.
    if (trainer instanceof ScriptedPowerBeam) trainer.endWarmUp();
    await pass(0);
  }

  test.each(MAKES)(
    'of the %s succeeds, also after a reconnection, and the target returns',
    async (_make, make, commands) => {
      const rig = await paired(make());
      const { trainer, device, ride, reconnect } = rig;
      await ride(1);
      const { targetWatts } = trainer;
      // The two times differ, so the second round cannot pass on the result of the first. Both lie
      // between 1.5 and 2 seconds, the range in which a ZeZido takes a spindown as valid for its
      // standard flywheel.
      for (const time of [1.625, 1.875]) {
        await begin(rig);
        expect(trainer.commands).toEqual(commands);
        trainer.endSpindown(time * 1000);
        // The timestamp can be compared exactly because no time passes between the end of the
        // spindown and this line.
        expect(device.spindownCalibrationResult).toMatchObject({
          successful: true,
          data: { time, timestamp: Date.now() },
        });
        await device.cancelCalibration();
        await ride(10);
        expect([device.isCalibrating, trainer.targetWatts]).toEqual([false, targetWatts]);
        await reconnect();
      }
    },
  );

  // A Smart Control has no way to report a failure.
  test.each(MAKES.slice(0, -1))(
    'of the %s fails when the trainer says so, also after a reconnection',
    async (_make, make) => {
      const rig = await paired(make());
      for (let connection = 0; connection < 2; connection++) {
        await begin(rig);
        const earlier = rig.device.spindownCalibrationResult;
        // For a ZeZido, 0 seconds lie below the shortest plausible spindown of 1.5, which makes
        // the result TooFast.
        rig.trainer.endSpindown(0);
        expect(rig.device.spindownCalibrationResult).toMatchObject({ successful: false });
        // In the second round the result of the first is a failure too, so only a new object
        // proves that this one was reported.
        expect(rig.device.spindownCalibrationResult).not.toBe(earlier);
        await rig.device.cancelCalibration();
        await rig.reconnect();
      }
    },
  );

  // A Tacx stays in its spindown until the panel cancels that.
  test.each(MAKES.filter(([make]) => make !== 'Tacx'))(
    'of the %s ends without success at a drop-out',
    async (_make, make) => {
      const rig = await paired(make());
      await begin(rig);
      await rig.reconnect();
      expect(rig.device.isCalibrating).toBe(false);
      // Either no result at all or a failed one will do here; the optional chaining lets null
      // pass.
      expect(rig.device.spindownCalibrationResult?.successful).not.toBe(true);
    },
  );

  // The cancel is called before the request has been awaited. The eleven seconds that follow give
  // a delayed step time to show itself, such as the roll-down of a Hammer, which must not be sent
  // any more.
  test.each(MAKES)('of the %s that is cancelled at once leaves the trainer to the workout', async (_make, make) => {
    const { trainer, device, ride } = await paired(make());
    await ride(1);
    const { targetWatts } = trainer;
    await Promise.all([device.requestCalibration(), device.cancelCalibration()]);
    await ride(11);
    expect([device.isCalibrating, trainer.targetWatts]).toEqual([false, targetWatts]);
    expect(trainer.commands).not.toContain(ROLL_DOWN);
  });

  // The last command has to be the target of 60 W (3C), after the one that ends the calibration
  // mode, or the brake would stay off.
  test('of a Hammer leaves the brake on the target when its panel is closed after the result', async () => {
    const rig = await paired(hammer());
    await begin(rig);
    rig.trainer.endSpindown(2000);
    await rig.ride(1);
    await rig.device.cancelCalibration();
    await rig.ride(3);
    expect(rig.trainer.commands.slice(-2)).toEqual([HEADLESS, '00 10 01 3C 00 00 00 00 00 00']);
  });

  // Level five is still unanswered when the spindown is requested. The 49 must follow it directly,
  // without the 41 03 that otherwise comes first and without a second 49.
  test('of a KICKR is requested once, though the answer to an earlier level is still due', async () => {
    const { trainer, device, composite } = await paired(kickr());
    composite.setTrainerMode(standard(StandardLevel.Five));
    void device.requestCalibration();
    await pass(1);
    expect(trainer.commands.slice(-2)).toEqual(['41 05', '49']);
  });

  // The trainer still sends a result after its refusal, and that must be ignored. The calibration
  // itself stays on until it is cancelled.
  test('that a KICKR refuses never becomes ready, and takes no result', async () => {
    const { trainer, device } = await paired(kickr());
    trainer.firmware.acceptsSpindown = false;
    await device.requestCalibration();
    await pass(1);
    trainer.endSpindown(2000);
    expect(device).toMatchObject({ isCalibrating: true, isCalibrationReady: false, spindownCalibrationResult: null });
  });

  // The second argument is the missing System ID. Without it the packets give no readings, and the
  // request is rejected before a write. The expected text begins with BLEBehavior, where the names
  // of both behaviours end.
  test.each([ScriptedZeZido, ScriptedSmartControl])('needs the System ID of a Kinetic unit (%#)', async (Unit) => {
    const { device, ride } = await paired(new Unit('Kinetic', null));
    await ride(1);
    expect(device.power).toBeNull();
    await expect(device.requestCalibration()).rejects.toThrow('BLEBehavior: Kinetic System ID is undefined.');
  });

  test('teaches a ZeZido its flywheel, which changes the power and how soon it counts as coasting', async () => {
    const rig = await paired(zeZido());
    const { trainer, device } = rig;
    // The pairs are ticks and revolutions, first the present ones and then the reference. 26,633 /
    // 40 is 40.8 ticks longer a turn than 25,000 / 40, and the speed falls from 31.96 to 30.00
    // km/h, so the slowing is about 80. That is below the limit of 200 for the standard flywheel
    // but above the 20 for the heavier range.
    const slowDown = () => trainer.report({}, [26_633, 40], [25_000, 40]);
    slowDown();
    expect(device.power).toBe(226);
    await begin(rig);
    trainer.endSpindown(5000);
    // At the same 30 km/h the model now uses 5 seconds and the other flywheel's constants, which
    // raises the power from 226 to 251 W.
    expect(device.power).toBe(251);
    slowDown();
    expect(device.power).toBe(0);
  });
});
