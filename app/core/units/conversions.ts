/*
 * Supplies the factors and small functions with which the unit classes and formatters convert
 * lengths, weights and times. The functions keep no state and, apart from rounding on request,
 * return the full floating-point result.
 */
import { roundDecimal } from '../tools/numbers';

export const milesPerKilometer = 0.6213712;
/**
 * Derived as a reciprocal, like the other inverse factors, so that converting there and back
 * returns the starting value up to floating-point error.
 */
export const kilometersPerMile = 1 / milesPerKilometer;
export const feetPerMeter = 3.28084;
export const metersPerFoot = 1 / feetPerMeter;
export const yardsPerMeter = 1.09361;
export const metersPerYard = 1 / yardsPerMeter;
export const yardsPerKilometer = 1093.61;
export const metersPerMile = 1609.344;
export const secondsPerHour = 3600;
export const kilometersPerMeter = 0.001;

const POUNDS_PER_KILOGRAM = 2.20462262185;

export const roundUnits = roundDecimal;

export const secondsToMilliseconds = (seconds: number): number => seconds * 1000;
export const millisecondsToSeconds = (milliseconds: number): number => milliseconds / 1000;

export const kilogramsToPounds = (kilograms: number): number => kilograms * POUNDS_PER_KILOGRAM;
/**
 * Dividing by the same factor keeps the two directions consistent when one constant changes.
 */
export const poundsToKilograms = (pounds: number): number => pounds / POUNDS_PER_KILOGRAM;
export const kgToLbs = kilogramsToPounds;
export const lbsToKg = poundsToKilograms;

export const metersToFeet = (meters: number): number => meters * feetPerMeter;
export const kilometersToMiles = (kilometers: number): number => kilometers * milesPerKilometer;

/** The result is rounded only if `decimals` is given. */
export function kmToMiles(kilometers: number, decimals?: number): number {
  const miles = kilometersToMiles(kilometers);
  // Comparing with undefined lets 0 decimals count as a request: 1 km is 0.6213712 miles, 0.62
  // with two decimals and 1 with none.
  return decimals === undefined ? miles : roundUnits(miles, decimals);
}

/** How the file of an activity was decoded. */
export enum DecodeType {
  None = 0,
  Fit = 1,
  Strava = 2,
}

/** The pool decides whether a swim is shown in metres or in yards. */
export enum PoolLengthUnit {
  Metric = 'Metric',
  Statute = 'Statute',
}
