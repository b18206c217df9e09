/*
 * Draws a small entry with an icon before its text. A press runs the callback, then opens the web
 * link; either may be absent.
 */
import { Icon } from '@app/components/icons/Icon';
import type { GlyphName } from '@app/components/icons/unicodes';
import { BodyText } from '@app/components/text/BodyText';
import { openLink } from '@platform/links/openLink';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps } from 'react-native';

export interface MenuSecondaryLinkProps extends Omit<TouchableOpacityProps, 'onPress'> {
  readonly icon: GlyphName;
  readonly text: string;
  readonly onPress?: () => void;
  /** Opened outside the application. */
  readonly webLink?: string;
}

/**
 * The rest props follow the default label, so the Forum entry of the menu can give a longer one.
 * The row style and the press handler come later and cannot be replaced.
 */
export function MenuSecondaryLink({ icon, text, onPress, webLink, ...rest }: MenuSecondaryLinkProps) {
  // The callback is not awaited, but if it throws, the link stays closed.
  const press = () => {
    onPress?.();
    if (webLink) openLink(webLink);
  };
  return (
    <TouchableOpacity accessibilityRole="link" accessibilityLabel={text} {...rest} style={styles.row} onPress={press}>
      <Icon name={icon} size={16} color="grey12" />
      <BodyText level="micro" color="grey12" text={text} />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 24, outlineOffset: -4 },
});
