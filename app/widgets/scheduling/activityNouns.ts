/*
 * Puts an activity type into words in two ways: a short noun for use within a sentence, and the
 * full name of the sport. Both tables hold something that is translated only when a function is
 * called, so the words follow the language in use at that moment.
 */
import { ActivityType } from '@app/core/enumerations';
import { type MessageId, messageId, textOf, tStr } from '@app/core/translation/tStr';

/**
 * Partial on purpose of its type: an activity without an entry, such as Golf, is called
 * "activity".
 */
const NOUNS: Partial<Record<ActivityType, () => string>> = {
  [ActivityType.Cycling]: () => tStr('ride'),
  [ActivityType.EBiking]: () => tStr('e-ride'),
  [ActivityType.Running]: () => tStr('run'),
  [ActivityType.Swimming]: () => tStr('swim'),
  [ActivityType.Walking]: () => tStr('walk'),
  [ActivityType.Hiking]: () => tStr('hike'),
};

/**
 * A full Record, so the compiler asks for an entry when a type is added to the enumeration.
 */
const SPORTS: Record<ActivityType, MessageId> = {
  [ActivityType.Unknown]: messageId('Unknown'),
  [ActivityType.Cycling]: messageId('Cycling'),
  [ActivityType.Running]: messageId('Running'),
  [ActivityType.Swimming]: messageId('Swimming'),
  [ActivityType.Other]: messageId('Other'),
  [ActivityType.Walking]: messageId('Walking'),
  [ActivityType.Hiking]: messageId('Hiking'),
  [ActivityType.StrengthTraining]: messageId('Strength Training'),
  [ActivityType.Skiing]: messageId('Skiing'),
  [ActivityType.Golf]: messageId('Golf'),
  [ActivityType.Rowing]: messageId('Rowing'),
  [ActivityType.Yoga]: messageId('Yoga'),
  [ActivityType.StandUpPaddleBoarding]: messageId('Stand Up Paddle Boarding'),
  [ActivityType.Kayaking]: messageId('Kayaking'),
  [ActivityType.EBiking]: messageId('E Biking'),
  [ActivityType.Transition]: messageId('Transition'),
  [ActivityType.Rest]: messageId('Rest'),
};

/** The noun as it stands inside a sentence. No letter is lowered, because some languages capitalise their nouns. */
export function shortActivityNoun(type: ActivityType, letterCase?: 'cap-first'): string {
  const noun = NOUNS[type]?.() ?? tStr('activity');
  // Only the first character is raised, so "e-ride" becomes "E-ride".
  return letterCase ? noun.charAt(0).toUpperCase() + noun.slice(1) : noun;
}

/** The sport's name in words: "Stand Up Paddle Boarding". */
export function longActivityAdjective(type: ActivityType): string {
  // The fallback serves values that are outside the enumeration at run time.
  return textOf(SPORTS[type] ?? SPORTS[ActivityType.Unknown]);
}
