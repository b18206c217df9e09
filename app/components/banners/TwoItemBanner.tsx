import { BodyText } from '../text/BodyText';
import { BannerRow, type BannerRowProps, BannerText, type BannerTextProps } from './BannerRow';

export interface TwoItemBannerProps extends BannerRowProps, Omit<BannerTextProps, 'children'> {
  readonly actionLabel?: string;
}

/** A banner with its text at one end and the label of its action at the other. */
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
