/*
 * Draws an optional icon, a heading, a text and any children as one narrow block in the middle of
 * the free space. It keeps no state, so what appears depends on the props alone.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '../icons/Icon';
import type { GlyphName } from '../icons/unicodes';
import { BodyText } from '../text/BodyText';
import { Heading } from '../text/Heading';

export interface CenteredEmptyStateProps {
  /**
   * Without it neither the icon nor its margin takes up room, and the heading moves up.
   */
  readonly icon?: GlyphName;
  readonly heading: string;
  readonly text: string;
  /** The way out, usually a button. */
  readonly children?: ReactNode;
}

/** Says what belongs on an empty screen and how to get it. */
export function CenteredEmptyState({ icon, heading, text, children }: CenteredEmptyStateProps) {
  return (
    <View style={styles.room}>
      <View style={styles.block}>
        {icon && <Icon name={icon} size={32} style={styles.icon} />}
        <Heading level="7" text={heading} style={styles.heading} />
        <BodyText level="small" text={text} style={styles.text} />
        {children}
      </View>
    </View>
  );
}

/**
 * `flexGrow` lets the room fill its parent, which gives the block something to be centred in. The
 * block stops at 300, so long texts wrap instead of running across a wide screen.
 */
const styles = StyleSheet.create({
  room: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 32, paddingVertical: 24 },
  block: { maxWidth: 300, alignItems: 'center' },
  icon: { marginBottom: 16 },
  heading: { marginBottom: 8, textAlign: 'center' },
  text: { textAlign: 'center' },
});
