import { StyleSheet, View, type ViewProps } from 'react-native';

/** What a screen is about, apart from its header. It takes the focus when the control that had it is gone. */
export function Main({ style, ...rest }: ViewProps) {
  return <View role="main" tabIndex={-1} {...rest} style={[styles.main, style]} />;
}

const styles = StyleSheet.create({ main: { flex: 1, outlineWidth: 0 } });
