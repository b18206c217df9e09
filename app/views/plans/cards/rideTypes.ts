/*
 * Converts between the one ride type shown in the picker and the pair of isOutside and openType,
 * and names each type for display.
 */
import { OpenType, RideType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';

/** What the rider can change on the card of a ride. */
export interface RideChanges {
  readonly onIsOutsideChange: (isOutside: boolean) => void;
  /** Null stands for the prescribed duration. */
  readonly onPreferredDurationChange: (minutes: number | null) => void;
  readonly onOpenTypeChange: (openType: OpenType) => void;
}

/**
 * Both VL types map to None, so only isOutside tells them apart.
 */
const OPEN_TYPES: Record<RideType, OpenType> = {
  [RideType.VLIndoor]: OpenType.None,
  [RideType.VLOutdoor]: OpenType.None,
  [RideType.GroupRide]: OpenType.GroupRide,
  [RideType.SoloRide]: OpenType.SoloRide,
};

/**
 * A group or solo ride wins over isOutside, which counts only for the remaining open types.
 */
export function openTypeToRideType(openType: OpenType, isOutside = false): RideType {
  if (openType === OpenType.GroupRide) return RideType.GroupRide;
  if (openType === OpenType.SoloRide) return RideType.SoloRide;
  return isOutside ? RideType.VLOutdoor : RideType.VLIndoor;
}

/** A plan keeps a ride's type in two fields. */
export function reportRideType(rideType: RideType, changes: RideChanges): void {
  // Both callbacks run for each choice, so neither field keeps a stale value: GroupRide reports
  // false and then OpenType.GroupRide, VLOutdoor reports true and then None.
  changes.onIsOutsideChange(rideType === RideType.VLOutdoor);
  changes.onOpenTypeChange(OPEN_TYPES[rideType]);
}

export function localizeRideType(rideType: RideType): string {
  switch (rideType) {
    case RideType.VLIndoor:
      return tStr('Inside');
    case RideType.VLOutdoor:
      return tStr('Outside');
    case RideType.GroupRide:
      return tStr('Group Ride');
    case RideType.SoloRide:
      return tStr('Solo Ride');
  }
}
