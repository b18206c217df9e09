/*
 * Chooses the plural category for a count, with one rule for each language or group of languages.
 * A rule takes the count as number or text, and a flag that asks for the ordinal form instead.
 */
import type { PluralRule } from './Catalog';

/** A count given as text keeps its fraction digits: "1.0" is not whole, the number 1.0 is. */
const isWhole = (count: number | string) => !String(count).split('.')[1];

const english: PluralRule = (count, ordinal) => {
  if (!ordinal) return isOne(count);
  const position = Number(count);
  if (!isWhole(count) || !Number.isFinite(position)) return 'other';
  // The last two digits catch the teens: 21 gives "one", but 11 and 111 give "other".
  const [lastDigit, lastTwo] = [position % 10, position % 100];
  if (lastDigit === 1 && lastTwo !== 11) return 'one';
  if (lastDigit === 2 && lastTwo !== 12) return 'two';
  if (lastDigit === 3 && lastTwo !== 13) return 'few';
  return 'other';
};

const isOne = (count: number | string) => (Number(count) === 1 && isWhole(count) ? 'one' : 'other');

const dutchAndGerman: PluralRule = (count, ordinal) => (ordinal ? 'other' : isOne(count));

const italian: PluralRule = (count, ordinal) => {
  if (!ordinal) return isOne(count);
  // These are the Italian ordinals that begin with a vowel sound, as in "l'ottavo".
  return [8, 11, 80, 800].includes(Number(count)) ? 'many' : 'other';
};

/**
 * Unlike `isOne`, this takes the text "1.0" as one.
 */
const spanish: PluralRule = (count, ordinal) => (!ordinal && Number(count) === 1 ? 'one' : 'other');

const french: PluralRule = (count, ordinal) => {
  const value = Number(count);
  // Zero and fractions below two are singular: 1.5 gives "one", 2 gives "other".
  return (ordinal ? value === 1 : value >= 0 && value < 2) ? 'one' : 'other';
};

const portuguese: PluralRule = (count, ordinal) => {
  // Only the part before the point counts, so 1.9 is "one".
  const integerPart = Number(String(count).split('.')[0]);
  return !ordinal && (integerPart === 0 || integerPart === 1) ? 'one' : 'other';
};

/**
 * 21 gives "one", 22 "few", and 5, 11 and 12 "many"; a fraction such as 1.5 gives "other".
 */
const russian: PluralRule = (count, ordinal) => {
  const value = Math.abs(Number(count));
  if (ordinal || !isWhole(count) || !Number.isFinite(value)) return 'other';
  const [lastDigit, lastTwo] = [value % 10, value % 100];
  if (lastDigit === 1 && lastTwo !== 11) return 'one';
  if (lastDigit >= 2 && lastDigit <= 4 && (lastTwo < 12 || lastTwo > 14)) return 'few';
  return 'many';
};

const uncounted: PluralRule = () => 'other';

export const pluralRules = { english, dutchAndGerman, italian, spanish, french, portuguese, russian, uncounted };
