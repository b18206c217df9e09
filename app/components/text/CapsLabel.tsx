import type { TextStyle } from 'react-native';
import { boldFace } from '../theme/fonts';
import { BodyText, type BodyTextProps } from './BodyText';

export interface CapsLabelProps extends Omit<BodyTextProps, 'level' | 'weight'> {
  readonly level?: 'default' | 'small';
}

const base: TextStyle = { ...boldFace, textTransform: 'uppercase' };
const normal: TextStyle = { ...base, fontSize: 12, lineHeight: 16, letterSpacing: 1 };
const small: TextStyle = { ...base, fontSize: 11, lineHeight: 11, letterSpacing: 0.5 };
/** A label with a limited number of lines is clipped, which would cut off the accents of Ö and Й. */
const roomForAccents: TextStyle = { paddingTop: 3, marginTop: -3 };

export function CapsLabel({ level, style, ...rest }: CapsLabelProps) {
  return (
    <BodyText {...rest} style={[level === 'small' ? small : normal, !!rest.numberOfLines && roomForAccents, style]} />
  );
}
