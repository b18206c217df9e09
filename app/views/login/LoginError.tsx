import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { mailToSupport } from '@app/domain/session/mailToSupport';
import { keepFocus } from '@platform/focus/layerFocus';
import { openLink } from '@platform/links/openLink';
import { useEffect, useRef } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';

/** Why the rider is not signed in. A press opens a mail to support if the text says so. */
export function LoginError({ text }: { readonly text: string }) {
  const view = useRef<View>(null);
  // The button that was pressed has lost the focus while it was disabled.
  useEffect(() => {
    if (text) keepFocus(view.current);
  }, [text]);
  if (!text) return null;
  const notice = (
    <View style={styles.notice}>
      <Icon name="error-filled" size={18} color="white" style={styles.icon} />
      <BodyText testID="loginError" level="small" weight="semibold" color="white" text={text} style={styles.text} />
    </View>
  );
  const opensMail = text.includes('Click here to email');
  return (
    <View ref={view} role="alert" tabIndex={-1} style={styles.alert}>
      {opensMail ? (
        <TouchableOpacity accessibilityRole="link" onPress={() => openLink(mailToSupport)}>
          {notice}
        </TouchableOpacity>
      ) : (
        notice
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  alert: { outlineWidth: 0 },
  notice: {
    flexDirection: 'row',
    padding: 12,
    gap: 10,
    marginBottom: 16,
    borderRadius: 2,
    backgroundColor: colors.error,
  },
  icon: { lineHeight: 22 },
  text: { flex: 1 },
});
