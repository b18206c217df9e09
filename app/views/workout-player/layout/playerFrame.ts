import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { HEADER_HEIGHT } from '@app/components/side-panel/blocks/HeaderContainer';
import { isTablet } from '@platform/device/startFlags';
import type { ViewStyle } from 'react-native';
import type { WorkoutPlayerViewModel } from '../model/WorkoutPlayerViewModel';

export interface PlayerProps {
  readonly viewModel: WorkoutPlayerViewModel;
}

export const WORKOUT_HEADER_HEIGHT = HEADER_HEIGHT;
export const WORKOUT_FOOTER_HEIGHT = isTablet ? 56 : 44;
/** What the button that extends a warm-up or a cool-down takes of the top of its band, at the right. */
export const EXTEND_BUTTON_HEIGHT = MIN_TOUCH_SIDE + 8;

const band = (from: number, to: number): ViewStyle => ({
  position: 'absolute',
  left: 0,
  right: 0,
  top: `${from * 100}%`,
  bottom: `${(1 - to) * 100}%`,
});

const PORTRAIT = { upper: band(0, 2 / 3), middle: band(1 / 3, 2 / 3), lower: band(2 / 3, 1) };
const LANDSCAPE = { upper: band(0, 1 / 2), middle: band(1 / 2, 1), lower: band(1 / 2, 1) };

/**
 * Where an overlay lies. In portrait the stats, the interval and the whole course take a third each. In landscape there
 * is no interval section, and what belongs over it lies over the course. Only the play panel ever covers the stats.
 */
export function bandsOf({ isPortrait }: WorkoutPlayerViewModel) {
  return isPortrait ? PORTRAIT : LANDSCAPE;
}
