/*
 * Picks the icon of an activity. The open type is looked at first: a group ride gets its own
 * drawing, another open ride a bicycle, and the activity type counts only when there is no open
 * type.
 */
import { ActivityType, OpenType } from '@app/core/enumerations';
import { GroupRideIcon } from './GroupRideIcon';
import { Icon, type IconProps } from './Icon';
import type { GlyphName } from './unicodes';

export interface ActivityTypeIconProps extends Omit<IconProps, 'name'> {
  readonly activityType?: ActivityType;
  readonly openType?: OpenType;
}

const glyphs: Partial<Record<ActivityType, GlyphName>> = {
  [ActivityType.Running]: 'run',
  [ActivityType.Cycling]: 'bicycle',
  [ActivityType.Swimming]: 'swim',
};

export default function ActivityTypeIcon({ activityType, openType = OpenType.None, ...rest }: ActivityTypeIconProps) {
  if (openType === OpenType.GroupRide) return <GroupRideIcon {...rest} />;
  // Running with `SoloRide` gives a bicycle, running with `None` the runner; a missing activity
  // type, or one without an entry above, gives `cross-training`.
  const name =
    openType === OpenType.None ? (glyphs[activityType ?? ActivityType.Unknown] ?? 'cross-training') : 'bicycle';
  return <Icon {...rest} name={name} />;
}
