// A new annotation starts with the colour that the rider last picked for its kind.

import { AnnotationTypes } from '@app/core/enumerations';
import type { IMemberSettingService } from '../settings/IMemberSettingService';

/**
 * The setting names are those under which riders' choices are kept, so a changed name loses a
 * saved colour. Types left out, such as StageRace, have no saved colour.
 */
const SETTING_KEYS: { readonly [type in AnnotationTypes]?: `annotationPreferredColor_${string}` } = {
  [AnnotationTypes.Note]: 'annotationPreferredColor_note',
  [AnnotationTypes.TimeOff]: 'annotationPreferredColor_timeoff',
  [AnnotationTypes.Sickness]: 'annotationPreferredColor_illness',
  [AnnotationTypes.Injury]: 'annotationPreferredColor_injury',
};

export function getPreferredColor(settings: IMemberSettingService, type: AnnotationTypes): number | null {
  const key = SETTING_KEYS[type];
  return key ? settings.value(key) : null;
}

export async function savePreferredColor(
  settings: IMemberSettingService,
  type: AnnotationTypes,
  colorId: number,
): Promise<void> {
  // A type without a key is skipped quietly, and getPreferredColor gives null for it.
  const key = SETTING_KEYS[type];
  if (key) await settings.addOrUpdate(key, colorId);
}
