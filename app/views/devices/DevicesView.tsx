/*
 * Puts the screen together from the status header, a middle part and the Speedwatt bar. The middle
 * is either a scrolling list of cards or an empty state that invites the rider to search. Cards
 * come from two sources that do not overlap: the view model gives the devices in range without
 * those to choose again, and `DeviceSearch` gives exactly those. Both are read during render, so
 * the observer switches between list and empty state as devices and radios come and go.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import Button from '@app/components/buttons/Button';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { DEVICES } from '@app/navigation/BackHandlerService';
import { useBackWhileFocused } from '@app/navigation/backHooks';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';
import { DeviceCard } from './DeviceCard';
import { DeviceSearch } from './DeviceSearch';
import { DevicesStatusHeader } from './DevicesStatusHeader';
import { DevicesViewModel } from './DevicesViewModel';
import { DeviceHelpPanel } from './help/DeviceHelpPanel';
import { DeviceSignalView } from './help/DeviceSignalView';
import { GetHelpLink } from './help/helpLinks';
import { ChooseAgainCard, SearchButton, SearchButtons } from './searchControls';
import { SpeedwattBar } from './speedwatt/SpeedwattBar';

/** The screen on which the rider finds, pairs and manages sensors and trainers. */
export const DevicesView = observer(function DevicesView() {
  const { viewModel } = useViewModel(DevicesViewModel);
  // Destructuring runs the getter here, inside the render, which is what makes the observer follow
  // it. Reading it outside an observer would give a list that never updates.
  const { devicesToChooseAgain } = useContainer(DeviceSearch);
  useSendScreenMainViewEvent('devices');
  // The arrow function keeps `goBack` bound to the view model, since the method reads `this`.
  useBackWhileFocused(DEVICES, () => viewModel.goBack());

  const { sortedDisplayedDevices: devices } = viewModel;
  const hasRadio = viewModel.isAntConnected || viewModel.isBluetoothConnected;
  // Without a radio the cards are hidden even if there are some to show: two devices to choose
  // again and no radio give the empty state, while the same two with Bluetooth on give the list.
  const hasCards = hasRadio && devices.length + devicesToChooseAgain.length > 0;
  return (
    <View style={styles.screen}>
      <DevicesStatusHeader viewModel={viewModel} />
      {hasCards ? (
        <ScrollView testID="devicesScrollView" contentContainerStyle={styles.list}>
          <SearchButtons />
          <View style={styles.cards}>
            {devices.map((device) => (
              <DeviceCard key={device.id} device={device} viewModel={viewModel} style={styles.card} />
            ))}
            {devicesToChooseAgain.map((device) => (
              <ChooseAgainCard key={device.id} device={device} style={styles.card} />
            ))}
          </View>
          <HelpLink />
        </ScrollView>
      ) : (
        <NoDevices hasRadio={hasRadio} isAntConnected={viewModel.isAntConnected} />
      )}
      <SpeedwattBar isActive={viewModel.isSpeedwattActive} isDisabled={viewModel.isPowerDeviceConnected} />
    </View>
  );
});

/**
 * `hasRadio` picks the icon, heading and text. `isAntConnected` only helps to word the heading,
 * and implies `hasRadio`.
 */
interface NoDevicesProps {
  readonly hasRadio: boolean;
  readonly isAntConnected: boolean;
}

const NoDevices = observer(function NoDevices({ hasRadio, isAntConnected }: NoDevicesProps) {
  const search = useContainer(DeviceSearch);
  const panels = useContainer(SidePanelService);
  // An ANT+ dongle searches by itself, Bluetooth only after a press.
  const isSearching = isAntConnected || search.busyRadio !== null;
  // Used only when there is a radio. With Bluetooth alone and no search running it invites the
  // rider to pair; once a search starts it says that devices are being searched for. `busyRadio`
  // stays set after the chooser closes, while the chosen sensor is being recognised, so the
  // heading does not flip back in between.
  const invitation = isSearching ? tStr('Searching for Devices') : tStr('Pair Your Devices');
  // Each extra button belongs to one obstacle with which `canSearch` refuses that radio, and opens
  // the panel about it. `obstacleOf` also answers `unsupported-browser` when a radio has no
  // connector at all, so the Bluetooth help appears then too.
  return (
    <ScrollView contentContainerStyle={styles.empty}>
      <CenteredEmptyState
        icon={hasRadio ? 'search' : 'unpaired'}
        heading={hasRadio ? invitation : tStr('No Bluetooth or ANT+ Signal Detected')}
        text={
          hasRadio
            ? tStr('Double check your devices are powered on, woken up and within range to pair.')
            : tStr('Ensure that Bluetooth or ANT+ is turned on to pair your devices.')
        }
      >
        <View style={styles.actions}>
          <SearchButton radio="bluetooth" type="primary" stretch />
          {search.obstacleOf('bluetooth') === 'unsupported-browser' && (
            <Button
              stretch
              icon="bluetooth"
              text={tStr('How to Get Bluetooth')}
              onPress={() => panels.openPrimary(DeviceSignalView, { type: 'bluetooth' })}
            />
          )}
          <SearchButton radio="ant" stretch />
          {search.obstacleOf('ant') === 'no-network-key' && (
            <Button
              stretch
              icon="ant"
              text={tStr('Set Up ANT+')}
              onPress={() => panels.openPrimary(DeviceSignalView, { type: 'ant' })}
            />
          )}
        </View>
        <HelpLink />
      </CenteredEmptyState>
    </ScrollView>
  );
});

/**
 * Shared by the list and the empty state, so help can be reached from either.
 */
const HelpLink = observer(function HelpLink() {
  const panels = useContainer(SidePanelService);
  return <GetHelpLink question={tStr("Can't find your device?")} onPress={() => panels.openPrimary(DeviceHelpPanel)} />;
});

/**
 * On a tablet, cards of a fixed width flow into rows; on a phone each fills the width in one
 * column. `flexGrow` lets the empty state take the full height and still scroll when its content
 * is taller.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.grey2 },
  list: { padding: isTablet ? 24 : 16, gap: 16 },
  cards: isTablet ? { flexDirection: 'row', flexWrap: 'wrap', gap: 16 } : { gap: 12 },
  card: { minHeight: 148, width: isTablet ? 304 : '100%' },
  empty: { flexGrow: 1 },
  actions: { alignSelf: 'stretch', gap: 12, marginTop: 24, marginBottom: 12 },
});
