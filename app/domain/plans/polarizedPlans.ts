/**
 * Lists six plan ids, 252 to 257, and tells whether a given id is among them.
 */
export const POLARIZED_LV_8_WEEK = 252;
export const POLARIZED_MV_8_WEEK = 253;
export const POLARIZED_HV_8_WEEK = 254;
export const POLARIZED_LV_4_WEEK = 255;
export const POLARIZED_MV_4_WEEK = 256;
export const POLARIZED_HV_4_WEEK = 257;

export const allPolarized: readonly number[] = [
  POLARIZED_LV_8_WEEK,
  POLARIZED_MV_8_WEEK,
  POLARIZED_HV_8_WEEK,
  POLARIZED_LV_4_WEEK,
  POLARIZED_MV_4_WEEK,
  POLARIZED_HV_4_WEEK,
];

export function isPolarizedPlan(id: number | null | undefined): boolean {
  // The type test turns away null and undefined before the list is searched.
  return typeof id === 'number' && allPolarized.includes(id);
}
