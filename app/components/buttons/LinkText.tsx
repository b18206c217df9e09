import { openLink } from '@platform/links/openLink';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, TouchableOpacity } from 'react-native';
import { BodyText, type BodyTextLevel } from '../text/BodyText';
import { TouchTarget } from './TouchTarget';

export interface LinkTextProps {
  readonly text?: string;
  /** Drawn when there is no text. */
  readonly children?: ReactNode;
  /** Opened outside the application. */
  readonly url: string;
  readonly level?: BodyTextLevel;
  readonly hasUnderline?: boolean;
  /** For a link inside running text: its touch area ends with its words. */
  readonly isInline?: boolean;
  /** A disabled link still opens when it is pressed. It only looks fainter in that moment. */
  readonly isDisabled?: boolean;
  readonly onPress?: () => void;
  readonly accessibilityLabel?: string;
  readonly accessibilityHint?: string;
  readonly testID?: string;
  readonly style?: StyleProp<TextStyle>;
}

export default function LinkText(props: LinkTextProps) {
  const {
    text,
    children,
    url,
    level = 'micro',
    hasUnderline = false,
    isInline = false,
    isDisabled = false,
    onPress,
    accessibilityLabel,
    accessibilityHint,
    testID,
    style,
  } = props;
  const open = () => {
    onPress?.();
    openLink(url);
  };
  return (
    <TouchableOpacity
      accessibilityRole="link"
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={accessibilityHint}
      testID={testID}
      activeOpacity={isDisabled ? 0.4 : 0.6}
      onPress={open}
    >
      {!isInline && <TouchTarget />}
      {text ? (
        <BodyText text={text} level={level} color="grey12" style={[hasUnderline && styles.underlined, style]} />
      ) : (
        children
      )}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  underlined: { textDecorationLine: 'underline' },
});
