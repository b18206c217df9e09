/*
 * Translates external workout providers between name and number through the entries of their
 * enumeration.
 */
import { ExternalWorkoutProviderType } from '@app/core/enumerations';

/** A provider's number for its name, and its name for its number. */
export function toExternalWorkoutProviderType(value: string): ExternalWorkoutProviderType | undefined;
export function toExternalWorkoutProviderType(value: number): string | undefined;
export function toExternalWorkoutProviderType(
  value: string | number,
): ExternalWorkoutProviderType | string | undefined {
  // A numeric enumeration holds its names and its numbers as keys, so one search serves both
  // directions. Numbers are compared as text.
  const found = Object.entries(ExternalWorkoutProviderType).find(([key]) => key === String(value));
  return found?.[1];
}

export function toExternalWorkoutProviderTypes(
  names: readonly string[] | null | undefined,
): ExternalWorkoutProviderType[] {
  // An unknown name becomes an empty list, which flatMap drops, so the result can be shorter than
  // the input.
  return (names ?? []).flatMap((name) => toExternalWorkoutProviderType(name) ?? []);
}
