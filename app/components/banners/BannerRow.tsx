/*
 * Draws the row that banners are built from and the text inside it. The row is a plain view or a
 * touchable one, depending on whether it is given an action, and both forms take the same styles
 * and children. The text part joins a title and a subtitle into one run, with an icon before it
 * when one is named.
 */
import type { ReactNode } from 'react';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';
import { TouchTarget } from '../buttons/TouchTarget';
import { Icon } from '../icons/Icon';
import type { GlyphName } from '../icons/unicodes';
import { BodyText } from '../text/BodyText';

export interface BannerRowProps extends Omit<TouchableOpacityProps, 'onPress'> {
  /** Without it the banner cannot be pressed. */
  readonly onAction?: () => void;
}

export function BannerRow({ onAction, style, children, ...rest }: BannerRowProps) {
  // The props leave out onPress, so onAction decides alone. In the touchable form it follows the
  // spread, while the role and opacity precede it and can be overridden.
  if (!onAction)
    return (
      <View {...rest} style={[styles.row, style]}>
        {children}
      </View>
    );
  return (
    <TouchableOpacity
      accessibilityRole="button"
      activeOpacity={0.6}
      {...rest}
      onPress={onAction}
      style={[styles.row, style]}
    >
      <TouchTarget />
      {children}
    </TouchableOpacity>
  );
}

export interface BannerTextProps {
  readonly title?: string;
  readonly subtitle?: string;
  readonly icon?: GlyphName;
  readonly children?: ReactNode;
}

export function BannerText({ title, subtitle, icon }: BannerTextProps) {
  // The subtitle sits inside the outer text so that both wrap together within two lines: "Saved"
  // and "Today" read "Saved - Today".
  return (
    <View style={styles.text}>
      {icon && <Icon name={icon} size={20} color="white" style={styles.icon} />}
      <BodyText level="micro" color="white" numberOfLines={2} maxFontSizeMultiplier={1.2} style={styles.words}>
        <BodyText
          level="micro"
          color="white"
          weight="semibold"
          maxFontSizeMultiplier={1.2}
          text={title}
          style={styles.words}
        />
        {subtitle ? ` - ${subtitle}` : null}
      </BodyText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', paddingHorizontal: 16 },
  text: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  icon: { marginRight: 8 },
  // Two lines fit into the banner.
  words: { flexShrink: 1, lineHeight: 14 },
});
