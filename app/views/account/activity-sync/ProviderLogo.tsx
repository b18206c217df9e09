/*
 * Draws the logo of an outside service as a square of any size. Strava has a component of its own;
 * the others are a white path on a coloured ground, looked up by provider. A provider without an
 * entry draws nothing.
 */
import { colors } from '@app/components/theme/colors';
import { IntegrationTokenType } from '@app/core/enumerations';
import { StravaLogo } from '@app/widgets/calendar-cards/cardIcons';
import Svg, { Path, Rect } from 'react-native-svg';

/** These are drawings of our own, which only hint at each service's mark. */
const MARKS: Partial<Record<IntegrationTokenType, { readonly ground: string; readonly path: string }>> = {
  [IntegrationTokenType.Garmin]: { ground: '#0a74b8', path: 'M24 12l14 23H10z' },
  [IntegrationTokenType.TrainingPeaks]: { ground: '#1c4f8f', path: 'M7 35l11-18l6 9l6-13l11 22z' },
  [IntegrationTokenType.Wahoo]: {
    ground: colors.grey6,
    path: 'M8 16h5l4 11l5-11h4l5 11l4-11h5l-7 18h-4l-5-11l-5 11h-4z',
  },
  [IntegrationTokenType.Dropbox]: {
    ground: '#0a5ce6',
    path: 'M16 12l8 5l-8 5l-8-5zM32 12l8 5l-8 5l-8-5zM16 23l8 5l-8 5l-8-5zM32 23l8 5l-8 5l-8-5zM24 30l8 5l-8 5l-8-5z',
  },
};

/**
 * The paths use a grid of 48 by 48, which the view box scales to the wanted size, so a new path
 * has to fit that grid. Screen readers skip the drawing.
 */
export function ProviderLogo({ provider, size }: { readonly provider: IntegrationTokenType; readonly size: number }) {
  if (provider === IntegrationTokenType.Strava) return <StravaLogo size={size} color="brand" />;
  const mark = MARKS[provider];
  if (!mark) return null;
  return (
    <Svg viewBox="0 0 48 48" width={size} height={size} aria-hidden>
      <Rect width={48} height={48} rx={2} fill={mark.ground} />
      <Path d={mark.path} fill={colors.white} />
    </Svg>
  );
}
