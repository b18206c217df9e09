/*
 * Joins the shared intensity levels with their translated names.
 */
import { Token } from '../container/Token';
import { tStr } from '../translation/tStr';
import { intensities } from './trainingStress';

export const IIntensityListType = Token.for<MobileIntensityList>('IIntensityList');

/**
 * Functions instead of strings, so that the translation is looked up when a name is shown.
 */
const LABELS: Readonly<Record<number, () => string>> = {
  1: () => tStr('1 (Recovery)'),
  2: () => tStr('2 (Easy)'),
  3: () => tStr('3 (Smooth)'),
  4: () => tStr('4 (Moderate)'),
  5: () => tStr('5 (Tempo)'),
  6: () => tStr('6 (Uncomfortable)'),
  7: () => tStr('7 (Hard)'),
  8: () => tStr('8 (Very Hard)'),
  9: () => tStr('9 (Race Pace)'),
  10: () => tStr('10 (All Out)'),
};

/** The levels of perceived exertion, each with its name in the current language. */
export class MobileIntensityList {
  /**
   * A level needs a label under the same number. Without one, its text would be undefined.
   */
  readonly intensities = intensities.map((level) => ({ ...level, text: LABELS[level.value]! }));
}
