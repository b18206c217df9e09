/*
 * Lists the outside services as cards and opens a side panel for the one that is pressed.
 * RideSyncService holds the connection state; this view asks for it and shows a failure, a loading
 * state or the list. The cards themselves come from the fixed providerInfo, so the fetched state
 * decides only how each one is marked.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { FailedState } from '@app/components/failures/loadFailures';
import { Card } from '@app/components/feedback/Card';
import { Loading } from '@app/components/feedback/Loading';
import { LAYOUT_MAX_WIDTH } from '@app/components/layout/MaxWidthLayout';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { RideSyncService } from '@app/domain/outside-services/RideSyncService';
import { browserAppState } from '@platform/app-state/browserAppState';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { type ProviderInfo, providerInfo } from './providerInfo';
import { ProviderLogo } from './ProviderLogo';
import { RideSyncProviderPanel } from './RideSyncProviderPanel';

/** The outside services, and which of them are connected. */
export const RideSyncView = observer(function RideSyncView() {
  useSendScreenMainViewEvent('activity_sync');
  const rideSync = useContainer(RideSyncService);
  // Fetches on opening and again whenever the app becomes active. The value returned by onChange
  // serves as the effect's cleanup, which ends the subscription when the view goes away.
  useEffect(() => {
    void rideSync.fetchRideSyncState();
    // The rider may come back from connecting a service on the website.
    return browserAppState.onChange((state) => state === 'active' && void rideSync.fetchRideSyncState());
  }, [rideSync]);

  // Checked before the loading state: after a first fetch that failed there is no state yet, and
  // the other order would show the loading indicator with no way to retry.
  if (rideSync.hasFailed)
    return (
      <FailedState
        heading={tStr('Your services could not be loaded')}
        text={tStr('Check your network, then try again.')}
        onRetry={() => void rideSync.fetchRideSyncState()}
      />
    );
  if (!rideSync.rideSyncState) return <Loading />;
  return (
    <ScrollView contentContainerStyle={styles.list}>
      {providerInfo.map((info) => (
        <RideSyncProviderCard key={info.provider} info={info} />
      ))}
    </ScrollView>
  );
});

/**
 * The border and the label both follow the connection state, so it is not told by colour alone. A
 * press opens the same panel in either case, and the panel offers the fitting action.
 */
const RideSyncProviderCard = observer(function RideSyncProviderCard({ info }: { readonly info: ProviderInfo }) {
  const panels = useContainer(SidePanelService);
  const isConnected = useContainer(RideSyncService).isProviderConnected(info.provider);
  return (
    <Card
      borderColor={isConnected ? 'green' : 'default'}
      onPress={() => panels.openPrimary(RideSyncProviderPanel, { info })}
      style={styles.card}
    >
      <View style={styles.name}>
        <ProviderLogo provider={info.provider} size={48} />
        <Heading level="6" text={info.name} />
      </View>
      <BodyText level="small" text={info.description} />
      <BodyText
        level="small"
        weight="semibold"
        color={isConnected ? 'green1' : 'grey15'}
        text={isConnected ? tStr('Connected') : tStr('Connect')}
      />
    </Card>
  );
});

/**
 * The list fills a narrow screen, and stays centred at the maximum layout width on a wider one.
 */
const styles = StyleSheet.create({
  list: { width: '100%', maxWidth: LAYOUT_MAX_WIDTH, alignSelf: 'center', padding: 16, gap: 16 },
  card: { padding: 16, gap: 12 },
  name: { flexDirection: 'row', alignItems: 'center', gap: 16 },
});
