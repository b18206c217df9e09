import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Circle, Path, Svg } from 'react-native-svg';
import { colors } from '../theme/colors';

export interface ErrorIconProps {
  readonly size?: number;
  readonly style?: StyleProp<ViewStyle>;
}

export function ErrorIcon({ size = 16, style }: ErrorIconProps) {
  return (
    <View style={[{ width: size, height: size }, style]}>
      <Svg viewBox="0 0 48 48" width="100%" height="100%">
        <Circle cx={24} cy={24} r={24} fill={colors.error} />
        <Path d="M20.5 11h7l-1.2 16.5h-4.6z" fill={colors.white} />
        <Circle cx={24} cy={34} r={3.2} fill={colors.white} />
      </Svg>
    </View>
  );
}
