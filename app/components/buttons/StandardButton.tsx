/*
 * Builds the two button frames from one factory, so that they differ only in the pressable
 * underneath. Each render merges a style list from the variant's face, the level's size and the
 * state flags, then puts a `TouchTarget` behind the children to widen the touch area.
 */
import type { ComponentType } from 'react';
import { type StyleProp, TouchableOpacity, type TouchableOpacityProps, type ViewStyle } from 'react-native';
import { colors } from '../theme/colors';
import { buttonBase, buttonFaces, disabledFace, LABEL_ROOM } from './buttonFaces';
import { TouchableOpacityScrollable } from './TouchableOpacityScrollable';
import { TouchTarget } from './TouchTarget';

export type ButtonVariant = 'primary' | 'secondary' | 'temp';
export type ButtonLevel = 'small' | 'medium' | 'large';

export interface StandardButtonProps extends TouchableOpacityProps {
  readonly variant?: ButtonVariant;
  readonly level?: ButtonLevel;
  readonly isSquare?: boolean;
  readonly isActive?: boolean;
  readonly stretch?: 'wide' | 'fullWidth';
}

const sizes = {
  small: { minHeight: 24, paddingHorizontal: 8 },
  medium: { minHeight: 34, paddingHorizontal: 16 },
  large: { minHeight: 44, paddingHorizontal: 20 },
} as const;

/**
 * These follow `buttonBase` and the square width in the list, so `fullWidth` replaces
 * `fit-content`, while `wide` sets only a floor that longer content can exceed.
 */
const widths: Record<string, ViewStyle> = {
  wide: { minWidth: 200 },
  fullWidth: { alignSelf: 'stretch', width: '100%' },
};

function themedButton(Pressable: ComponentType<TouchableOpacityProps>) {
  return function ThemedPressable(props: StandardButtonProps) {
    const {
      variant = 'secondary',
      level = 'medium',
      isSquare,
      isActive,
      stretch,
      disabled,
      style,
      children,
      ...rest
    } = props;
    const size = sizes[level];
    // Later entries win, so the order matters. A small square button takes its width of 24 from
    // `minHeight` and drops the side padding, and the red border of `isActive` has to follow the
    // face, which sets a border colour too. The caller's `style` overrides everything.
    const frame: StyleProp<ViewStyle> = [
      buttonBase,
      buttonFaces[variant].frame,
      size,
      { paddingVertical: LABEL_ROOM },
      isSquare && { width: size.minHeight, paddingHorizontal: 0 },
      isActive && { borderColor: colors.red },
      widths[stretch ?? ''],
      disabled && disabledFace,
      style,
    ];
    return (
      <Pressable activeOpacity={0.6} accessibilityRole="button" {...rest} disabled={disabled} style={frame}>
        <TouchTarget />
        {children}
      </Pressable>
    );
  };
}

/** The frame of a `ThemedButton`, for a button with content of its own. */
export const StandardButton = themedButton(TouchableOpacity);
/** The same inside a scrolling list. */
export const ScrollableButton = themedButton(TouchableOpacityScrollable);
