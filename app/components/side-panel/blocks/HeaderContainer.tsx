import { StyleSheet, View, type ViewProps } from 'react-native';

export const HEADER_HEIGHT = 62;

/** The row of a header: one group at each end. */
export function HeaderContainer({ style, ...rest }: ViewProps) {
  return <View {...rest} style={[styles.row, style]} />;
}

const styles = StyleSheet.create({
  row: { height: HEADER_HEIGHT, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
