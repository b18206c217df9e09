import type { TextStyle, ViewStyle } from 'react-native';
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

/** As wide as its content, up to its parent; a longer label takes more lines. In a row it keeps the row's alignment. */
export const buttonBase: ViewStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'center',
  width: 'fit-content' as 'auto',
  height: 'fit-content' as 'auto',
  maxWidth: '100%',
  borderWidth: 1,
  borderRadius: 2,
};

/** Keeps a label clear of the border where large text or a second line makes the button grow. */
export const LABEL_ROOM = 3;

export const labelStyle: TextStyle = { flexShrink: 1, lineHeight: undefined, textAlign: 'center' };

export const disabledFace: ViewStyle = { opacity: 0.4 };
