/*
 * Lays a spinner, with an optional label and backdrop, over its parent, and counts as a loading
 * indicator for as long as it is mounted.
 */
import { useLayoutEffect } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { CapsLabel } from '../text/CapsLabel';
import { colors, type ColorName } from '../theme/colors';
import { noteLoading } from './shownContent';
import Spinner from './Spinner';

export interface LoadingProps {
  readonly label?: string;
  readonly spinnerSize?: number;
  readonly backgroundColor?: ColorName;
  readonly isTranslucent?: boolean;
  readonly style?: StyleProp<ViewStyle>;
}

/** Covers its parent. Presses reach what lies under it. */
export function Loading({ label, spinnerSize, backgroundColor, isTranslucent = false, style }: LoadingProps) {
  // The function that noteLoading returns serves as the effect's cleanup, so the count drops again
  // on unmounting. A layout effect raises it before the browser paints.
  useLayoutEffect(noteLoading, []);
  // Without a backgroundColor there is no layer, and isTranslucent changes nothing. The layer is a
  // separate view, so its opacity leaves the spinner and the label solid.
  const layer = backgroundColor && { backgroundColor: colors[backgroundColor], opacity: isTranslucent ? 0.85 : 1 };
  return (
    <View role="status" style={[StyleSheet.absoluteFill, styles.centred, style]}>
      {layer && <View style={[StyleSheet.absoluteFill, layer]} />}
      <Spinner size={spinnerSize} />
      {label ? <CapsLabel text={label} color="white" testID="loadingText" style={styles.label} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  label: { marginTop: 16, textAlign: 'center' },
});
