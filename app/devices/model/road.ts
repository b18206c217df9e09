// The road that a trainer imitates if the rider is to set the pace, and it can set no resistance.

import { StandardLevel } from '@app/core/enumerations';

const RIDER_AND_BICYCLE = 85;
export const ROLLING_RESISTANCE = 0.004;
/** Kilograms per metre. */
export const AIR_RESISTANCE = 0.51;

/** In percent. The usual level is flat, and each higher one climbs a little more. */
export function gradeOf(level: StandardLevel): number {
  return (level - StandardLevel.Three) / 2;
}

/** What it takes to ride at this speed in km/h, in whole watts. */
export function roadPower(speed: number, level: StandardLevel): number {
  const metresPerSecond = speed / 3.6;
  const slope = RIDER_AND_BICYCLE * 9.81 * (ROLLING_RESISTANCE + gradeOf(level) / 100);
  return Math.round(metresPerSecond * (slope + (AIR_RESISTANCE / 2) * metresPerSecond ** 2));
}
