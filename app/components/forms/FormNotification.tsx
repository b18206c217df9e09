/*
 * Shows a coloured alert row with an icon and a message, wrapped by default in an opacity and a
 * vertical animation. The type picks the background and the fallback icon from one table, and the
 * caller's icon and style take precedence over those. The row is built once as an element, then
 * returned bare or inside the animations.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { setAccessibilityFocus } from '../feedback/setAccessibilityFocus';
import { Icon } from '../icons/Icon';
import type { GlyphName } from '../icons/unicodes';
import { AnimateOpacity } from '../motion/AnimateOpacity';
import { AnimateTranslateY } from '../motion/AnimateTranslateY';
import { BodyText } from '../text/BodyText';
import { colors } from '../theme/colors';

export interface FormNotificationProps {
  readonly type: 'error' | 'success';
  readonly text?: string;
  /** The text, when `text` is not given. */
  readonly children?: ReactNode;
  readonly icon?: GlyphName;
  readonly isAnimated?: boolean;
  readonly testID?: string;
  readonly style?: StyleProp<ViewStyle>;
}

const faces = {
  error: { icon: 'error', backgroundColor: colors.error },
  success: { icon: 'checkmark', backgroundColor: colors.green },
} as const;

/** Tells the rider whether an action succeeded or failed. */
export function FormNotification(props: FormNotificationProps) {
  const { type, text, children, icon, isAnimated = true, testID, style } = props;
  const face = faces[type];
  // The ref is the same function in every render, so React calls it when the row is mounted and
  // not at each re-render. An empty `text` still wins over `children`, because `??` falls through
  // only on null or undefined.
  const notice = (
    <View
      ref={setAccessibilityFocus}
      role="alert"
      testID={testID}
      style={[styles.row, { backgroundColor: face.backgroundColor }, style]}
    >
      <Icon name={icon ?? face.icon} size={20} color="white" style={styles.icon} />
      <BodyText level="small" color="white" testID={testID && `${testID}Text`} style={styles.text}>
        {text ?? children}
      </BodyText>
    </View>
  );
  if (!isAnimated) return notice;
  return (
    <AnimateOpacity duration={300}>
      <AnimateTranslateY y={20}>{notice}</AnimateTranslateY>
    </AnimateOpacity>
  );
}

const styles = StyleSheet.create({
  row: {
    width: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderRadius: 2,
  },
  icon: { marginRight: 12 },
  text: { flexShrink: 1 },
});
