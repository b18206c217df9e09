/*
 * Holds the rows by which devices recognise sensors and trainers, and the curves that turn wheel
 * speed into watts. `device` derives the support flags and the pairing help from the few facts
 * that each row gives, so the flags cannot contradict the identity. `trainer` builds a tree
 * through `parentId`: Low lies under Magnetic, which lies under Typical trainer, and `sortOrder`
 * starts again at 0 below each parent. Both lists are built once, when the module loads.
 */
import { SensorType } from '@app/core/enumerations';
import { Help } from './deviceHelp';

/**
 * The keys are also the names that are served, so renaming one changes what devices receive. The
 * numbers are the makers' ANT+ ids and have to agree with what the hardware sends.
 */
const MAKERS = {
  Garmin: 1,
  SRM: 6,
  Quarq: 7,
  Saris: 9,
  Wahoo: 32,
  Shimano: 41,
  Pioneer: 48,
  Rotor: 60,
  Specialized: 63,
  Bkool: 67,
  Stages: 69,
  Wattbike: 73,
  Elite: 86,
  Tacx: 89,
  Kinetic: 121,
  Polar: 123,
  Favero: 263,
  JetBlack: 293,
};

export const antManufacturers = Object.entries(MAKERS).map(([name, id]) => ({ id, name }));

/**
 * Speed, cadence and combined sensors are missing on purpose of the type `Partial`: `device` gives
 * them the speed and cadence text.
 */
const GENERAL_PAIRING: Readonly<Partial<Record<SensorType, Help>>> = {
  [SensorType.HeartRate]: Help.PairHeartRate,
  [SensorType.Power]: Help.PairPowerMeter,
  [SensorType.Trainer]: Help.PairTrainer,
  [SensorType.Speedwatt]: Help.PairSpeedwatt,
};

/**
 * Each part is optional, and leaving one out has a meaning: no `advertises` means no Bluetooth
 * support, and no `ant` means no ANT support.
 */
interface Identity {
  /** A part of the name that the device advertises over Bluetooth. */
  readonly advertises?: string;
  /**
   * Both numbers are kept together, as a model number means something only along with its maker.
   */
  readonly ant?: readonly [maker: number, model: number];
  readonly pairing?: Help;
}

/** A row without an identity stands for every device of its type that no other row matches. */
function device(
  id: number,
  sensorType: SensorType,
  name: string,
  bestPracticesId: Help,
  { advertises, ant, pairing }: Identity = {},
) {
  // Device 4 has only an ANT pair, so it gets maker 89, model 2850, no advertised name and
  // `supportsBluetooth` false. Its pairing help is the trainers' general text, 259, whereas device
  // 19 names its own and gets 300.
  return {
    id,
    sensorType,
    name,
    advertisingData: advertises ?? null,
    supportsBluetooth: advertises !== undefined,
    antManufacturerId: ant?.[0] ?? null,
    antModelId: ant?.[1] ?? null,
    supportsAnt: ant !== undefined,
    bestPracticesId,
    pairingHelpId: pairing ?? GENERAL_PAIRING[sensorType] ?? Help.PairSpeedCadence,
  };
}

const { Trainer, Power, HeartRate, Speed, Cadence, SpeedCadence, Speedwatt } = SensorType;
const {
  UseDirectDriveTrainer: DIRECT_DRIVE,
  UseWheelOnTrainer: WHEEL_ON,
  UseSelfCalibratingTrainer: SELF_CALIBRATING,
} = Help;

/**
 * Ids 1 to 19 are trainers, 40 to 43 power meters, and 101 to 107 the general rows, which must
 * stay in the order of `SensorType` for the test. Seeded rows must keep their id and name. The
 * advertised part 'stages' of device 43 also occurs in 'stages bike' of device 19; the two rows
 * differ in sensor type.
 */
export const deviceDetails = [
  device(1, Trainer, 'Saris Magnus', WHEEL_ON, { advertises: 'magnus', ant: [MAKERS.Saris, 328] }),
  device(2, Trainer, 'Wahoo KICKR', Help.UseTrainer, { advertises: 'kickr' }),
  device(3, Trainer, 'Tacx NEO', SELF_CALIBRATING, { advertises: 'tacx neo', ant: [MAKERS.Tacx, 2800] }),
  device(4, Trainer, 'Tacx NEO 2', SELF_CALIBRATING, { ant: [MAKERS.Tacx, 2850] }),
  device(5, Trainer, 'Tacx Flux', DIRECT_DRIVE, { advertises: 'tacx flux', ant: [MAKERS.Tacx, 2900] }),
  device(6, Trainer, 'Tacx Vortex', WHEEL_ON, { advertises: 'tacx vortex', ant: [MAKERS.Tacx, 2180] }),
  device(7, Trainer, 'Tacx Bushido', WHEEL_ON, { advertises: 'tacx bushido', ant: [MAKERS.Tacx, 2780] }),
  device(8, Trainer, 'Tacx Flow', WHEEL_ON, { advertises: 'tacx flow' }),
  device(9, Trainer, 'Saris Hammer', DIRECT_DRIVE, { advertises: 'hammer' }),
  device(10, Trainer, 'Saris PowerBeam', WHEEL_ON, { advertises: 'powerbeam' }),
  device(11, Trainer, 'Elite Direto', DIRECT_DRIVE, { advertises: 'direto' }),
  device(12, Trainer, 'Elite Drivo', DIRECT_DRIVE, { advertises: 'drivo' }),
  device(13, Trainer, 'Elite Suito', DIRECT_DRIVE, { advertises: 'suito' }),
  device(14, Trainer, 'Kinetic Smart Control', WHEEL_ON, { advertises: 'kinetic' }),
  device(15, Trainer, 'E-Motion Rollers', Help.UseTrainer, { advertises: 'e-motion' }),
  device(16, Trainer, '1Up USA', WHEEL_ON, { advertises: '1upusa' }),
  device(17, Trainer, 'Bkool', WHEEL_ON, { advertises: 'bkool' }),
  device(18, Trainer, 'JetBlack', DIRECT_DRIVE, { advertises: 'jetblack' }),
  device(19, Trainer, 'Stages Bike', Help.UseTrainer, { advertises: 'stages bike', pairing: Help.PairStudioBike }),
  device(40, Power, 'Elite Kura', Help.UsePowerMeter, { advertises: 'kura' }),
  device(41, Power, 'Wattbike', Help.UsePowerMeter, { advertises: 'wattbikepm', pairing: Help.PairStudioBike }),
  device(42, Power, 'Kinetic ZeZido', WHEEL_ON, { advertises: 'zezido', pairing: Help.PairPodSensor }),
  device(43, Power, 'Stages Power', Help.UsePowerMeter, { advertises: 'stages' }),
  device(101, Cadence, 'Other cadence sensor', Help.UseSpeedCadence),
  device(102, HeartRate, 'Other heart rate monitor', Help.UseHeartRate),
  device(103, Power, 'Other power meter', Help.UsePowerMeter),
  device(104, Speed, 'Other speed sensor', Help.UseSpeedCadence),
  device(105, SpeedCadence, 'Other speed and cadence sensor', Help.UseSpeedCadence),
  device(106, Trainer, 'Other smart trainer', Help.UseTrainer),
  device(107, Speedwatt, 'Speedwatt', Help.UseSpeedwatt),
];

/** The watts at v miles per hour are `linear` · v + `cubic` · v³. A row without a curve only groups others. */
function trainer(
  id: number,
  parentId: number | null,
  sortOrder: number,
  name: string,
  curve?: readonly [description: string, linear: number, cubic: number],
) {
  // Without a curve the description is null and both coefficients are 0, as for Magnetic, which
  // only holds Low, Medium and High. With one, Fluid at 20 miles per hour gives 5.24482 · 20 +
  // 0.019168 · 8000, about 258 watts.
  const [description = null, coefficientB = 0, coefficientD = 0] = curve ?? [];
  // `coefficientB` belongs to the speed and `coefficientD` to its cube. The other two are 0 in
  // every row and add nothing to the watts.
  return {
    id,
    parentId,
    sortOrder,
    name,
    description,
    type: 0,
    coefficientA: 0,
    coefficientB,
    coefficientC: 0,
    coefficientD,
  };
}

/** Curves of kinds of trainers, not of makes: we have measured none, and a maker's name would promise that. */
export const trainers = [
  trainer(1, null, 0, 'Typical trainer'),
  trainer(2, 1, 0, 'Fluid', ['Typical fluid trainer', 5.24482, 0.019168]),
  trainer(3, 1, 1, 'Wind', ['Typical wind trainer', 0.7, 0.0205]),
  trainer(4, 1, 2, 'Magnetic'),
  trainer(5, 4, 0, 'Low', ['Typical magnetic trainer, low resistance', 6.5, 0]),
  trainer(6, 4, 1, 'Medium', ['Typical magnetic trainer, medium resistance', 9.5, 0]),
  trainer(7, 4, 2, 'High', ['Typical magnetic trainer, high resistance', 12.5, 0]),
  trainer(8, null, 1, 'Typical rollers'),
  trainer(9, 8, 0, 'Large drums', ['Typical rollers with large drums', 5.2, 0.0012]),
  trainer(10, 8, 1, 'Small drums', ['Typical rollers with small drums', 8.8, 0.0016]),
];
