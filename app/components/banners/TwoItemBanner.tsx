import { BodyText } from '../text/BodyText';
import { BannerRow, type BannerRowProps, BannerText, type BannerTextProps } from './BannerRow';

export interface TwoItemBannerProps extends BannerRowProps, Omit<BannerTextProps, 'children'> {
  readonly actionLabel?: string;
}

/** A text at one end of the strip, and at the other what a press does. */
export function TwoItemBanner({
  title,
  subtitle,
  icon,
  actionLabel,
  onAction = () => undefined,
  style,
  ...rest
}: TwoItemBannerProps) {
  return (
    <BannerRow {...rest} onAction={onAction} style={[{ justifyContent: 'space-between' }, style]}>
      <BannerText title={title} subtitle={subtitle} icon={icon} />
      <BodyText level="micro" color="white" maxFontSizeMultiplier={1.2} text={actionLabel} style={{ marginLeft: 16 }} />
    </BannerRow>
  );
}
