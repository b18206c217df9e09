// The characteristics of the standard Fitness Machine service.

import { toNumber } from './bytes';
import { type CharacteristicEntry, type ParsedValue, present, standardUuid } from './entries';
import { decimals, type Field, flags, ifFlag, signed, unsigned } from './fields';

/**
 * The place in the list is the number of the bit, counted from the lowest, so an entry cannot be
 * moved or removed without renaming the bits after it. The bytes 00 40 00 00 hold 0x4000, which is
 * bit 14: powerMeasurementSupported is true and cadenceSupported, bit 1, is false.
 */
const MACHINE_FEATURES = [
  'averageSpeedSupported',
  'cadenceSupported',
  'totalDistanceSupported',
  'inclinationSupported',
  'elevationGainSupported',
  'paceSupported',
  'stepCountSupported',
  'resistanceLevelSupported',
  'strideCountSupported',
  'expendedEnergySupported',
  'heartRateMeasurementSupported',
  'metabolicEquivalentSupported',
  'elapsedTimeSupported',
  'remainingTimeSupported',
  'powerMeasurementSupported',
  'forceOnBeltAndPowerOutputSupported',
  'userDataRetentionSupported',
] as const;

/**
 * Also in bit order, for the second group of four bytes: 08 00 00 00 sets bit 3,
 * powerTargetSettingSupported.
 */
const TARGET_SETTING_FEATURES = [
  'speedTargetSettingSupported',
  'inclinationTargetSettingSupported',
  'resistanceTargetSettingSupported',
  'powerTargetSettingSupported',
  'heartRateTargetSettingSupported',
  'targetedExpendedEnergyConfigurationSupported',
  'targetedStepNumbeConfigurationSupported',
  'targetedStrideNumberConfigurationSupported',
  'targetedDistanceConfigurationSupported',
  'targetedTrainingTimeConfigurationSupported',
  'targetedTimeInTwoHeartRateZonesConfigurationSupported',
  'targetedTimeInThreeHeartRateZonesConfigurationSupported',
  'targetedTimeInFiveHeartRateZonesConfigurationSupported',
  'indoorBikeSimulationParametersSupported',
  'wheelCircumferenceConfigurationSupported',
  'spinDownControlSupported',
  'targetedCadenceConfigurationSupported',
] as const;

type Feature = (typeof MACHINE_FEATURES)[number] | (typeof TARGET_SETTING_FEATURES)[number];
/**
 * The property names come from both lists, so an entry added there is typed here at once. The
 * flags lie directly on the value, not under the names of the two groups.
 */
export type FeatureValue = ParsedValue & { readonly [Name in Feature]?: boolean };

/**
 * Each group takes four bytes although only 17 bits are named, so the second one starts at byte 4.
 */
export const FitnessMachineFeature: CharacteristicEntry<FeatureValue> = {
  uuid: standardUuid(0x2acc),
  name: 'Fitness Machine Feature',
  fields: [
    { prop: 'fitnessMachineFeatures', length: 4, bitField: MACHINE_FEATURES.map((prop) => ({ prop })) },
    { prop: 'targetSettingFeatures', length: 4, bitField: TARGET_SETTING_FEATURES.map((prop) => ({ prop })) },
  ],
};

export interface IndoorBikeDataValue extends ParsedValue {
  /** Hundredths of a kilometre per hour. */
  readonly instantaneousSpeed?: number;
  /** Half revolutions per minute. */
  readonly instantaneousCadence?: number;
  /**
   * Watts, read as a signed number.
   */
  readonly instantaneousPower?: number;
  // In the same units.
  readonly averageSpeed?: number;
  readonly averageCadence?: number;
  readonly averagePower?: number;
  /**
   * Beats per minute, in a single byte.
   */
  readonly heartRate?: number;
}

/**
 * Each field starts where the last present one ended, so the order matters, and fields that nobody
 * reads still have to be listed to move the position on. Bit 0 works the other way round: the
 * speed is there when it is clear. In 41 03 FA 00 01 02 03 04 05 8C the flags are 0x0341, bits 0,
 * 6, 8 and 9: no speed, power 250, five bytes of energy data passed over without a name, heart
 * rate 140. The last three flags have no field, which shifts nothing because their data follows
 * the heart rate.
 */
export const FitnessMachineIndoorBikeData: CharacteristicEntry<IndoorBikeDataValue> = {
  uuid: standardUuid(0x2ad2),
  name: 'Indoor Bike Data',
  fields: [
    flags(
      2,
      'More Data',
      'Average Speed Present',
      'Instantaneous Cadence Present',
      'Average Cadence Present',
      'Total Distance Present',
      'Resistance Level Present',
      'Instantaneous Power Present',
      'Average Power Present',
      'Expended Energy Present',
      'Heart Rate Present',
      'Metabolic Equivalent Present',
      'Elapsed Time Present',
      'Remaining Time Present',
    ),
    unsigned('instantaneousSpeed', 2, ifFlag(0, 'clear')),
    unsigned('averageSpeed', 2, ifFlag(1)),
    unsigned('instantaneousCadence', 2, ifFlag(2)),
    unsigned('averageCadence', 2, ifFlag(3)),
    unsigned('totalDistance', 3, ifFlag(4)),
    signed('resistanceLevel', 2, ifFlag(5)),
    signed('instantaneousPower', 2, ifFlag(6)),
    signed('averagePower', 2, ifFlag(7)),
    { length: 5, ...ifFlag(8) },
    unsigned('heartRate', 1, ifFlag(9)),
  ],
  // The averages are parsed but give no reading. Speed and cadence are passed here only to tell
  // which readings the value holds; their raw units differ from those of a display.
  readingsIn: ({ instantaneousPower: power, instantaneousCadence: cadence, instantaneousSpeed: speed, heartRate }) =>
    present({ power, cadence, speed, heartRate }),
};

/**
 * The numbers are as sent, with no decimals applied, so their unit depends on the characteristic
 * they were read from.
 */
export interface RangeValue extends ParsedValue {
  readonly minimum?: number;
  readonly maximum?: number;
  readonly minimumIncrement?: number;
}

/**
 * Six bytes, shared by both ranges below, so a change here alters both. The limits may be
 * negative, the step between two settings may not.
 */
const RANGE = [signed('minimum', 2), signed('maximum', 2), unsigned('minimumIncrement', 2)];

export const FitnessMachineResistanceRange: CharacteristicEntry<RangeValue> = {
  uuid: standardUuid(0x2ad6),
  name: 'Fitness Machine Supported Resistance Range',
  fields: RANGE,
};

export const FitnessMachineSupportedPowerRange: CharacteristicEntry<RangeValue> = {
  uuid: standardUuid(0x2ad8),
  name: 'Fitness Machine Supported Power Range',
  fields: RANGE,
};

/**
 * The op code is the first byte of a status. STATUS_PARAMETERS is typed by these names, so a new
 * op code does not compile until its parameter is described there.
 */
export const FtmsStatus = {
  OpCode: {
    Reset: 1,
    StoppedOrPausedByUser: 2,
    StoppedBySafetyKey: 3,
    StartedOrResumedByUser: 4,
    TargetSpeedChanged: 5,
    TargetInclineChanged: 6,
    TargetResistanceLevelChanged: 7,
    TargetPowerChanged: 8,
    TargetHeartRateChanged: 9,
    TargetedExpendedEnergyChanged: 10,
    TargetedNumberOfStepsChanged: 11,
    TargetedNumberOfStridesChanged: 12,
    TargetedDistanceChanged: 13,
    TargetedTrainingTimeChanged: 14,
    TargetedTimeInTwoHeartRateZonesChanged: 15,
    TargetedTimeInThreeHeartRateZonesChanged: 16,
    TargetedTimeInFiveHeartRateZonesChanged: 17,
    IndoorBikeSimulationParametersChanged: 18,
    WheelCircumferenceChanged: 19,
    SpinDownStatus: 20,
    TargetedCadenceChanged: 21,
    ControlPermissionLost: 255,
  },
  SpinDownStatus: { SpinDownRequested: 1, Success: 2, Error: 3, StopPedaling: 4 },
  StopOrPauseProcedure: { Stop: 1, Pause: 2 },
} as const;

export interface StatusValue extends ParsedValue {
  /**
   * The op code, one of FtmsStatus.OpCode.
   */
  readonly key?: number;
  /** The standard ends after the status. Some trainers add the seconds that the flywheel coasted. */
  readonly spindown?: { readonly status?: number; readonly time?: number };
}

/**
 * For a status that is complete without a parameter. The byte that is not there is read as 0, so
 * FF alone gives controlPermissionLost: 0. Test such a property for its presence, since its value
 * is falsy.
 */
const bare = (prop: string) => unsigned(prop, 1, { zeroWhenCut: true });
/**
 * Groups one two-byte time for each zone under a common property, in the order in which the zones
 * are named.
 */
const timesIn = (prop: string, ...zones: string[]): Field => ({ prop, fields: zones.map((zone) => unsigned(zone, 2)) });

/**
 * What follows the op code in each status. The argument of decimals is the number of decimal
 * places: E8 03 is 1000 and gives a target speed of 10, and FF FF is -1 and gives an incline of
 * -0.1. A stop or pause code that is not enumerated, such as 7, becomes undefined. The cadence is
 * sent in halves, so 180 means 90.
 */
const STATUS_PARAMETERS: Record<keyof typeof FtmsStatus.OpCode, Field> = {
  Reset: bare('reset'),
  StoppedOrPausedByUser: unsigned('stoppedOrPausedByUser', 1, {
    enumerations: Object.values(FtmsStatus.StopOrPauseProcedure).map((procedure) => [procedure, procedure]),
  }),
  StoppedBySafetyKey: bare('stoppedBySafetyKey'),
  StartedOrResumedByUser: bare('startedOrResumedByUser'),
  TargetSpeedChanged: unsigned('targetSpeedChanged', 2, decimals(2)),
  TargetInclineChanged: signed('targetInclineChanged', 2, decimals(1)),
  TargetResistanceLevelChanged: unsigned('targetResistanceLevelChanged', 1, decimals(1)),
  TargetPowerChanged: signed('targetPowerChanged', 2),
  TargetHeartRateChanged: unsigned('targetHeartRateChanged', 1),
  TargetedExpendedEnergyChanged: unsigned('targetedExpendedEnergyChanged', 2),
  TargetedNumberOfStepsChanged: unsigned('targetedNumberOfStepsChanged', 2),
  TargetedNumberOfStridesChanged: unsigned('targetedNumberOfStridesChanged', 2),
  TargetedDistanceChanged: unsigned('targetedDistanceChanged', 3),
  TargetedTrainingTimeChanged: unsigned('targetedTrainingTimeChanged', 2),
  TargetedTimeInTwoHeartRateZonesChanged: timesIn(
    'targetedTimeInTwoHeartRateZonesChanged',
    'targetedTimeInFatBurnZone',
    'targetedTimeInFitnessZone',
  ),
  TargetedTimeInThreeHeartRateZonesChanged: timesIn(
    'targetedTimeInThreeHeartRateZonesChanged',
    'targetedTimeInLightZone',
    'targetedTimeInModerateZone',
    'targetedTimeInHardZone',
  ),
  TargetedTimeInFiveHeartRateZonesChanged: timesIn(
    'targetedTimeInFiveHeartRateZonesChanged',
    'targetedTimeInVeryLightZone',
    'targetedTimeInLightZone',
    'targetedTimeInModerateZone',
    'targetedTimeInHardZone',
    'targetedTimeInMaximumZone',
  ),
  IndoorBikeSimulationParametersChanged: {
    prop: 'indoorBikeSimulationParametersChanged',
    fields: [
      signed('windSpeed', 2, decimals(3)),
      signed('grade', 2, decimals(2)),
      unsigned('crr', 1, decimals(4)),
      unsigned('cw', 1, decimals(2)),
    ],
  },
  WheelCircumferenceChanged: unsigned('wheelCircumferenceChanged', 2, decimals(1)),
  SpinDownStatus: { prop: 'spindown', fields: [unsigned('status', 1), unsigned('time', 2, decimals(3))] },
  TargetedCadenceChanged: unsigned('targetedCadenceChanged', 2, { coefficient: { base: 2, exponent: -1 } }),
  ControlPermissionLost: bare('controlPermissionLost'),
};
/**
 * Object.entries gives the op code names as plain strings, which a map accepts as keys and the
 * strictly typed record does not.
 */
const parameterOf = new Map(Object.entries(STATUS_PARAMETERS));

/**
 * The op code is read first because the discriminators of all later fields refer to it. Each of
 * those applies to one code only, so at most one parameter is parsed: 05 E8 03 sets key to 5 and
 * targetSpeedChanged to 10, and no other status property.
 */
export const FitnessMachineStatus: CharacteristicEntry<StatusValue> = {
  uuid: standardUuid(0x2ada),
  name: 'Fitness Machine Status',
  fields: [
    unsigned('key', 1),
    ...Object.entries(FtmsStatus.OpCode).map(([name, code]): Field => ({
      ...parameterOf.get(name),
      discriminator: ['key', code],
    })),
  ],
};

/**
 * The groups reuse the same numbers, so a byte has a meaning only by its position: 0x01 is Reset
 * as an op code, Success as a result and Start as a parameter of SpinDownControl. An answer begins
 * with Response, followed by the op code it answers and the result.
 */
export const FtmsControlPoint = {
  OpCode: {
    RequestControl: 0x00,
    Reset: 0x01,
    SetResistance: 0x04,
    SetLoad: 0x05,
    StartOrResume: 0x07,
    StopOrPause: 0x08,
    SetSimulation: 0x11,
    SpinDownControl: 0x13,
    Response: 0x80,
  },
  Result: {
    Success: 0x01,
    NotSupported: 0x02,
    InvalidParameter: 0x03,
    OperationFailed: 0x04,
    ControlNotPermitted: 0x05,
  },
  SpinDownControl: { Start: 0x01, Ignore: 0x02 },
} as const;

/** Kilometres per hour to reach before coasting, until the trainer names its own speed. */
export const spindownCalibrationReadySpeed = 32;

export interface FtmsResponse {
  /** The op code that is answered. */
  readonly key: number;
  /**
   * One of FtmsControlPoint.Result.
   */
  readonly result: number;
}

interface RequestControlResponse extends FtmsResponse {
  /**
   * False for every result other than Success.
   */
  readonly haveControl: boolean;
}

interface SpindownResponse extends FtmsResponse {
  /**
   * Tells only whether the request was accepted; how the spindown itself went comes as a status.
   */
  readonly spindownRequestSuccessful: boolean;
  /** Kilometres per hour. */
  readonly lowSpeed?: number;
  /**
   * Undefined, like lowSpeed, when the answer ends before it.
   */
  readonly highSpeed?: number;
}

export interface ControlPointValue extends ParsedValue {
  /**
   * Absent unless the op code is Response and at least two bytes follow it.
   */
  readonly response?: FtmsResponse;
}

/**
 * Looks at the op code alone, so a refusal passes too and haveControl still has to be read. The
 * comparison must stay explicit: RequestControl is 0, which a test for truthiness would miss.
 */
export function isRequestControlResponse(response: FtmsResponse | undefined): response is RequestControlResponse {
  return response?.key === FtmsControlPoint.OpCode.RequestControl;
}

/**
 * Passes for a refused request as well; spindownRequestSuccessful tells the two apart.
 */
export function isSpindownResponse(response: FtmsResponse | undefined): response is SpindownResponse {
  return response?.key === FtmsControlPoint.OpCode.SpinDownControl;
}

/**
 * Expects the bytes after the Response op code: the answered op code at 0, the result at 1, and
 * for a spindown the low speed at 2 and the high speed at 4.
 */
function readResponse(bytes: Uint8Array): FtmsResponse | RequestControlResponse | SpindownResponse {
  const [key = 0, result = 0] = bytes;
  const isSuccess = result === FtmsControlPoint.Result.Success;
  // A speed needs both of its bytes. With five bytes in all the low speed is read, while the high
  // one would need six and is undefined. A raw 2000 becomes 20 km/h.
  const speedAt = (start: number) =>
    bytes.length >= start + 2 ? toNumber(bytes.subarray(start, start + 2)) / 100 : undefined;
  switch (key) {
    case FtmsControlPoint.OpCode.RequestControl:
      return { key, result, haveControl: isSuccess };
    case FtmsControlPoint.OpCode.SpinDownControl:
      return { key, result, spindownRequestSuccessful: isSuccess, lowSpeed: speedAt(2), highSpeed: speedAt(4) };
    default:
      return { key, result };
  }
}

/**
 * The transform returns the value together with the number of bytes it takes up. 80 00 01 leaves
 * two bytes and gives { key: 0, result: 1, haveControl: true }; 80 00 leaves one, claims two and
 * gives no response.
 */
export const FitnessMachineControlPoint: CharacteristicEntry<ControlPointValue> = {
  uuid: standardUuid(0x2ad9),
  name: 'Fitness Machine Control Point',
  fields: [
    unsigned('opCode', 1),
    {
      prop: 'response',
      discriminator: ['opCode', FtmsControlPoint.OpCode.Response],
      // A response that is cut off before its result counts as too long for the value, and stays absent.
      transform: (_, rest) => [readResponse(rest), Math.max(rest.length, 2)],
    },
  ],
};
