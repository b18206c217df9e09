/*
 * Draws the label of a button in the colour of its variant's face, at a size from a table of its
 * own.
 */
import { BodyText, type BodyTextProps } from '../text/BodyText';
import { buttonFaces, labelStyle } from './buttonFaces';
import type { ButtonLevel, ButtonVariant } from './StandardButton';

export interface ButtonTextProps extends Omit<BodyTextProps, 'level' | 'weight' | 'color'> {
  readonly variant?: ButtonVariant;
  readonly fontSize?: ButtonLevel;
}

const sizes = { small: 12, medium: 16, large: 19 } as const;

/** The label inside a `StandardButton`. */
export function ButtonText({ variant = 'secondary', fontSize = 'medium', style, ...rest }: ButtonTextProps) {
  // The caller's props come first, so they can't replace the weight or colour. The caller's
  // `style` comes last and does win over the size.
  return (
    <BodyText
      {...rest}
      weight="semibold"
      color={buttonFaces[variant].label}
      style={[labelStyle, { fontSize: sizes[fontSize] }, style]}
    />
  );
}
