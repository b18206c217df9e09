/*
 * Draws the open banners as a strip that colours itself after the first of them. The banner
 * service holds the list; `BannerGroup` renders a container for each entry, and the container
 * draws nothing while its banner is closed. With `spacer` the same containers are laid out
 * invisibly and without content, so the room reserved matches the real strip.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { SilentBoundary } from '../failures/ErrorBoundary';
import { keyOf } from '../layers/layerIdentity';
import { LayerLevel } from '../layers/layerStack';
import { useIsCovered } from '../layers/useIsCovered';
import { AnimateHeight } from '../motion/AnimateHeight';
import { AnimateOpacity } from '../motion/AnimateOpacity';
import { colors } from '../theme/colors';
import { givesWayToKeyboard } from '../theme/layoutConstants';
import { type BannerIntent, bannerServiceCoreInstance } from './BannerStore';
import { getBackgroundColorOr } from './getBackgroundColorOr';

/**
 * In pixels, without the room of the status bar, which only the topmost banner adds.
 */
export const BANNER_HEIGHT = 32;
const DURATION = 400;

/** The strip at the top of the screen. It lies over side panels, which reserve room for it with a `spacer`. */
export const BannerGroup = observer(function BannerGroup({ spacer = false }: { readonly spacer?: boolean }) {
  const { banners, firstOpenBannerIntent } = bannerServiceCoreInstance();
  const isCovered = useIsCovered(LayerLevel.SidePanel);
  const backgroundColor = getBackgroundColorOr(undefined, firstOpenBannerIntent);
  // The outer view stays mounted even when no banner is open, as the live region depends on it. A
  // spacer is inert, so it can't be used or spoken a second time. The boundary is keyed by its
  // component: when an intent gets another component, a fresh boundary replaces one that has
  // already failed.
  return (
    // A screen reader speaks what comes into a view that was there before.
    <View
      aria-live="polite"
      inert={spacer || isCovered}
      style={[styles.strip, { backgroundColor }, spacer && styles.spacer]}
    >
      {banners.map(({ intent, isOpen, component: Content, props }) => (
        <BannerContainer key={intent} intent={intent} isOpen={isOpen}>
          {Content && !spacer && (
            <SilentBoundary key={keyOf(Content)}>
              <Content {...props} />
            </SilentBoundary>
          )}
        </BannerContainer>
      ))}
    </View>
  );
});

export interface BannerContainerProps extends ViewProps {
  readonly intent?: BannerIntent;
  readonly isOpen?: boolean;
}

/**
 * Also usable by itself, but closed unless told otherwise. A caller's `style` reaches the inner
 * view only, so it cannot change the animated height or the background around it.
 */
export const BannerContainer = observer(function BannerContainer({
  intent = 'info',
  isOpen = false,
  style,
  ...rest
}: BannerContainerProps) {
  // A closed banner takes up no height, so the ones below move up.
  if (!isOpen) return null;
  // The topmost also fills the room of the status bar.
  const inset = bannerServiceCoreInstance().firstOpenBannerIntent === intent ? 'env(safe-area-inset-top)' : '0px';
  // With a status bar of 40px the topmost banner is 32 + 40 = 72px high and pads its content down
  // by 40px; the others stay at 32px. The inset needs its unit even when it is zero, because
  // `calc` cannot add a bare 0 to a length. The cast lets a CSS string through where the style
  // type does not expect it.
  return (
    <AnimateHeight
      height={`calc(${BANNER_HEIGHT}px + ${inset})`}
      duration={DURATION}
      style={{ backgroundColor: getBackgroundColorOr(colors.blue, intent), paddingTop: inset as unknown as number }}
    >
      <AnimateOpacity duration={DURATION} style={styles.fill}>
        <View {...rest} style={[styles.fill, style]} />
      </AnimateOpacity>
    </AnimateHeight>
  );
});

/**
 * The spacer is made transparent rather than removed, since it must still take up its height.
 */
const styles = StyleSheet.create({
  strip: { ...givesWayToKeyboard, zIndex: 9999 },
  spacer: { opacity: 0 },
  fill: { flex: 1 },
});
