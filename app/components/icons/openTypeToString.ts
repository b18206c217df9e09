/*
 * Turns an open type into its English name, or empty text without one.
 */
import { OpenType } from '@app/core/enumerations';

const names: Partial<Record<OpenType, string>> = {
  [OpenType.GroupRide]: 'Group Ride',
  [OpenType.SoloRide]: 'Solo Ride',
};

export const openTypeToString = (openType: OpenType): string => names[openType] ?? '';
