/*
 * Gives its children a surface with two stacked shadows: the outer view casts the wide, faint one,
 * and a view laid under the children casts the tighter, darker one.
 */
import type { Ref } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { colors, type ColorName } from '../theme/colors';

export interface ShadowProps extends ViewProps {
  readonly size: 'small' | 'medium' | 'large';
  readonly backgroundColor?: ColorName;
  readonly ref?: Ref<View>;
}

/**
 * For example, shadow(2, 4, 0.12) gives "0 2px 4px rgba(0, 0, 0, 0.12)".
 */
const shadow = (down: number, blur: number, opacity: number): ViewStyle => ({
  boxShadow: `0 ${down}px ${blur}px rgba(0, 0, 0, ${opacity})`,
});

const layers = {
  small: { inner: shadow(2, 4, 0.12), outer: shadow(2, 8, 0.08) },
  medium: { inner: shadow(4, 8, 0.12), outer: shadow(8, 16, 0.08) },
  large: { inner: shadow(4, 32, 0.12), outer: shadow(12, 40, 0.08) },
};

/**
 * The caller's style goes only to the outer view and comes last there, so it can replace the outer
 * shadow and background, but not those of the inner view.
 */
export function Shadow({ size, backgroundColor, style, children, ...rest }: ShadowProps) {
  const { inner, outer } = layers[size];
  const surface = backgroundColor && { backgroundColor: colors[backgroundColor] };
  return (
    <View {...rest} style={[outer, surface, style]}>
      <View style={[styles.inner, inner, surface]} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  // Rounded like the outer layer, whatever its caller chose.
  inner: { ...StyleSheet.absoluteFill, borderRadius: 'inherit' as unknown as number },
});
