/*
 * Draws the bar at the top of the devices screen: a count of the devices shown, and one button for
 * each radio. It keeps no state, but reads the count and the radio states from the view model
 * while rendering. Presses open side panels: a radio button opens the signal help for its radio,
 * and a double press on the count opens the simulated devices.
 */
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { Radio } from './DeviceSearch';
import type { DevicesViewModel } from './DevicesViewModel';
import { DeviceSignalView } from './help/DeviceSignalView';
import { SimulatedDevicesView } from './simulated/SimulatedDevicesView';
import { TestDeviceGate } from './simulated/TestDeviceGate';

/** How many devices are in range, and which radios work. */
export const DevicesStatusHeader = observer(function DevicesStatusHeader({
  viewModel,
}: {
  readonly viewModel: DevicesViewModel;
}) {
  const panels = useContainer(SidePanelService);
  // Devices that must be chosen again are left out of this list. With three discovered devices,
  // one of them to be chosen again, the label says 2; with only that one it says 0 beside the red
  // icon, although the screen still shows a card for it.
  const count = viewModel.sortedDisplayedDevices.length;
  return (
    <View style={styles.bar}>
      {count === 0 && <Icon name="information" color="red2" />}
      <TestDeviceGate onDoublePress={() => panels.openPrimary(SimulatedDevicesView)}>
        <CapsLabel text={tStr({ id: '{0} Found', values: { 0: count } })} testID="devicesFoundLabel" />
      </TestDeviceGate>
      <View style={styles.radios}>
        <RadioButton radio="bluetooth" isOn={viewModel.isBluetoothConnected} />
        <RadioButton radio="ant" isOn={viewModel.isAntConnected} />
      </View>
    </View>
  );
});

/**
 * The radio's name also serves as the icon name, the start of the test ID and the panel's `type`,
 * so `ant` gives `antButton`. A new radio needs an icon of the same name.
 */
const RadioButton = observer(function RadioButton({ radio, isOn }: { readonly radio: Radio; readonly isOn: boolean }) {
  const panels = useContainer(SidePanelService);
  // Fills the placeholder of the accessibility label, which has to name the radio because the
  // visible text says only On or Off.
  const values = { 0: isOn ? 'on' : 'off' };
  return (
    <Button
      size="small"
      icon={radio}
      text={isOn ? tStr('On') : tStr('Off')}
      textStyle={{ color: isOn ? colors.green1 : colors.grey10 }}
      style={styles.radio}
      accessibilityLabel={
        radio === 'ant' ? tStr({ id: 'Ant plus {0}', values }) : tStr({ id: 'Bluetooth {0}', values })
      }
      testID={`${radio}Button`}
      onPress={() => panels.openPrimary(DeviceSignalView, { type: radio })}
    />
  );
});

/**
 * The automatic left margin keeps the radio buttons at the right edge, even when they wrap. The
 * height is a minimum, so the bar can grow with that second row.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    // In some languages a narrow phone needs a second row.
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 8,
    minHeight: 52,
    paddingVertical: 8,
    paddingHorizontal: isTablet ? 24 : 16,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: colors.grey4,
  },
  radios: { flexDirection: 'row', gap: 8, marginLeft: 'auto' },
  radio: { borderColor: colors.grey6 },
});
