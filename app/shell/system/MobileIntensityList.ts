/*
 * Adds a translated label to each training intensity for display.
 */
import type { IIntensityList } from '@app/core/training/IIntensityList';
import { intensities } from '@app/core/training/trainingStress';
import { tStr } from '@app/core/translation/tStr';

/**
 * Functions, so that a text is looked up when a list is built and not when the module loads.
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

export class MobileIntensityList implements IIntensityList {
  /**
   * Each level's value needs an entry in `LABELS`; a missing one would throw here. The texts stay
   * in the language of the moment of construction.
   */
  readonly intensities = intensities.map((level) => ({ ...level, text: LABELS[level.value]! }));
}
