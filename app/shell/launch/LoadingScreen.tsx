/*
 * Fills the whole screen with a grey background and the loading indicator, passing an optional
 * label on to it.
 */
import { Loading } from '@app/components/feedback/Loading';
import { colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';

export function LoadingScreen({ label }: { readonly label?: string }) {
  return (
    <View style={styles.screen}>
      <Loading label={label} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: colors.grey1 } });
