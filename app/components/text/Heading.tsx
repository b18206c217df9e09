import { textStyles } from '../theme/textStyles';
import { BodyText, type BodyTextProps } from './BodyText';

export type HeadingLevel = '1' | '2' | '3' | '4' | '5' | '6' | '7' | '8';

export interface HeadingProps extends Omit<BodyTextProps, 'level' | 'weight'> {
  readonly level?: HeadingLevel;
}

/** Screen readers know six levels. */
const outline = (level: HeadingLevel) => ({ role: 'heading', 'aria-level': Math.min(Number(level), 6) }) as const;

export function Heading({ level, color, style, ...rest }: HeadingProps) {
  const headingStyle = level && textStyles[`heading${level}`];
  return (
    <BodyText
      {...(headingStyle && !rest.role && outline(level))}
      {...rest}
      color={color || 'grey15'}
      style={[headingStyle, style]}
    />
  );
}
