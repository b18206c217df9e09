/*
 * Shows a pressable card that opens the Apple Watch setup in the side panel and closes the modal.
 * Both services come from the container, and the card keeps no state.
 */
import { Card } from '@app/components/feedback/Card';
import { Icon } from '@app/components/icons/Icon';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { AppleSyncSetupOverview } from '@app/slots/watch';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

export const AppleSyncButton = observer(function AppleSyncButton() {
  const panels = useContainer(SidePanelService);
  const modal = useContainer(ModalService);
  // The setup opens in the side panel, which the modal service does not manage, so the modal has
  // to be closed separately.
  const open = () => {
    panels.openPrimary(AppleSyncSetupOverview, {});
    modal.close();
  };
  return (
    <Card onPress={open} style={styles.card}>
      <View style={styles.texts}>
        <BodyText level="large" weight="semibold" text={tStr('Connect to Apple Watch')} />
        <BodyText
          level="small"
          text={tStr(
            'Connect your Apple account to share your training data and push Velantor workouts to your Apple devices.',
          )}
        />
      </View>
      <Icon name="arrow-right" size={14} />
    </Card>
  );
});

/**
 * The texts take the width that the icon leaves, so a long translation wraps and the arrow keeps
 * its place at the right edge.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 24, padding: 16 },
  texts: { flex: 1, gap: 4 },
});
