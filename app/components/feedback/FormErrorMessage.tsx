/*
 * Shows an error text beside an icon, announced as an alert.
 */
import { textScale } from '@platform/device/textScale';
import { StyleSheet, View } from 'react-native';
import { AnimateOpacity } from '../motion/AnimateOpacity';
import { BodyText } from '../text/BodyText';
import { ErrorIcon } from './ErrorIcon';

/**
 * Used both for the icon's size and for its margin, so the two stay in step.
 */
const ICON_SIZE = 16;
/** The line height of small text. */
const LINE_HEIGHT = 22;

export interface FormErrorMessageProps {
  readonly text: string;
  readonly testID?: string;
}

export function FormErrorMessage({ text, testID }: FormErrorMessageProps) {
  return (
    <AnimateOpacity>
      <View role="alert" style={styles.row}>
        <ErrorIcon size={ICON_SIZE} style={styles.icon} />
        <BodyText text={text} testID={testID} level="small" weight="semibold" style={styles.text} />
      </View>
    </AnimateOpacity>
  );
}

/**
 * The margin is computed once, when the module loads: (22 - 16) / 2 = 3 at a textScale of 1, and
 * (33 - 16) / 2 = 8.5 at 1.5.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginTop: 4 },
  // Centres the icon on the text's first line.
  icon: { marginTop: (LINE_HEIGHT * textScale - ICON_SIZE) / 2, marginRight: 4 },
  text: { flexShrink: 1 },
});
