/*
 * Draws one of two fixed silhouettes as an SVG, coloured by inside or outside, with the logo in
 * the lower left corner.
 */
import { Logo } from '@app/components/logo/Logo';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';

/**
 * The paths use the 184 by 113 units of the `viewBox` and start and end on its bottom edge, y 113.
 * A key added here also becomes a valid value for `intervals`.
 */
const PROFILES = {
  hard: 'M0 113V86.33H21.65V59.67H54.12V86.33H75.76V46.33H108.23V86.33H129.88V33H162.35V86.33H184V113Z',
  endurance: 'M0 113V90.94L22 77H65L72 81.65H112L119 77H162L184 90.94V113Z',
};

export interface WorkoutChartImageProps {
  readonly variant: 'inside' | 'outside';
  readonly intervals: keyof typeof PROFILES;
}

/** Stands for a workout that has not been chosen yet. It fills its parent. */
export function WorkoutChartImage({ variant, intervals }: WorkoutChartImageProps) {
  return (
    <View aria-hidden style={StyleSheet.absoluteFill}>
      <Svg viewBox="0 0 184 113" preserveAspectRatio="none" width="100%" height="100%">
        <Path d={PROFILES[intervals]} fill={variant === 'inside' ? colors.blue5 : colors.green3} />
      </Svg>
      <Logo type="icon" size={12} style={styles.logo} />
    </View>
  );
}

const styles = StyleSheet.create({
  logo: { position: 'absolute', left: 4, bottom: 4 },
});
