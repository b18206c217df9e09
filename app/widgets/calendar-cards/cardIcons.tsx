import { Icon } from '@app/components/icons/Icon';
import { sign } from '@app/components/icons/sign';
import { IntegrationTokenType } from '@app/core/enumerations';
import { Path, Svg } from 'react-native-svg';
import { OverlayIcon } from '../workout-card/cardLayout';

/** A bed, with three letters Z rising above it. */
export const RestIcon = sign(
  'M11 22h22v7h-2v-4h-8v4h-2v-4h-8v4h-2zM9 30h26v9h-2v-3H11v3H9z' +
    'M22 16h4v1l-2.4 2H26v1h-4v-1l2.4-2H22zM28 13h5v1.2L30 17h3v1.2h-5V17l3-2.8h-3zM34.5 9h6v1.4l-3.8 3.7h3.8v1.4h-6v-1.4l3.8-3.7h-3.8z',
);

/** A stack of three cards, with a bar chart on the one in front. */
export const OndeckIcon = sign(
  'M16 2h30v30h-3V5H16zM9 9h30v30h-3V12H9zM2 16h30v30H2zM5 19v24h24V19zM8 38h18v2H8zM9 31h4v7H9zM15 23h4v15h-4zM21 28h4v10h-4z',
  18,
);

const WATCH = 'M15 0h18l2 8h1a5 5 0 0 1 5 5v22a5 5 0 0 1-5 5h-1l-2 8H15l-2-8h-1a5 5 0 0 1-5-5V13a5 5 0 0 1 5-5h1z';

export const WatchIcon = sign(`${WATCH}M11 12v24h26V12z`);
export const WatchCheckmarkIcon = sign(`${WATCH}M13 25l8 8l14-14l-4-4l-10 10l-4-4z`);

export function StravaLogo({ size, color }: { readonly size: number; readonly color?: 'brand' | 'white' }) {
  const [upper, lower] = color === 'brand' ? ['#f74d00', '#fea681'] : ['#fff', '#fff'];
  return (
    <Svg viewBox="0 0 48 48" width={size} height={size} aria-hidden>
      <Path d="M21 1l14 27h-8l-6-12l-6 12H7z" fill={upper} />
      <Path d="M31 47L21 28h6l4 8l4-8h6z" fill={lower} />
    </Svg>
  );
}

/** Marks a ride or activity that came from an outside service. */
export function ProviderIcon({ externalSource }: { readonly externalSource: IntegrationTokenType | null }) {
  if (externalSource !== IntegrationTokenType.Strava && externalSource !== IntegrationTokenType.Apple) return null;
  const isStrava = externalSource === IntegrationTokenType.Strava;
  return (
    <OverlayIcon>
      {isStrava ? <StravaLogo size={12} color="brand" /> : <WatchCheckmarkIcon color="white" />}
    </OverlayIcon>
  );
}

/** Marks a catalogue workout that was ridden outside. */
export function CatalogueBadge() {
  return (
    <OverlayIcon>
      <Icon name="vl" size={12} color="red2" allowFontScaling={false} />
    </OverlayIcon>
  );
}
