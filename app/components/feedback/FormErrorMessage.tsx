import { StyleSheet, View } from 'react-native';
import { BodyText } from '../text/BodyText';
import { AnimateOpacity } from './AnimateOpacity';
import { ErrorIcon } from './ErrorIcon';

export interface FormErrorMessageProps {
  readonly text: string;
  readonly testID?: string;
}

export function FormErrorMessage({ text, testID }: FormErrorMessageProps) {
  return (
    <AnimateOpacity>
      <View role="alert" style={styles.row}>
        <ErrorIcon style={styles.icon} />
        <BodyText text={text} testID={testID} level="small" weight="semibold" style={styles.text} />
      </View>
    </AnimateOpacity>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginTop: 4 },
  icon: { marginTop: 3, marginRight: 4 },
  text: { flexShrink: 1 },
});
