import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Circle, Path, Svg, type SvgProps } from 'react-native-svg';
import { colors } from '../theme/colors';

export interface CircleCheckmarkProps extends Omit<SvgProps, 'style'> {
  readonly size?: number;
  readonly style?: StyleProp<ViewStyle>;
}

export function CircleCheckmark({ size = 12, style, ...rest }: CircleCheckmarkProps) {
  return (
    <View style={[{ width: size, height: size }, style]}>
      <Svg testID="circleCheckmark" viewBox="0 0 48 48" width="100%" height="100%" {...rest}>
        <Circle cx={24} cy={24} r={24} fill={colors.green} />
        <Path
          d="M13 25l7.5 7.5L35.5 17"
          fill="none"
          stroke={colors.white}
          strokeWidth={5}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    </View>
  );
}
