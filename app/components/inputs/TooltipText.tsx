/*
 * Presets the small text level for a tooltip's body; callers may override it.
 */
import { BodyText, type BodyTextProps } from '../text/BodyText';

export function TooltipText(props: BodyTextProps) {
  return <BodyText level="small" {...props} />;
}
