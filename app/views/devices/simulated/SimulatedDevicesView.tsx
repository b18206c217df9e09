/*
 * Shows the simulated devices of `SimulatedDeviceManager` and lets a tester add, switch, edit and
 * remove them. The manager owns the list; the rows and the shortcut sheet just call it and redraw
 * or close afterwards. Each call that returns a promise goes through `DeviceFailures`, so no press
 * leaves an unhandled error. Editing happens in a separate slide-out, which gets the device object
 * itself.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import Button from '@app/components/buttons/Button';
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { Icon } from '@app/components/icons/Icon';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { simDeviceNameParser } from '@app/components/side-panel/blocks/labelParsers';
import { SidePanelFooter } from '@app/components/side-panel/blocks/SidePanelFooter';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { SensorType } from '@app/core/enumerations';
import { getIcon } from '@app/devices/model/sensors';
import type { SimulatedCompositeDevice } from '@app/devices/simulated/SimulatedCompositeDevice';
import { SimulatedDeviceManager } from '@app/devices/simulated/SimulatedDeviceManager';
import { SwitchRow } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { DeviceFailures } from '../DeviceFailures';
import { describeKind, networkIcon } from '../deviceKinds';
import { SIMULATED_DEVICE_EDIT_KEY, SimulatedDeviceEditView } from './simulatedEditors';

/**
 * The order here is the order of the buttons in the shortcut sheet. Each entry also gives its
 * button a label and a test id, so removing one takes away a button that UI tests may press.
 */
const SHORTCUTS = [SensorType.Trainer, SensorType.SpeedCadence, SensorType.Power, SensorType.HeartRate];

/** The side panel that adds, switches and removes test devices. As a tool for testers, it is not translated. */
export const SimulatedDevicesView = observer(function SimulatedDevicesView() {
  const manager = useContainer(SimulatedDeviceManager);
  const sheet = useContainer(BottomSheetService);
  const failures = useContainer(DeviceFailures);
  // The two buttons add devices in different ways: 'Add Device' calls the manager without a type
  // and leaves the choice to it, while the sheet opened by the other asks for a certain type.
  const footer = (
    <SidePanelFooter>
      <Button
        size="small"
        text="UI Test Shortcuts"
        testID="uiTestShortcutButton"
        onPress={() => sheet.open(Shortcuts, {}, { withOverlay: true })}
      />
      <Button
        size="small"
        type="primary"
        text="Add Device"
        testID="addDeviceButton"
        onPress={() => void failures.watch(manager.addNewDevice())}
      />
    </SidePanelFooter>
  );
  return (
    <BasicSidePanel title="Simulated Devices" scroll fullSize footer={{ type: 'custom', Component: footer }}>
      {manager.devices.map((device) => (
        <DeviceRow key={device.id} device={device} />
      ))}
      {manager.devices.length === 0 && (
        <CenteredEmptyState
          icon="zeduvuraic-trainer"
          heading="No Simulated Devices"
          text="Add one and switch it on. It then appears on the devices screen, ready to pair."
        />
      )}
    </BasicSidePanel>
  );
});

/**
 * One device with three separate actions: a press on the text edits it, the switch turns it on or
 * off, and the last button deletes it without asking. It is an observer of its own, so a change in
 * one device need not redraw the whole list.
 */
const DeviceRow = observer(function DeviceRow({ device }: { readonly device: SimulatedCompositeDevice }) {
  const manager = useContainer(SimulatedDeviceManager);
  const panels = useContainer(SidePanelService);
  const failures = useContainer(DeviceFailures);
  // The name is part of the test ids, so renaming a device changes them. The card and the switch
  // use the form from `simDeviceNameParser`, while the delete button uses the name unchanged.
  const { id, name } = device;
  // On a tablet an editor may still be open for another device. It is closed first, because
  // closing after opening would hit the new editor instead.
  const edit = () => {
    if (panels.isTabletSlideOutOpen) panels.closeSlideOut();
    panels.openSlideOut(SimulatedDeviceEditView, { device }, SIMULATED_DEVICE_EDIT_KEY);
  };
  // The switch shows `isDiscovered` from the device rather than a state of its own. If turning it
  // on fails, it goes on showing what the device reports.
  return (
    <View style={styles.row}>
      <TouchableOpacityScrollable
        role="button"
        testID={`deviceCard${simDeviceNameParser(name)}`}
        style={styles.identity}
        onPress={edit}
      >
        <Icon name={getIcon(device.sensorType) ?? undefined} size={24} />
        <View style={styles.texts}>
          <BodyText level="small" weight="semibold" color="grey15" numberOfLines={2} text={name} testID="deviceName" />
          <View style={styles.kind}>
            <Icon name={networkIcon(device)} size={12} />
            <BodyText level="micro" color="grey10" numberOfLines={1} text={describeKind(device)} />
          </View>
        </View>
      </TouchableOpacityScrollable>
      <SwitchRow
        label={name}
        isLabelHidden
        testID={`deviceToggle${simDeviceNameParser(name)}`}
        value={device.isDiscovered}
        onValueChange={(isOn) => void failures.watch(isOn ? manager.turnOnDevice(id) : manager.turnOffDevice(id))}
      />
      <Button
        type="basic"
        size="medium"
        isSquare
        icon="delete"
        iconColor="red2"
        accessibilityLabel={`Delete ${name}`}
        testID={`deleteButton${name}`}
        onPress={() => void failures.watch(manager.removeDevice(id))}
      />
    </View>
  );
});

/**
 * The content of the bottom sheet, with one button for each shortcut type and one that removes all
 * devices. It reads no observable state, so it is not wrapped in `observer`.
 */
function Shortcuts() {
  const manager = useContainer(SimulatedDeviceManager);
  const sheet = useContainer(BottomSheetService);
  const failures = useContainer(DeviceFailures);
  // Waits for the watched work before it closes the sheet, so a test that sees the sheet gone can
  // expect the work to be over. `sheet.close` is handed over without its object and has to work
  // without `this`.
  const closeAfter = (work: Promise<unknown>) => void failures.watch(work).then(sheet.close);
  // `SensorType[type]` looks up the name of the enum member, which serves as label and test id.
  // Renaming a member therefore changes both.
  return (
    <View style={styles.sheet}>
      <View style={styles.shortcuts}>
        {SHORTCUTS.map((type) => (
          <Button
            key={type}
            stretch
            text={SensorType[type]}
            testID={`${SensorType[type]}Button`}
            onPress={() => closeAfter(manager.addNewDevice(type))}
          />
        ))}
        <Button
          type="basic"
          stretch
          text="Clear All"
          testID="clearAllButton"
          onPress={() => closeAfter(manager.removeAllDevices())}
        />
      </View>
    </View>
  );
}

/**
 * The minimum height and the centring belong to the sheet, while `shortcuts` stops the buttons
 * from growing wider than 400 on a large screen.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingRight: 4,
    borderBottomWidth: 1,
    borderColor: colors.grey5,
  },
  identity: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 12, paddingLeft: 16 },
  texts: { flex: 1 },
  kind: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  sheet: { minHeight: 300, alignItems: 'center', justifyContent: 'center', padding: 16, backgroundColor: colors.grey3 },
  shortcuts: { width: '100%', maxWidth: 400, gap: 10 },
});
