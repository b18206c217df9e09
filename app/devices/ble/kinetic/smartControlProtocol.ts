// The Smart Control's packets are scrambled in both directions, and their numbers have the high byte first.

import { clamp } from '@app/core/tools/numbers';
import { asBytes, toNumber } from '../gatt/bytes';

enum SmartControlCommand {
  SMART_CONTROL_COMMAND_SET_PERFORMANCE = 0,
  SMART_CONTROL_COMMAND_SPINDOWN_CALIBRATION = 3,
}

export enum SmartControlMode {
  SMART_CONTROL_MODE_ERG = 0,
  SMART_CONTROL_MODE_FLUID = 1,
  SMART_CONTROL_MODE_BRAKE = 2,
  SMART_CONTROL_MODE_SIMULATION = 3,
}

export enum SmartControlSpindownState {
  NotPerformed = 0,
  Initializing = 1,
  SpeedUp = 2,
  StartCoasting = 3,
  Coasting = 4,
  SpeedUpDetected = 5,
  Complete = 10,
}

export interface SmartControlPowerData {
  readonly mode: SmartControlMode;
  readonly targetResistance: number;
  readonly power: number;
  readonly cadenceRPM: number;
  readonly speedKPH: number;
}

/** How the trainer is set up, and where its calibration stands. A packet of medium length leaves out what may be null. */
export interface SmartControlConfigData {
  readonly updateRate: number;
  readonly tickRate: number;
  readonly firmwareUpdateState: number;
  readonly systemStatus: number | null;
  readonly calibrationState: SmartControlSpindownState | null;
  /** Seconds. */
  readonly spindownTime: number | null;
  readonly calibrationThresholdKPH: number;
  readonly brakeCalibrationThresholdKPH: number;
  readonly brakeStrength: number;
  readonly brakeOffset: number;
  readonly noiseFilter: number;
}

const SEED = 0x42;
/** The table of the reflected CRC-8 with the polynomial 07. */
const HASHES = Uint8Array.from({ length: 256 }, (_, byte) => {
  let hash = byte;
  for (let bit = 0; bit < 8; bit++) hash = hash & 1 ? (hash >> 1) ^ 0xe0 : hash >> 1;
  return hash;
});
/** The last byte of a packet starts the chain of hashes, and may be anything. */
const NONCE = 0;
const LARGEST_WORD = 0xffff;
const TICKS_PER_SECOND = 10_000;
/** Kilometres per hour at one tick a revolution. */
const SPEED_FACTOR = 6107.2561186;

/** The chain always runs over the plain bytes. */
export function obfuscateData(packet: Uint8Array, direction: 'encode' | 'decode'): Uint8Array {
  let chain = hash8WithSeed(SEED, packet.at(-1) ?? 0);
  return packet.map((byte, index) => {
    if (index === packet.length - 1) return byte;
    const result = byte ^ chain;
    chain = hash8WithSeed(chain, direction === 'decode' ? result : byte);
    return result;
  });
}

export function setERGMode(watts: number): Uint8Array {
  return setPerformance(SmartControlMode.SMART_CONTROL_MODE_ERG, Math.trunc(clamp(watts, 0, LARGEST_WORD)));
}

export function setResistanceMode(scale: number): Uint8Array {
  return setPerformance(SmartControlMode.SMART_CONTROL_MODE_BRAKE, Math.round(LARGEST_WORD * clamp(scale, 0, 1)));
}

/** It starts the spindown, without the calibration of the brake. */
export function getSmartControlCalibrationStartData(): Uint8Array {
  return obfuscateData(
    Uint8Array.of(SmartControlCommand.SMART_CONTROL_COMMAND_SPINDOWN_CALIBRATION, 1, 0, NONCE),
    'encode',
  );
}

export function processSmartControlPower(received: Uint8Array): SmartControlPowerData {
  if (received.length < 14) {
    return { mode: SmartControlMode.SMART_CONTROL_MODE_ERG, targetResistance: 0, power: 0, cadenceRPM: 0, speedKPH: 0 };
  }
  const field = fieldsOf(received);
  const speedKPH = received.length >= 18 ? field(13, 4) / 1000 : speedForTicks(field(5, 2));
  return {
    mode: field(0, 1),
    targetResistance: field(1, 2),
    power: field(3, 2),
    cadenceRPM: field(12, 1),
    speedKPH,
  };
}

export function processSmartControlConfig(received: Uint8Array): SmartControlConfigData {
  const field = fieldsOf(received);
  /** A field is there in packets from a certain length on. */
  const from = <Absent>(length: number, start: number, width: number, absent: Absent) =>
    received.length >= length ? field(start, width) : absent;
  const unknown = received.length < 5 ? 0 : null;
  const spindownTicks = from(13, 8, 4, unknown);
  return {
    updateRate: from(5, 0, 1, 1),
    tickRate: from(5, 1, 3, TICKS_PER_SECOND),
    firmwareUpdateState: from(5, 4, 1, 0),
    systemStatus: from(13, 5, 2, unknown),
    calibrationState: from(13, 7, 1, unknown),
    spindownTime: spindownTicks === null ? null : spindownTicks / TICKS_PER_SECOND,
    calibrationThresholdKPH: from(15, 12, 2, 33_800) / 1000,
    brakeCalibrationThresholdKPH: from(18, 14, 2, 45_000) / 1000,
    brakeStrength: from(18, 16, 1, 55),
    brakeOffset: from(19, 17, 1, 128),
    noiseFilter: from(20, 18, 1, 1),
  };
}

function hash8WithSeed(seed: number, byte: number): number {
  return HASHES[seed ^ byte]!;
}

function setPerformance(mode: SmartControlMode, value: number): Uint8Array {
  const command = Uint8Array.of(
    SmartControlCommand.SMART_CONTROL_COMMAND_SET_PERFORMANCE,
    mode,
    ...asBytes(value, 2).reverse(),
    NONCE,
  );
  return obfuscateData(command, 'encode');
}

function fieldsOf(received: Uint8Array): (start: number, width: number) => number {
  const packet = obfuscateData(received, 'decode');
  return (start, width) => toNumber(packet.slice(start, start + width).reverse());
}

function speedForTicks(ticks: number): number {
  return ticks === 0 || ticks === LARGEST_WORD ? 0 : SPEED_FACTOR / ticks;
}
