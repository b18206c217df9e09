import { textStyles } from '../theme/textStyles';
import { BodyText, type BodyTextProps } from './BodyText';

export type HeadingLevel = '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8';

export interface HeadingProps extends Omit<BodyTextProps, 'level' | 'weight'> {
  /** Its look. */
  readonly level?: HeadingLevel;
}

/** To a screen reader, every heading is a section of its screen. Only the screen's own title lies above. */
const SECTION = { role: 'heading', 'aria-level': 2 } as const;

export function Heading({ level, color, style, ...rest }: HeadingProps) {
  const headingStyle = level && textStyles[`heading${level}`];
  return (
    <BodyText
      {...(headingStyle && !rest.role && SECTION)}
      {...rest}
      color={color || 'grey15'}
      style={[headingStyle, style]}
    />
  );
}
