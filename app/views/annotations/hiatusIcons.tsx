/*
 * Builds single-colour SVG icons for time off, injury and illness from path data. The paths are
 * bound once in iconOf, and the component it returns takes only size, colour and style.
 */
import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';

export interface HiatusIconProps {
  readonly size?: number;
  readonly color: string;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * The path text serves as the key, so the paths of one icon must differ. The drawing is hidden
 * from assistive technology, so its meaning has to be given in text nearby.
 */
const iconOf = (...paths: readonly string[]) =>
  function HiatusIcon({ size = 12, color, style }: HiatusIconProps) {
    // Paths are drawn in a 48-unit box: at the default size of 12, four units make one pixel. The
    // even-odd rule turns a shape inside another into a hole, which is how the sick face gets its
    // eyes and mouth.
    return (
      <Svg aria-hidden width={size} height={size} viewBox="0 0 48 48" style={style}>
        {paths.map((path) => (
          <Path key={path} d={path} fill={color} fillRule="evenodd" />
        ))}
      </Svg>
    );
  };

/** An aeroplane takes off above a runway. */
export const TimeOffIcon = iconOf(
  'M1 21l4-1.5 5 4 9-3.5L9 6l6-2 15 12 11-4a3.7 3.7 0 0 1 2.6 7L10 33a3 3 0 0 1-3.5-1.3z',
  'M2 39h44v5H2z',
);

/** Two crossed adhesive bandages. */
export const InjuryIcon = iconOf(
  'M3 35L35 3a7 7 0 0 1 10 10L13 45A7 7 0 0 1 3 35zM24 19l-5 5 5 5 5-5z',
  'M3 13A7 7 0 0 1 13 3l8.5 8.5-10 10zM45 35a7 7 0 0 1-10 10l-8.5-8.5 10-10z',
);

/** A sick face with a drop of sweat. */
export const IllnessIcon = iconOf(
  'M21 6a20 20 0 1 0 0 40 20 20 0 0 0 0-40zM9 17l10 5-10 5v-3l4-2-4-2zM33 17l-10 5 10 5v-3l-4-2 4-2zM12 36q9-10 18 0l-3 2.5q-6-6.5-12 0z',
  'M43 0q4.5 6 4.5 9.5a4.5 4.5 0 0 1-9 0Q38.5 6 43 0z',
);
