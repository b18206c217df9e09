import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';

type LetterCase = 'lcase' | 'title' | 'cap-first';

const NOUNS: Partial<Record<ActivityType, () => string>> = {
  [ActivityType.Cycling]: () => tStr('ride'),
  [ActivityType.EBiking]: () => tStr('e-ride'),
  [ActivityType.Running]: () => tStr('run'),
  [ActivityType.Swimming]: () => tStr('swim'),
  [ActivityType.Walking]: () => tStr('walk'),
  [ActivityType.Hiking]: () => tStr('hike'),
};

export function shortActivityNoun(type: ActivityType, letterCase?: LetterCase): string {
  return inCase(NOUNS[type]?.() ?? tStr('activity'), letterCase);
}

/** The sport's name in words: "Stand Up Paddle Boarding". */
export function longActivityAdjective(type: ActivityType, letterCase?: LetterCase): string {
  return inCase(tStr(ActivityType[type].replace(/\B(?=[A-Z])/g, ' ')), letterCase);
}

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

function inCase(text: string, letterCase?: LetterCase): string {
  if (letterCase === 'lcase') return text.toLowerCase();
  if (letterCase === 'title') return text.replace(/\S+/g, capitalized);
  return letterCase === 'cap-first' ? capitalized(text) : text;
}
