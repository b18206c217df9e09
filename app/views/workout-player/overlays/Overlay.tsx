import { transition } from '@app/components/motion/transitions';
import { colors } from '@app/components/theme/colors';
import type { Ref } from 'react';
import { StyleSheet, type TextStyle, View, type ViewProps } from 'react-native';

const FADE_MS = 300;

export interface OverlayProps extends ViewProps {
  /** When this turns false the layer fades out with its content. Without it, the layer shows while it is mounted. */
  readonly isOpen?: boolean;
  readonly ref?: Ref<View>;
}

/** The dark, translucent layer of every panel over the charts. Its style places it. */
export function Overlay({ isOpen = true, style, ...rest }: OverlayProps) {
  return <View {...rest} inert={!isOpen} style={[styles.layer, fade, style, !isOpen && styles.closed]} />;
}

/** Keeps large white text legible over a chart. */
export const softShadow: TextStyle = { textShadow: '0 2px 10px rgba(0, 0, 0, 0.5)' };

const fade = transition('opacity, visibility', FADE_MS);

const styles = StyleSheet.create({
  layer: { alignItems: 'center', justifyContent: 'center', backgroundColor: `${colors.grey1}d9` },
  closed: { opacity: 0, visibility: 'hidden' },
});
