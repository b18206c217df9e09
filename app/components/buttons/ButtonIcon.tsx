/*
 * Draws the icon of a button, sized by the button's level and coloured by the face of its variant,
 * with a gap on the side towards the label.
 */
import { Icon, type IconProps } from '../icons/Icon';
import { buttonFaces } from './buttonFaces';
import type { ButtonLevel, ButtonVariant } from './StandardButton';

export interface ButtonIconProps extends Omit<IconProps, 'color' | 'size'> {
  readonly variant?: ButtonVariant;
  readonly level?: ButtonLevel;
  readonly iconSide?: 'left' | 'right';
  readonly isSquare?: boolean;
}

const sizes = { small: 10, medium: 14, large: 18 } as const;
const GAP = 8;

/** The icon inside a `StandardButton`. */
export function ButtonIcon(props: ButtonIconProps) {
  const { variant = 'secondary', level = 'medium', iconSide = 'left', isSquare, style, ...rest } = props;
  // An icon on the left gets its 8 as `marginRight`, one on the right as `marginLeft`. `style`
  // follows the gap below, so a caller's margin replaces it.
  const gap = isSquare ? null : { [iconSide === 'left' ? 'marginRight' : 'marginLeft']: GAP };
  const color = buttonFaces[variant].hasFixedIcon ? 'white' : 'grey12';
  return <Icon {...rest} size={sizes[level]} color={color} style={[gap, style]} />;
}
