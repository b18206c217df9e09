/*
 * Puts one BannerText into a BannerRow, followed by the children; the remaining props, onAction
 * among them, go to the row.
 */
import { BannerRow, type BannerRowProps, BannerText, type BannerTextProps } from './BannerRow';

export type OneItemBannerProps = BannerRowProps & BannerTextProps;

/** A text in the middle of the strip. */
export function OneItemBanner({ title, subtitle, icon, children, ...rest }: OneItemBannerProps) {
  return (
    <BannerRow {...rest}>
      <BannerText title={title} subtitle={subtitle} icon={icon} />
      {children}
    </BannerRow>
  );
}
