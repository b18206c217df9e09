import type { ViewStyle } from 'react-native';
import { colors, type ColorName } from '../theme/colors';

interface ButtonFace {
  readonly frame: ViewStyle;
  readonly label: ColorName;
  /** The icon is white; otherwise the caller chooses its colour. */
  readonly hasFixedIcon: boolean;
}

const filled = (color: ColorName): ButtonFace => ({
  frame: { backgroundColor: colors[color], borderColor: colors[color] },
  label: 'white',
  hasFixedIcon: true,
});

const outlined = (borderColor: string, label: ColorName): ButtonFace => ({
  frame: { backgroundColor: 'transparent', borderColor },
  label,
  hasFixedIcon: false,
});

/** What both kinds of button look like, by type. */
export const buttonFaces = {
  primary: filled('red'),
  secondary: outlined(colors.grey9, 'grey15'),
  temp: filled('temp'),
  basic: outlined('transparent', 'white'),
} as const;

export const buttonBase: ViewStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'center',
  alignSelf: 'flex-start',
  borderWidth: 1,
  borderRadius: 2,
};

export const disabledFace: ViewStyle = { opacity: 0.4 };
