// The ZeZido 2 sends the speed of its roller in scrambled packets. The power is computed here, from the maker's model.

import { toNumber } from '../gatt/bytes';

export enum ZeZidoSensorState {
  Normal = 0,
  SpindownIdle = 1,
  SpindownReady = 2,
  SpindownActive = 3,
}

export enum ZeZidoCommandResult {
  None = 0,
  Success = 1,
  NotSupported = 2,
  InvalidRequest = 3,
  CalibrationResult = 4,
  UnknownError = 5,
}

/** The results by the number that a packet gives them. */
const COMMAND_RESULTS: Readonly<Record<number, ZeZidoCommandResult>> = {
  1: ZeZidoCommandResult.Success,
  2: ZeZidoCommandResult.NotSupported,
  3: ZeZidoCommandResult.InvalidRequest,
  10: ZeZidoCommandResult.CalibrationResult,
  15: ZeZidoCommandResult.UnknownError,
};

export enum ZeZidoSpindownResult {
  Unknown = 0,
  Success = 1,
  TooFast = 2,
  TooSlow = 3,
  Middle = 4,
}

enum ZeZidoCommand {
  SetName = 2,
  StartCalibration = 3,
  StopCalibration = 4,
  SetSpindownTime = 5,
}

export interface ZeZidoPowerData {
  /** Seconds since the Unix epoch. */
  readonly timestamp: number;
  readonly state: ZeZidoSensorState;
  readonly commandResult: ZeZidoCommandResult;
  readonly cadenceRPM: number;
  readonly speedKPH: number;
  readonly power: number;
  readonly coasting: boolean;
  readonly proFlywheel: boolean;
  /** The seconds of the last spindown, whether or not they are plausible. */
  readonly lastSpindownResultTime: number;
  /** The seconds that the power model has used: those of the last spindown, if that was plausible. */
  readonly spindownTime: number;
  readonly calibrationResult: ZeZidoSpindownResult;
}

const PACKET_LENGTH = 20;
const SYSTEM_ID_LENGTH = 6;
/** The System ID's bytes at these places point to the two of its bytes that begin a command. */
const KEY_INDEXES = [3, 5];
const TICKS_PER_SECOND = 32_768;
/** Kilometres per hour at one revolution a tick. */
const SPEED_FACTOR = 19_974.826517;
const MILES_PER_KILOMETRE = 0.621371;

/** Each row orders the positions 1 to 19. The top bits of a packet's first byte choose the row. */
const POSITIONS = [
  [14, 15, 12, 16, 11, 5, 17, 3, 2, 1, 19, 13, 6, 4, 8, 9, 10, 18, 7],
  [12, 14, 8, 11, 16, 4, 7, 13, 18, 1, 3, 19, 6, 15, 9, 5, 10, 17, 2],
  [11, 5, 1, 9, 4, 18, 7, 15, 6, 2, 10, 12, 16, 3, 14, 13, 19, 17, 8],
  [13, 5, 18, 1, 3, 12, 15, 10, 14, 19, 16, 8, 6, 11, 2, 9, 4, 17, 7],
];

/** The seconds of a spindown, from `min` to `max`, tell which flywheel is fitted. */
const STANDARD = {
  min: 1.5,
  max: 2,
  powerSlopeOffset: 4.55,
  dragSlopeOffset: -0.1425,
  yIntercept: 236.2,
  coastingAlpha: 200,
};
const PRO = {
  min: 4.7,
  max: 6.5,
  powerSlopeOffset: 2.62,
  dragSlopeOffset: -0.021,
  yIntercept: 104.97,
  coastingAlpha: 20,
};
const DEFAULT_SPINDOWN_TIME = (STANDARD.min + STANDARD.max) / 2;

interface Rotation {
  readonly ticks: number;
  readonly revolutions: number;
}

/** Null for a packet or a System ID of the wrong length. */
export function processZeZidoPower(
  received: Uint8Array,
  systemId: Uint8Array,
  cadences = sharedCadences,
): ZeZidoPowerData | null {
  if (received.length !== PACKET_LENGTH) return complain('ERROR Invalid zeZido Data');
  if (systemId.length !== SYSTEM_ID_LENGTH) return complain('ERROR Invalid zeZido System Id');
  const timestamp = Date.now() / 1000;
  const packet = deobfuscateBytes(received);
  const field = (start: number, width: number) => toNumber(packet.subarray(start, start + width));
  const present = { ticks: field(4, 4), revolutions: field(8, 1) };
  const reference = { ticks: field(9, 4), revolutions: field(13, 1) };
  const lastSpindownResultTime = field(16, 4) / TICKS_PER_SECOND;
  const flywheel = flywheelOf(lastSpindownResultTime);
  const spindownTime = flywheel ? lastSpindownResultTime : DEFAULT_SPINDOWN_TIME;
  const speedKPH = speedForTicks(present);
  const coasting = alpha(present, reference) > (flywheel ?? STANDARD).coastingAlpha;
  return {
    timestamp,
    state: (field(0, 1) >> 4) & 0b11,
    commandResult: COMMAND_RESULTS[field(0, 1) & 0b1111] ?? ZeZidoCommandResult.None,
    cadenceRPM: cadences.adjustCadence(field(14, 2), timestamp),
    speedKPH,
    power: coasting ? 0 : powerForSpeed(speedKPH, spindownTime),
    coasting,
    proFlywheel: flywheel === PRO,
    lastSpindownResultTime,
    spindownTime,
    calibrationResult: resultForSpindown(lastSpindownResultTime),
  };
}

export function getZeZidoCalibrationStartData(systemId: Uint8Array): Uint8Array {
  if (systemId.length !== SYSTEM_ID_LENGTH) complain('ERROR Invalid ZeZido System Id');
  return Uint8Array.of(...commandKeyForSystemId(systemId), ZeZidoCommand.StartCalibration);
}

function commandKeyForSystemId(systemId: Uint8Array): number[] {
  return KEY_INDEXES.map((index) => systemId.at((systemId.at(index) ?? 0) % SYSTEM_ID_LENGTH) ?? 0);
}

function deobfuscateBytes(received: Uint8Array): Uint8Array {
  const head = received[0]!;
  const row = (step: number) => POSITIONS[((head >> 6) + step) % POSITIONS.length]!;
  const [first, second] = [row(1), row(2)];
  const unmasked = row(0).map((position) => received[position]! ^ (first[position - 1]! + second[position - 1]!));
  return Uint8Array.of(head, ...unmasked);
}

function speedForTicks({ ticks, revolutions }: Rotation): number {
  return ticks === 0 ? 0 : (SPEED_FACTOR * revolutions) / ticks;
}

/** How sharply the roller slows down, or 0 if it does not. */
function alpha(present: Rotation, reference: Rotation): number {
  if (present.ticks === 0 || reference.ticks === 0) return 0;
  const lengthening = present.ticks / present.revolutions - reference.ticks / reference.revolutions;
  return lengthening > 0 ? (speedForTicks(reference) - speedForTicks(present)) * lengthening : 0;
}

function flywheelOf(spindownTime: number) {
  return [STANDARD, PRO].find(({ min, max }) => spindownTime >= min && spindownTime <= max);
}

function powerForSpeed(speedKPH: number, spindownTime: number): number {
  const mph = MILES_PER_KILOMETRE * speedKPH;
  const base = 5.24482 * mph + 0.019168 * mph ** 3;
  if (base === 0) return 0;
  const { powerSlopeOffset, dragSlopeOffset, yIntercept } = flywheelOf(spindownTime) ?? STANDARD;
  const milliseconds = 1000 * spindownTime;
  return Math.max(
    0,
    base + powerSlopeOffset * milliseconds * base * 0.00001 + dragSlopeOffset * milliseconds + yIntercept,
  );
}

function resultForSpindown(seconds: number): ZeZidoSpindownResult {
  if (flywheelOf(seconds)) return ZeZidoSpindownResult.Success;
  if (seconds < STANDARD.min) return ZeZidoSpindownResult.TooFast;
  return seconds > PRO.max ? ZeZidoSpindownResult.TooSlow : ZeZidoSpindownResult.Middle;
}

/** In the mean, the newest cadence counts this many times. */
const CADENCE_BUFFER_WEIGHT = 2;
const LONGEST_PAUSE_SECONDS = 2;

/** The maker's smoothing. After a pause it goes on averaging the old samples until new ones have pushed them out. */
export class CadenceHistory {
  /** Newest first. */
  private readonly cadenceBuffer: [newest: number, second: number, third: number] = [0, 0, 0];
  private countSincePause = 0;
  private newestTime = -Infinity;

  adjustCadence(rawCadence: number, seconds: number): number {
    if (rawCadence === 0) return 0;
    if (seconds - this.newestTime > LONGEST_PAUSE_SECONDS) this.countSincePause = 0;
    this.newestTime = seconds;
    this.cadenceBuffer.copyWithin(1, 0, this.countSincePause++);
    this.cadenceBuffer[0] = 0.8652 * rawCadence + 5.2617;
    const [newest, second, third] = this.cadenceBuffer;
    return (CADENCE_BUFFER_WEIGHT * newest + second + third) / (CADENCE_BUFFER_WEIGHT + 2);
  }
}

const sharedCadences = new CadenceHistory();

function complain(line: string): null {
  console.debug(line);
  return null;
}
