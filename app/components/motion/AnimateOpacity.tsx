import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

export interface AnimateOpacityProps {
  readonly direction?: 'fade-in' | 'fade-out';
  readonly duration?: number;
  readonly delay?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
  readonly children?: ReactNode;
}

/** Fades its children once, when first shown. Later changes of its properties neither restart nor change the fade. */
export function AnimateOpacity(props: AnimateOpacityProps) {
  const { direction = 'fade-in', duration = 300, delay = 0, style, testID, children } = props;
  const [fade] = useState([fades[direction], { animationDuration: `${duration}ms`, animationDelay: `${delay}ms` }]);
  return (
    <View testID={testID} style={[style, fade]}>
      {children}
    </View>
  );
}

const timing = { animationTimingFunction: 'ease-in-out', animationFillMode: 'both' };

const fades = StyleSheet.create({
  'fade-in': { ...timing, animationKeyframes: { from: { opacity: 0 }, to: { opacity: 1 } } },
  // What has faded out is gone for the screen reader and the keyboard too.
  'fade-out': { ...timing, animationKeyframes: { from: { opacity: 1 }, to: { opacity: 0, visibility: 'hidden' } } },
});
