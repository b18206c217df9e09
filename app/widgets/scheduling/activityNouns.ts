import { ActivityType } from '@app/core/enumerations';
import { type MessageId, messageId, textOf, tStr } from '@app/core/translation/tStr';

type LetterCase = 'lcase' | 'title' | 'cap-first';

const NOUNS: Partial<Record<ActivityType, () => string>> = {
  [ActivityType.Cycling]: () => tStr('ride'),
  [ActivityType.EBiking]: () => tStr('e-ride'),
  [ActivityType.Running]: () => tStr('run'),
  [ActivityType.Swimming]: () => tStr('swim'),
  [ActivityType.Walking]: () => tStr('walk'),
  [ActivityType.Hiking]: () => tStr('hike'),
};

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

export function shortActivityNoun(type: ActivityType, letterCase?: LetterCase): string {
  return inCase(NOUNS[type]?.() ?? tStr('activity'), letterCase);
}

/** The sport's name in words: "Stand Up Paddle Boarding". */
export function longActivityAdjective(type: ActivityType, letterCase?: LetterCase): string {
  return inCase(textOf(SPORTS[type] ?? SPORTS[ActivityType.Unknown]), letterCase);
}

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

function inCase(text: string, letterCase?: LetterCase): string {
  if (letterCase === 'lcase') return text.toLowerCase();
  if (letterCase === 'title') return text.replace(/\S+/g, capitalized);
  return letterCase === 'cap-first' ? capitalized(text) : text;
}
