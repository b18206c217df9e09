import { Children, isValidElement, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { colors } from '../theme/colors';

export interface SkeletonContentProps {
  readonly containerStyle?: StyleProp<ViewStyle>;
  /** Plain boxes that give only sizes, margins and corner radii. */
  readonly children?: ReactNode;
}

/** Renders each child as a placeholder for content that is still loading. */
export function SkeletonContent({ containerStyle, children }: SkeletonContentProps) {
  const boxes = Children.toArray(children).filter((child) => isValidElement<{ style?: StyleProp<ViewStyle> }>(child));
  return (
    <View aria-hidden style={[styles.breathing, containerStyle]}>
      {boxes.map((box) => (
        <View key={box.key} style={[styles.block, box.props.style]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { backgroundColor: colors.grey5, borderRadius: 2 },
  // Slow and faint, so that it does not draw attention.
  breathing: {
    animationKeyframes: { from: { opacity: 1 }, to: { opacity: 0.55 } },
    animationDuration: '1200ms',
    animationTimingFunction: 'ease-in-out',
    animationDirection: 'alternate',
    animationIterationCount: 'infinite',
  },
});
