/*
 * Checks how plan names are cut into family and volume, including names that must stay whole.
 */
import { expect, it } from 'vitest';
import { familyName, volumeName } from './planNames';

it.each([
  ['Off-Road Build - Low Volume', 'Off-Road Build'],
  ['Gran Fondo', 'Gran Fondo'],
])('the plan "%s" belongs to the family "%s"', (displayName, family) => {
  expect(familyName({ displayName })).toBe(family);
});

// The last case ends in a word, not a numeral, so nothing may be removed.
it.each([
  ['Mid Volume III', 'Mid Volume'],
  ['Volume Intermedio II', 'Volume Intermedio'],
  ['Hohe Intensität', 'Hohe Intensität'],
])('the short name "%s" loses only its numeral', (displayShortName, volume) => {
  expect(volumeName({ displayShortName })).toBe(volume);
});
