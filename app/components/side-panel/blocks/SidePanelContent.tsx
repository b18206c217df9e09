/*
 * Draws the middle part of a side panel: a wrapper that shows either a loading sign or its
 * children, and a content view that pads what it holds.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Loading } from '../../feedback/Loading';
import { safeArea } from '../../theme/safeArea';

export interface SidePanelContentProps {
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

export interface SidePanelContentWrapperProps extends SidePanelContentProps {
  readonly loading?: boolean;
}

/** Fills the room between header and footer. */
export function SidePanelContentWrapper({ style, loading = false, children }: SidePanelContentWrapperProps) {
  return <View style={[styles.fill, style]}>{loading ? <Loading /> : children}</View>;
}

/**
 * Insets and padding sit on two views, so a caller's `style` can replace the 24 points of padding
 * without touching the outer view's side insets.
 */
export function SidePanelContent({ style, children }: SidePanelContentProps) {
  return (
    <View style={[styles.fill, safeArea('Left', 'Right')]}>
      <View style={[styles.fill, styles.inset, style]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  inset: { padding: 24 },
});
