import { type StyleProp, Pressable, StyleSheet, type ViewStyle } from 'react-native';

export interface BackdropProps {
  readonly onPress?: () => void;
  readonly style?: StyleProp<ViewStyle>;
  readonly testID?: string;
}

/** Takes the presses beside a layer's content. The keyboard and the screen reader have Escape and the close buttons. */
export function Backdrop({ onPress, style, testID }: BackdropProps) {
  return <Pressable aria-hidden tabIndex={-1} testID={testID} onPress={onPress} style={[styles.backdrop, style]} />;
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, cursor: 'auto' },
});
