// How the makes of ANT+ trainers and sensors differ. A device tells its make a few seconds after its discovery, and is
// treated as a generic one until then.

import { SensorType } from '@app/core/enumerations';
import type { ANTDevice } from '../model/sides';
import { ResistanceMode } from '../model/trainerModes';

/**
 * The identity fields can still be undefined, so each rule below has to give a usable answer
 * without them.
 */
export type Product = Pick<ANTDevice, 'sensorType' | 'manufacturerId' | 'modelNumber' | 'hardwareVersion'>;

/**
 * Behaviours hold no state. Each method is handed the device because answers can differ between
 * models of one make and change as its identity arrives.
 */
export interface ANTProductBehavior {
  matches(device: Product): boolean;
  /** The resistance for a fitness test or a free ride. */
  defaultTestMode(device: Product): ResistanceMode | undefined;
  /**
   * Turns the watts a device reports into the watts to use. Undefined stays undefined. Under the
   * capped variant 4000 passes unchanged, while 4001 becomes 0.
   */
  power(device: Product, watts: number | undefined): number | undefined;
  supportsCadence(device: Product): boolean;
  supportsSpindownCalibration(device: Product): boolean;
  supportsZeroCalibration(device: Product): boolean;
  /** Kilometres per hour. If undefined, the speed that the trainer asks for is used. */
  spindownCalibrationReadySpeed(device: Product): number | undefined;
}

/**
 * These values are compared directly with the manufacturerId of a device, so changing one stops
 * that make from being recognised.
 */
export enum AntManufacturer {
  Saris = 9,
  Simulator = 15,
  Wahoo = 32,
  Bkool = 67,
  Stages = 69,
  Elite = 86,
  Tacx = 89,
  JetBlack = 293,
}

const yes = () => true;
const no = () => false;
/**
 * Builds a new ResistanceMode on each call, so devices do not share an instance.
 */
const resistance = (scale: number) => () => new ResistanceMode(scale);
/** These makes send a huge number where they mean that nobody pedals. */
const capped: ANTProductBehavior['power'] = (_, watts) => (watts !== undefined && watts > 4000 ? 0 : watts);

/**
 * Serves both as the base that the other behaviours spread and as the fallback when no entry
 * matches.
 */
const DefaultNonTrainerANTProductBehavior: ANTProductBehavior = {
  matches: yes,
  defaultTestMode: () => undefined,
  power: (_, watts) => watts,
  // Trainers built by trainerOf inherit this and report cadence, since their type is not Speed.
  supportsCadence: ({ sensorType }) => sensorType !== SensorType.Speed,
  supportsSpindownCalibration: no,
  // Trainers inherit false here, because their sensorType is Trainer and not Power.
  supportsZeroCalibration: ({ sensorType }) => sensorType === SensorType.Power,
  spindownCalibrationReadySpeed: () => undefined,
};

const HeartRateANTProductBehavior: ANTProductBehavior = {
  ...DefaultNonTrainerANTProductBehavior,
  matches: ({ sensorType }) => sensorType === SensorType.HeartRate,
  supportsCadence: no,
};

const EliteKuraANTProductBehavior: ANTProductBehavior = {
  ...DefaultNonTrainerANTProductBehavior,
  // Both conditions are needed: a trainer of this make has its own behaviour, and power sensors of
  // other makes keep zero calibration.
  matches: ({ sensorType, manufacturerId }) =>
    sensorType === SensorType.Power && manufacturerId === AntManufacturer.Elite,
  power: capped,
  supportsZeroCalibration: no,
};

const GenericTrainerANTProductBehavior: ANTProductBehavior = {
  ...DefaultNonTrainerANTProductBehavior,
  // Accepts every trainer, whatever its make, so it must stand after the entries for single makes.
  matches: ({ sensorType }) => sensorType === SensorType.Trainer,
  defaultTestMode: resistance(0.33),
  // Overrides the inherited rule, which would claim cadence for every trainer.
  supportsCadence: ({ manufacturerId, modelNumber }) => manufacturerId === 144 && modelNumber === 6,
  // False until all three numbers have arrived. The typeof test lets 0 count as a number, which a
  // truthiness test would not.
  supportsSpindownCalibration: ({ manufacturerId, modelNumber, hardwareVersion }) =>
    [manufacturerId, modelNumber, hardwareVersion].every((value) => typeof value === 'number'),
  spindownCalibrationReadySpeed: () => 25,
};

/** By default, a trainer of a known make reports cadence and has a spindown. */
function trainerOf(make: AntManufacturer, differences: Partial<ANTProductBehavior> = {}): ANTProductBehavior {
  // The order of the spreads matters: differences come last and so replace both the defaults and
  // the values set here.
  return {
    ...DefaultNonTrainerANTProductBehavior,
    // A trainer whose manufacturerId is still undefined fails this test and falls through to the
    // generic entry.
    matches: ({ sensorType, manufacturerId }) => sensorType === SensorType.Trainer && manufacturerId === make,
    defaultTestMode: resistance(0.33),
    supportsSpindownCalibration: yes,
    ...differences,
  };
}

const EliteTrainerANTProductBehavior = trainerOf(AntManufacturer.Elite, {
  // Model 20 gets 0.1; any other model, or one not yet known, gets 0.33.
  defaultTestMode: ({ modelNumber }) => new ResistanceMode(modelNumber === 20 ? 0.1 : 0.33),
  power: capped,
  supportsSpindownCalibration: ({ modelNumber }) => modelNumber === 17,
});

const TACX_MODELS = [
  { number: 2180, name: 'Vortex', scale: 0.6, hasSpindown: true },
  { number: 2780, name: 'Bushido', scale: 0.15, hasSpindown: true },
  { number: 2800, name: 'Neo', scale: 0.15, hasSpindown: false },
  { number: 2850, name: 'Neo 2', scale: 0.6, hasSpindown: false },
  { number: 2900, name: 'Flux', scale: 0.2, hasSpindown: true },
];
/**
 * Undefined for a model outside the table and for one that has not been reported yet; both callers
 * supply their own fallback.
 */
const tacxModelOf = ({ modelNumber }: Product) => TACX_MODELS.find(({ number }) => number === modelNumber);

const TacxTrainerANTProductBehavior = trainerOf(AntManufacturer.Tacx, {
  // Model 2900 gives 0.2, while an unlisted or unknown model gives 0.6.
  defaultTestMode: (device) => new ResistanceMode(tacxModelOf(device)?.scale ?? 0.6),
  // The ?? keeps a listed false: 2800 has no spindown. An unlisted model such as 3000 is assumed
  // to have one, and a missing model number yields false.
  supportsSpindownCalibration: (device) => tacxModelOf(device)?.hasSpindown ?? !!device.modelNumber,
});

const BkoolTrainerANTProductBehavior = trainerOf(AntManufacturer.Bkool, {
  defaultTestMode: resistance(0.2),
  power: capped,
  supportsSpindownCalibration: no,
});
/**
 * The same speed as in the generic behaviour, so the target does not change once the make is
 * known.
 */
const JetBlackANTProductBehavior = trainerOf(AntManufacturer.JetBlack, { spindownCalibrationReadySpeed: () => 25 });
const KickrTrainerANTProductBehavior = trainerOf(AntManufacturer.Wahoo, {
  defaultTestMode: resistance(0.2),
  power: capped,
});
const PowerBeamProTrainerANTProductBehavior = trainerOf(AntManufacturer.Saris, { power: capped });
const StagesBikeANTProductBehavior = trainerOf(AntManufacturer.Stages, { supportsSpindownCalibration: no });
const SimulatorTrainerANTProductBehavior = trainerOf(AntManufacturer.Simulator);

/** The first entry that matches serves the device. */
const PRODUCT_BEHAVIORS = [
  EliteTrainerANTProductBehavior,
  EliteKuraANTProductBehavior,
  TacxTrainerANTProductBehavior,
  BkoolTrainerANTProductBehavior,
  JetBlackANTProductBehavior,
  KickrTrainerANTProductBehavior,
  PowerBeamProTrainerANTProductBehavior,
  StagesBikeANTProductBehavior,
  SimulatorTrainerANTProductBehavior,
  GenericTrainerANTProductBehavior,
  HeartRateANTProductBehavior,
];

/**
 * The result depends on what the device has told so far, so it holds only for the present fields.
 * A trainer without a manufacturerId gets the generic behaviour, and the Tacx one once 89 arrives.
 * A speed sensor matches no entry and gets the default.
 */
export function productBehaviorOf(device: Product): ANTProductBehavior {
  return PRODUCT_BEHAVIORS.find((behavior) => behavior.matches(device)) ?? DefaultNonTrainerANTProductBehavior;
}

/** This one model takes no basic resistance. */
export function isErgOnly({ manufacturerId, modelNumber }: Product): boolean {
  // Make and model must both match; until both are known the answer is false.
  return manufacturerId === AntManufacturer.Wahoo && modelNumber === 32;
}
