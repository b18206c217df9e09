/*
 * Draws a pressable button with an optional icon, children and label. The size picks the measures
 * and the type picks the face; state flags then add styles on top, and the caller's style comes
 * last. The touchable underneath differs for scrolling lists, but is given the same props either
 * way.
 */
import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  type TextStyle,
  TouchableOpacity,
  type TouchableOpacityProps,
  type ViewStyle,
} from 'react-native';
import { Icon } from '../icons/Icon';
import type { GlyphName } from '../icons/unicodes';
import { BodyText } from '../text/BodyText';
import { colors, type ColorName } from '../theme/colors';
import { buttonBase, buttonFaces, disabledFace, LABEL_ROOM, labelStyle } from './buttonFaces';
import { TouchableOpacityScrollable } from './TouchableOpacityScrollable';
import { TouchTarget } from './TouchTarget';

export type ButtonType = 'primary' | 'secondary' | 'temp' | 'basic';
export type ButtonSize = 'small' | 'medium' | 'large' | 'auto';

export interface ButtonProps extends Omit<TouchableOpacityProps, 'disabled'> {
  readonly text?: string;
  /** Applied to the label after the kit's style, and to the icon. */
  readonly textStyle?: StyleProp<TextStyle>;
  /** Drawn between a leading icon and the label. */
  readonly children?: ReactNode;
  readonly type?: ButtonType;
  readonly size?: ButtonSize;
  readonly icon?: GlyphName;
  readonly iconSide?: 'left' | 'right';
  readonly iconColor?: ColorName;
  readonly iconStyle?: StyleProp<TextStyle>;
  readonly isActive?: boolean;
  readonly isDisabled?: boolean;
  /** Looks disabled but can be pressed, and its label stays legible. */
  readonly isMuted?: boolean;
  readonly isSquare?: boolean;
  readonly stretch?: boolean;
  /** For buttons inside scrolling lists. */
  readonly isScrollable?: boolean;
  readonly allowFontScaling?: boolean;
  readonly maxFontSizeMultiplier?: number | null;
  /** Accepted and ignored: only `isDisabled` disables a button. */
  readonly disabled?: boolean | null;
  readonly opacity?: number;
}

interface Measures {
  readonly minHeight?: number;
  readonly paddingHorizontal?: number;
  readonly side?: number;
  readonly label: number;
  readonly icon: number;
}

/**
 * `default` applies when no size is given. It matches `medium` except for an icon of 16 instead of
 * 18 and no side.
 */
const measures: Record<ButtonSize | 'default', Measures> = {
  small: { minHeight: 30, paddingHorizontal: 12, side: 30, label: 14, icon: 14 },
  medium: { minHeight: 44, paddingHorizontal: 16, side: 44, label: 18, icon: 18 },
  large: { minHeight: 56, paddingHorizontal: 32, side: 56, label: 24, icon: 24 },
  default: { minHeight: 44, paddingHorizontal: 16, label: 18, icon: 16 },
  auto: { label: 18, icon: 16 },
};

const ICON_GAP = 8;

/** The usual button. `ThemedButton` is the lower one, for rows and cards that are short of room. */
export default function Button(props: ButtonProps) {
  // The underscored names are taken out only to keep them from `rest`: passing `disabled`,
  // `opacity`, `accessible` or `importantForAccessibility` changes nothing.
  const {
    text,
    textStyle,
    children,
    type = 'secondary',
    size,
    icon,
    iconSide,
    iconColor = 'grey12',
    iconStyle,
    isActive = false,
    isDisabled = false,
    isMuted = false,
    isSquare = false,
    stretch = false,
    isScrollable = false,
    allowFontScaling = true,
    maxFontSizeMultiplier,
    style,
    disabled: _disabled,
    opacity: _opacity,
    accessible: _accessible,
    importantForAccessibility: _important,
    ...rest
  } = props;
  const measure = measures[size ?? 'default'];
  const face = buttonFaces[type];
  const isTrailing = iconSide === 'right';
  const Pressable = isScrollable ? TouchableOpacityScrollable : TouchableOpacity;

  // Later entries win, so the order ranks the flags: muted overrides the border of active,
  // disabled comes after both, and style can override them all. A small square button ends with no
  // horizontal padding and a width of 30; without a size, or with `auto`, only the padding goes.
  // `auto` has no minHeight, so it gets no vertical padding from the measures either.
  const frame: StyleProp<ViewStyle> = [
    buttonBase,
    {
      minHeight: measure.minHeight,
      paddingHorizontal: measure.paddingHorizontal,
      paddingVertical: measure.minHeight && LABEL_ROOM,
    },
    stretch && styles.stretch,
    face.frame,
    isActive && styles.active,
    isMuted && styles.muted,
    isDisabled && disabledFace,
    isSquare && { paddingHorizontal: 0 },
    isSquare && measure.side !== undefined && { width: measure.side },
    style,
  ];
  // The gap faces the label: a leading icon gets marginRight 8, a trailing one marginLeft 8.
  // Without a label, or with an empty one, there is no gap.
  const iconGap = text ? { [isTrailing ? 'marginLeft' : 'marginRight']: ICON_GAP } : null;
  // The measured size comes before textStyle, so a fontSize in textStyle changes the icon as well
  // as the label; iconStyle has the last word.
  const glyph = icon && (
    <Icon
      name={icon}
      color={face.hasFixedIcon ? 'white' : iconColor}
      style={[{ fontSize: measure.icon }, iconGap, textStyle, iconStyle]}
    />
  );

  // accessibilityLabel stands before the spread, so a button with only an icon can bring its own;
  // accessible and disabled stand after it and cannot be overridden. A muted button is not
  // disabled, so its onPress still runs.
  return (
    <Pressable
      activeOpacity={0.6}
      accessibilityRole="button"
      accessibilityLabel={text}
      {...rest}
      accessible
      importantForAccessibility="yes"
      disabled={isDisabled}
      style={frame}
    >
      <TouchTarget />
      {!isTrailing && glyph}
      {children}
      {text ? (
        <BodyText
          text={text}
          weight="semibold"
          color={isMuted ? 'grey7' : face.label}
          allowFontScaling={allowFontScaling}
          maxFontSizeMultiplier={maxFontSizeMultiplier}
          style={[labelStyle, { fontSize: measure.label }, textStyle]}
        />
      ) : null}
      {isTrailing && glyph}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  stretch: { alignSelf: 'stretch', width: '100%' },
  muted: { backgroundColor: 'transparent', borderColor: colors.grey5 },
  active: { borderColor: colors.red },
});
