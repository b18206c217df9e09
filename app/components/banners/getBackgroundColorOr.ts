import { colors } from '../theme/colors';
import type { BannerIntent } from './BannerStore';

const backgrounds: Record<BannerIntent, string> = {
  info: colors.blue,
  success: colors.green,
  error: colors.error,
  warning: colors.yellow1,
  calendar: colors.grey3,
  sync: colors.grey3,
};

/** The colour of a banner's kind; without one, the fallback. */
export function getBackgroundColorOr<Fallback>(fallback: Fallback, intent?: BannerIntent | null): string | Fallback {
  return backgrounds[intent as BannerIntent] ?? fallback;
}
