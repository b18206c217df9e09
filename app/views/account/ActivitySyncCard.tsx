/*
 * Shows one pressable card that explains the exchange of activity data and opens a web page when
 * pressed. The address is taken from UrlService at the moment of the press and handed to openLink,
 * and the card keeps no state of its own.
 */
import { UrlService } from '@app/api/UrlService';
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { openLink } from '@platform/links/openLink';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

/** Leads to the website's page for the exchange with other platforms. */
export const ActivitySyncCard = observer(function ActivitySyncCard() {
  const urls = useContainer(UrlService);
  const explanation = tStr(
    'Bring your outside ride and run data into Velantor, and share your Velantor ride data with your other fitness platforms.',
  );
  // The button wraps the whole card, so the row with the icon needs no handler of its own. The
  // link role tells a screen reader that a press leads to a page.
  return (
    <Button size="auto" stretch accessibilityRole="link" onPress={() => openLink(urls.rideSyncUrl())}>
      <View style={[styles.card, isTablet && styles.wide]}>
        <View style={styles.texts}>
          <BodyText level="large" weight="semibold" text={tStr('Activity Sync')} />
          <BodyText level="small" text={explanation} />
        </View>
        <View style={styles.link}>
          <BodyText level="small" weight="semibold" text={tStr('Manage Activity Sync')} style={styles.shrinking} />
          <Icon name="web-link" size={14} color="grey12" />
        </View>
      </View>
    </Button>
  );
});

/**
 * On a tablet `wide` comes after `card` in the style list, so its gap of 24 replaces 12 and the
 * two blocks stand side by side.
 */
const styles = StyleSheet.create({
  card: { flex: 1, padding: 16, gap: 12 },
  wide: { flexDirection: 'row', alignItems: 'center', gap: 24 },
  texts: { flexShrink: 1, flexGrow: 1, gap: 4 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  shrinking: { flexShrink: 1 },
});
