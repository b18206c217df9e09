/*
 * Draws a pressable bar with a title, a sentence and an arrow. It does not start anything itself:
 * what a press does comes from the caller with the other touchable props. Title and sentence are
 * translated on each render and used twice, as visible text and joined in the accessibility label.
 */
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';

/** Offers FTP detection in place of a test. It stands below the scrolling details, and so covers none of them. */
export function KestrelCtaBar({ testType, ...rest }: TouchableOpacityProps & { readonly testType: string }) {
  useSubscribeToLanguageChanges();
  const title = tStr('Kestrel Detection');
  // The test type goes in as it stands, since nothing here translates it. The placeholder lets
  // each language put it where its grammar needs it.
  const text = tStr({ id: 'Skip the {testType} and let us instantly detect your FTP instead.', values: { testType } });
  // Role, label and hint stand before the spread props, so a caller can replace them. style stands
  // after them, so a style passed in has no effect.
  return (
    <TouchableOpacity
      role="button"
      accessibilityLabel={`${title} - ${text}`}
      accessibilityHint={tStr('Begins Kestrel Detection')}
      activeOpacity={0.6}
      {...rest}
      style={styles.bar}
    >
      <View style={styles.texts}>
        <BodyText text={`${title} `} level="small" weight="semibold" color="grey15" />
        <BodyText text={text} level="micro" style={styles.text} />
      </View>
      <Icon name="arrow-right" size={16} color="red2" />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    marginHorizontal: 16,
    marginVertical: 8,
    padding: 12,
    borderRadius: 4,
    backgroundColor: colors.grey4,
  },
  texts: { flex: 1 },
  text: { lineHeight: 16 },
});
