/*
 * Lays out the sheet of device controls used while riding: calibration, heart rate display, mode
 * and level settings, devices to choose again, and search. The connected devices come from one
 * view model, while each device's settings come from another that is keyed by its id. The ride
 * object is passed down to the parts that must tell it about leaving for calibration or for the
 * device list. Those parts close the sheet themselves where another screen takes its place.
 */
import { BottomSheetHeader } from '@app/components/bottom-sheet/BottomSheetHeader';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import Button from '@app/components/buttons/Button';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { UIStore } from '@app/components/screen-info/UIStore';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { Device } from '@app/devices/model/Device';
import type { RideWithDevices } from '@app/slots/devices';
import { SwitchRow } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { CalibrationView } from '../calibration/CalibrationView';
import { ChoiceButtons, type ChoiceProps } from '../choices';
import { DeviceSearch } from '../DeviceSearch';
import { DevicesViewModel } from '../DevicesViewModel';
import { ChooseAgainCard, SearchButtons } from '../searchControls';
import { DeviceSettingsViewModel } from '../settings/DeviceSettingsViewModel';
import {
  ReadingSwitches,
  TrainerLevelControl,
  WattlinkLevelControl,
  trainerModeOptions,
  wattlinkOptions,
} from '../settings/settingControls';
import { TestDeviceList } from '../simulated/simulatedEditors';
import { TestDeviceGate } from '../simulated/TestDeviceGate';

export interface DeviceQuickActionsProps {
  /**
   * May be absent, which is why calls on it are optional. The sheet then still works, but the
   * heart rate switch shows off and pressing it changes nothing.
   */
  readonly workoutPlayerViewModel?: RideWithDevices;
}

/** The device controls that a rider may need during a ride. */
export const DeviceQuickActionsBottomSheet = observer(function DeviceQuickActionsBottomSheet({
  workoutPlayerViewModel: ride,
}: DeviceQuickActionsProps) {
  // These are roles, not distinct devices: the same object may come back as both trainer and power
  // meter. The calibration and heart rate parts go by role, whereas the settings below go by
  // device.
  const { trainer, powerMeter, heartRateDevice } = useViewModel(DevicesViewModel).viewModel;
  const { devicesToChooseAgain } = useContainer(DeviceSearch);
  const { dimensions, isMobile, isLandscape } = useContainer(UIStore).screenInfo;
  // Flipped by a double press on the calibration hint. The gate sits in the section that needs a
  // connected device, so without one there is no hint to press.
  const [showsTestDevices, setShowsTestDevices] = useState(false);
  // One device may have two of the roles.
  const devices = [...new Set([trainer, powerMeter, heartRateDevice])].filter((device) => device !== undefined);
  // A phone held sideways has little height, so there the footer goes at the end of the scrolled
  // content. Elsewhere it stays fixed beneath the scroll view and remains visible.
  const isShort = isMobile && isLandscape;
  const footer = <AllDevicesFooter ride={ride} />;
  // The sheet takes 65% of the screen's height, for example 520 of 800, and its content scrolls
  // within that. The height follows `screenInfo`, so turning the device resizes it.
  return (
    <View style={[styles.sheet, { height: 0.65 * dimensions.height }]}>
      <BottomSheetHeader
        title={tStr('Quick Actions')}
        setAccessibilityFocusOnMount
        accessibilityLabels={{ heading: tStr('quick actions screen'), closeButton: tStr('close quick actions screen') }}
      />
      <ScrollView contentContainerStyle={styles.content}>
        {devices.length > 0 && (
          <View style={styles.section}>
            <View>
              <Heading level="7" text={tStr('Calibrate Devices')} />
              <TestDeviceGate onDoublePress={() => setShowsTestDevices(!showsTestDevices)}>
                <BodyText level="small" color="grey10" text={tStr('Recommended before every workout.')} />
              </TestDeviceGate>
            </View>
            <View style={styles.row}>
              {trainer && <CalibrateDeviceButton key={trainer.id} device={trainer} ride={ride} />}
              {powerMeter && <CalibrateDeviceButton key={powerMeter.id} device={powerMeter} ride={ride} />}
            </View>
          </View>
        )}
        {heartRateDevice && (
          <View>
            <Heading level="7" text={tStr('Heart Rate')} />
            <SwitchRow
              label="Show Heart Rate"
              value={ride?.showHeartRate ?? false}
              onValueChange={() => ride?.toggleShowHeartRate()}
            />
          </View>
        )}
        {devices.map((device) => (
          <QuickDeviceSettings key={device.id} device={device} />
        ))}
        {showsTestDevices && <TestDeviceList />}
        {devicesToChooseAgain.map((device) => (
          <ChooseAgainCard key={device.id} device={device} />
        ))}
        <SearchButtons />
        {isShort && footer}
      </ScrollView>
      {!isShort && footer}
    </View>
  );
});

/**
 * Offers calibration for one device, or shows a check mark once its calibration is no longer
 * stale. Trainers and power meters take different routes: a trainer opens its own panel, while a
 * power meter is calibrated with the sheet still open.
 */
const CalibrateDeviceButton = observer(function CalibrateDeviceButton(props: {
  readonly device: Device;
  readonly ride?: RideWithDevices;
}) {
  const { device, ride } = props;
  const { viewModel } = useViewModel(DeviceSettingsViewModel, device.id);
  const sheet = useContainer(BottomSheetService);
  const panels = useContainer(SidePanelService);
  // The title follows what the device is, not the role it was passed for. A trainer that also
  // fills the power meter role is therefore called a trainer in both places.
  const title = device.isTrainer ? tStr('Smart Trainer') : tStr('Power Meter');
  // This return comes after the hooks so that their order stays the same when a calibration
  // finishes and the button gives way to the check mark.
  if (!device.isCalibrationStale) {
    return (
      <View style={[styles.calibration, styles.calibrated]}>
        <Icon name="checkmark-thick" color="green1" accessibilityLabel={tStr('Calibrated')} />
        <BodyText level="small" weight="semibold" color="grey8" text={title} />
      </View>
    );
  }
  const calibrate = () => {
    // The ride is told before anything opens, and `onClose` is its counterpart. Both routes must
    // pass `onClose` on, or the ride would never hear that the rider has come back.
    ride?.handleNavigateToSpindown();
    const onClose = () => ride?.handleReturnFromSpindown();
    // The view model runs this calibration and receives the callback. Returning here keeps the
    // sheet open, so the button can show the progress text.
    if (!device.isTrainer) return viewModel.requestCalibration(onClose);
    // The sheet is closed before the panel opens, so that the panel is not left sharing the screen
    // with it.
    sheet.close();
    panels.openPrimary(CalibrationView, { device, workoutPlayerViewModel: ride }, { onClose });
  };
  // The accessibility label keeps naming the device while the visible text changes to the progress
  // message, so the control stays recognisable when two of them stand side by side.
  return (
    <Button
      size="small"
      text={viewModel.isCalibrating ? tStr('Calibrating...') : title}
      accessibilityLabel={tStr({ id: 'calibrate {title}', values: { title } })}
      style={styles.calibration}
      onPress={calibrate}
    />
  );
});

/**
 * Draws the settings that one device offers. A device may yield a trainer mode section, a Wattlink
 * section, both or neither, and the reading switches follow in each case.
 */
const QuickDeviceSettings = observer(function QuickDeviceSettings({ device }: { readonly device: Device }) {
  const { trainer, offersWattlink } = useViewModel(DeviceSettingsViewModel, device.id).viewModel;
  // This runs before the check for a trainer, so the function has to accept the value given for a
  // device that is not one. An empty list hides the whole section, including the level control.
  const modes = trainerModeOptions(trainer);
  return (
    <>
      {trainer && modes.length > 0 && (
        <ModeSection
          title={tStr('Trainer Mode')}
          options={modes}
          value={trainer.trainerMode}
          onChange={(mode) => trainer.useMode(mode)}
        >
          <TrainerLevelControl trainer={trainer} />
        </ModeSection>
      )}
      {offersWattlink && (
        <ModeSection
          title={tStr('Wattlink')}
          options={wattlinkOptions()}
          value={device.wattlink}
          onChange={(mode) => device.wattlinkChanged(mode)}
        >
          <WattlinkLevelControl device={device} />
        </ModeSection>
      )}
      <ReadingSwitches device={device} />
    </>
  );
});

/**
 * Puts a heading over a set of choices, with the control for the chosen mode beneath. `Mode` ties
 * the options, the current value and the change handler to one type, so a trainer mode cannot be
 * handed to the Wattlink handler. The title is used for the heading and also passed on to the
 * buttons.
 */
function ModeSection<Mode>({ children, ...choice }: ChoiceProps<Mode> & { readonly children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Heading level="7" text={choice.title} />
      <ChoiceButtons {...choice} />
      {children}
    </View>
  );
}

const AllDevicesFooter = observer(function AllDevicesFooter({ ride }: { readonly ride?: RideWithDevices }) {
  const sheet = useContainer(BottomSheetService);
  // Closes the sheet first, then asks the ride to go to the device list. Without a ride, the press
  // does no more than close the sheet.
  const leave = () => {
    sheet.close();
    ride?.handleNavigateToDevices();
  };
  return (
    <View style={[styles.footer, safeArea('Bottom')]}>
      <Button
        type="basic"
        size="small"
        stretch
        icon="arrow-right"
        iconSide="right"
        text={tStr('Go To All Devices')}
        style={styles.leave}
        onPress={leave}
      />
    </View>
  );
});

/**
 * `calibration` has a basis of 0 and grows, so two entries share the row equally whatever the
 * length of their titles. The calibrated state uses the same style, which keeps the widths
 * unchanged when a button turns into a check mark.
 */
const styles = StyleSheet.create({
  sheet: { backgroundColor: colors.grey3, borderTopWidth: 1, borderColor: colors.grey5 },
  content: { width: '100%', maxWidth: 640, alignSelf: 'center', gap: 20, padding: 16 },
  section: { gap: 10 },
  row: { flexDirection: 'row', gap: 8 },
  calibration: { flex: 1, flexBasis: 0, minHeight: MIN_TOUCH_SIDE },
  calibrated: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, paddingHorizontal: 13 },
  footer: { borderTopWidth: 1, borderColor: colors.grey5 },
  leave: { minHeight: 52 },
});
