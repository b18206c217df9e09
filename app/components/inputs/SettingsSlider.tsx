/*
 * Puts the platform's range input into the app's colours. `style` goes to the wrapping view, while
 * every other prop reaches the input unchanged.
 */
import { RangeInput, type RangeInputProps } from '@platform/controls/RangeInput';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { colors } from '../theme/colors';

export interface SettingsSliderProps extends Omit<RangeInputProps, 'colors'> {
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * Created once, so each render hands over the same object.
 */
const face = { filled: colors.red, track: colors.grey6, thumb: colors.white };

export function SettingsSlider({ style, ...rest }: SettingsSliderProps) {
  return (
    <View style={style}>
      <RangeInput {...rest} colors={face} />
    </View>
  );
}
