import { BodyText, type BodyTextProps } from '../text/BodyText';
import { buttonFaces } from './buttonFaces';
import type { ButtonLevel, ButtonVariant } from './StandardButton';

export interface ButtonTextProps extends Omit<BodyTextProps, 'level' | 'weight' | 'color'> {
  readonly variant?: ButtonVariant;
  readonly fontSize?: ButtonLevel;
}

const sizes = { small: 12, medium: 16, large: 19 } as const;

export function ButtonText({ variant = 'secondary', fontSize = 'medium', style, ...rest }: ButtonTextProps) {
  const size = { fontSize: sizes[fontSize], lineHeight: undefined };
  return <BodyText {...rest} weight="semibold" color={buttonFaces[variant].label} style={[size, style]} />;
}
