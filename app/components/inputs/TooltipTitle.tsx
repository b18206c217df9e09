/*
 * Presets a tooltip's heading; the caller's props and style override the defaults.
 */
import { BodyText, type BodyTextProps } from '../text/BodyText';

export function TooltipTitle({ style, ...rest }: BodyTextProps) {
  return <BodyText level="medium" weight="bold" color="grey15" {...rest} style={[{ marginBottom: 8 }, style]} />;
}
