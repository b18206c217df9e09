// The Smart Control's packets are scrambled in both directions, and their numbers have the high byte first.

import { clamp } from '@app/core/tools/numbers';
import { asBytes, toNumber } from '../gatt/bytes';

enum SmartControlCommand {
  SMART_CONTROL_COMMAND_SET_PERFORMANCE = 0,
  SMART_CONTROL_COMMAND_SPINDOWN_CALIBRATION = 3,
}

enum SmartControlMode {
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
  readonly power: number;
  readonly cadenceRPM: number;
  readonly speedKPH: number;
}

/** The packet also holds the trainer's rates, thresholds and brake settings, which nothing needs. */
export interface SmartControlConfigData {
  readonly calibrationState: SmartControlSpindownState | null;
  /** Seconds. */
  readonly spindownTime: number;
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
  const result = packet.slice();
  let chain = hash8WithSeed(SEED, packet.at(-1) ?? 0);
  for (let index = 0; index < packet.length - 1; index++) {
    result[index] = packet[index] ^ chain;
    chain = hash8WithSeed(chain, direction === 'decode' ? result[index] : packet[index]);
  }
  return result;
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
  if (received.length < 14) return { power: 0, cadenceRPM: 0, speedKPH: 0 };
  const field = fieldsOf(received);
  const speedKPH = received.length >= 18 ? field(13, 4) / 1000 : speedForTicks(field(5, 2));
  return { power: field(3, 2), cadenceRPM: field(12, 1), speedKPH };
}

export function processSmartControlConfig(received: Uint8Array): SmartControlConfigData {
  if (received.length < 5) return { calibrationState: SmartControlSpindownState.NotPerformed, spindownTime: 0 };
  if (received.length < 13) return { calibrationState: null, spindownTime: 0 };
  const field = fieldsOf(received);
  return { calibrationState: field(7, 1), spindownTime: field(8, 4) / TICKS_PER_SECOND };
}

function hash8WithSeed(seed: number, byte: number): number {
  return HASHES[seed ^ byte];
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
