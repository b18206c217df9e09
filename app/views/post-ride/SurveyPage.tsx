/*
 * Lays out the pages of the survey: content that scrolls, and below it an optional row of buttons
 * outside the scroll view. Taps on controls work while the keyboard is open, so a button in the
 * content needs no second press.
 */
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { colors } from '@app/components/theme/colors';
import { isTablet } from '@platform/device/startFlags';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

/** A centred column that scrolls, above a row of buttons that stays in reach. */
export function SurveyPage({ children, footer }: { readonly children: ReactNode; readonly footer?: ReactNode }) {
  // Without a footer the whole row is left out, its border included.
  return (
    <View style={styles.page}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.scrolled}>
        <View style={styles.column}>{children}</View>
      </ScrollView>
      {footer ? <View style={styles.footer}>{footer}</View> : null}
    </View>
  );
}

export function PageButton(props: ButtonProps) {
  // A caller may override the size, since the props follow it, but not the style, which comes last
  // and lets buttons share the row evenly.
  return <Button size={isTablet ? 'large' : 'medium'} {...props} style={styles.button} />;
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  scrolled: { flexGrow: 1, justifyContent: 'center', alignItems: 'center', padding: 24 },
  column: { width: '100%', maxWidth: 512 },
  footer: {
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 12,
    paddingVertical: 16,
    paddingHorizontal: 24,
    borderTopWidth: 1,
    borderTopColor: colors.grey5,
  },
  button: { flex: 1, maxWidth: 464 },
});
