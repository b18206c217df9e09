/*
 * Shows the logo, the glyphs and the activity icons as three groups of specimens. The glyph tiles
 * come from the keys of `unicodes`, so a glyph added to that table appears here by itself. The
 * activity icons come from a short list and two written-out elements, so a new activity or open
 * type has to be added by hand.
 */
import ActivityTypeIcon from '@app/components/icons/ActivityTypeIcon';
import { Icon } from '@app/components/icons/Icon';
import { type GlyphName, unicodes } from '@app/components/icons/unicodes';
import { Logo } from '@app/components/logo/Logo';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { ActivityType, OpenType } from '@app/core/enumerations';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

/**
 * `Object.keys` is typed as plain strings; the cast gives back the names that `Icon` accepts. The
 * list is built once, when the module loads.
 */
const names = Object.keys(unicodes) as GlyphName[];
/**
 * Each value is also the React key of its icon, so none may appear twice.
 */
const activities = [ActivityType.Cycling, ActivityType.Running, ActivityType.Swimming, ActivityType.Walking];

export default function Icons() {
  return (
    <>
      <Specimens title="Logo">
        <View style={styles.logo}>
          <Logo type="wordmark" size={224} />
        </View>
        <View style={styles.logo}>
          <Logo type="icon" size={80} color={colors.red} />
        </View>
        <View style={styles.logo}>
          <Logo type="icon" size={32} />
        </View>
      </Specimens>
      <Specimens title="Glyphs">
        {names.map((name) => (
          <View key={name} style={styles.glyph}>
            <Icon name={name} size={24} color="grey12" />
            <BodyText text={name} level="micro" numberOfLines={1} />
          </View>
        ))}
      </Specimens>
      <Specimens title="Activities">
        {activities.map((activityType) => (
          <ActivityTypeIcon key={activityType} activityType={activityType} size={24} />
        ))}
        <ActivityTypeIcon openType={OpenType.GroupRide} size={24} />
        <ActivityTypeIcon openType={OpenType.SoloRide} size={24} />
      </Specimens>
    </>
  );
}

/**
 * With `numberOfLines={1}`, the fixed tile width cuts a long glyph name short instead of letting
 * it widen its tile.
 */
const styles = StyleSheet.create({
  logo: { width: 224 },
  glyph: { width: 84, alignItems: 'center' },
});
