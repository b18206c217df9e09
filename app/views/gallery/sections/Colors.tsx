/*
 * Draws one swatch with its name for each entry of the theme's palette, so a new colour turns up
 * by itself.
 */
import { BodyText } from '@app/components/text/BodyText';
import { type ColorName, colors } from '@app/components/theme/colors';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

/**
 * Object.keys is typed as plain strings; the cast restores the names that index colors.
 */
const names = Object.keys(colors) as ColorName[];

export default function Colors() {
  return (
    <Specimens title="Palette">
      {names.map((name) => (
        <View key={name}>
          <View style={[styles.swatch, { backgroundColor: colors[name] }]} />
          <BodyText text={name} level="micro" numberOfLines={1} style={styles.name} />
        </View>
      ))}
    </Specimens>
  );
}

const styles = StyleSheet.create({
  swatch: { width: 72, height: 40, borderRadius: 2, borderWidth: 1, borderColor: colors.grey5 },
  name: { width: 72 },
});
