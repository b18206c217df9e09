/*
 * Draws the settings panel of one device from a `DeviceSettingsViewModel`, which supplies the
 * current device and carries out most of the actions. The panel decides from the device's
 * abilities which sections appear, and hands each of them the same device and view model. Sections
 * read observable state directly, so a new connection state or calibration redraws them without
 * any local copy. Deeper screens, such as renaming, spindown calibration and the help texts, open
 * through `SidePanelService`.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelFooter, SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import {
  SidePanelFooterButton,
  SidePanelFooterIconButton,
} from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { Device } from '@app/devices/model/Device';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CALIBRATION_KEY, CalibrationView } from '../calibration/CalibrationView';
import { ChoicePicker } from '../choices';
import { describeKind, networkIcon } from '../deviceKinds';
import { BatteryReading, DeviceDataGroup, DeviceReadings } from '../readings';
import { DEVICE_NAME_KEY, DeviceNameChangeView } from './DeviceNameChangeView';
import { DeviceSettingsViewModel } from './DeviceSettingsViewModel';
import {
  ManualCalibrationInfo,
  SpindownCalibrationInfo,
  TrainerModeInfo,
  WattlinkInfo,
  zeroingAdvice,
} from './infoPanels';
import {
  ReadingSwitches,
  TrainerLevelControl,
  WattlinkLevelControl,
  trainerModeOptions,
  wattlinkOptions,
} from './settingControls';

interface SectionProps {
  readonly device: Device;
  readonly viewModel: DeviceSettingsViewModel;
}

/** The side panel of one device: its readings, its calibration and its settings. */
export const DeviceSettingsView = observer(function DeviceSettingsView({ deviceId }: { readonly deviceId: string }) {
  const { viewModel, loading } = useViewModel(DeviceSettingsViewModel, deviceId);
  useSendScreenViewEvent('device_settings');
  const { device } = viewModel;
  const title = tStr('Device Settings');
  // Covers both a device that is still being looked up and one that does not exist; `loading`
  // tells the panel which it is. The hooks stand above this return because React needs them called
  // in the same order on each render.
  if (!device) {
    return (
      <BasicSidePanel title={title} loading={loading}>
        <CenteredEmptyState
          icon="unpaired"
          heading={tStr('Device Not Found')}
          text={tStr('Double check your devices are powered on, woken up and within range to pair.')}
        />
      </BasicSidePanel>
    );
  }
  // From here on `device` is not null, so the sections can take it as a plain `Device` and need no
  // check of their own.
  const parts = { device, viewModel };
  // Renaming and forgetting are offered just for a device the rider means to keep connected. For
  // others the footer stays undefined, and `footer && ...` passes that on instead of an empty
  // custom footer.
  const footer = device.stateShowsUserIntentToConnect ? <SettingsFooter {...parts} /> : undefined;
  return (
    <BasicSidePanel title={title} scroll fullSize footer={footer && { type: 'custom', Component: footer }}>
      <Identity {...parts} />
      <Section>
        <DeviceReadings device={device} isMetric={viewModel.isMetric} />
      </Section>
      {device.supportsSpindownCalibration && <SpindownSection {...parts} />}
      {device.supportsZeroCalibration && <ManualZeroSection {...parts} />}
      <TrainerModeSection {...parts} />
      {viewModel.offersWattlink && <WattlinkSection {...parts} />}
      {(device.supportsUseHeartRateOnly || device.supportsUseCadenceOnly) && (
        <Section>
          <ReadingSwitches device={device} />
        </Section>
      )}
    </BasicSidePanel>
  );
});

const Identity = observer(function Identity({ device }: SectionProps) {
  // The text follows the rider's intent and the icon colour follows the real connection. A paired
  // trainer that is switched off therefore reads 'Paired' beside a grey icon.
  const isPaired = device.stateShowsUserIntentToConnect;
  return (
    <View style={styles.identity}>
      <Heading level="5" text={device.name} testID="deviceNameHeading" />
      <BodyText level="small" color="grey10" text={describeKind(device)} />
      <View style={styles.row}>
        <Icon name={networkIcon(device)} color={device.isConnected ? 'green1' : 'grey9'} />
        <BodyText level="small" text={isPaired ? tStr('Paired') : tStr('Not Paired')} style={styles.grow} />
        <BatteryReading device={device} glyphHeight={16} />
      </View>
    </View>
  );
});

const SpindownSection = observer(function SpindownSection({ device }: SectionProps) {
  // This section runs no calibration itself. It opens `CalibrationView` as a slide-out under its
  // own key, whereas the manual zero below is started through the view model and stays in this
  // panel.
  const panels = useContainer(SidePanelService);
  return (
    <Section title={tStr('Calibration')} info={SpindownCalibrationInfo}>
      <View style={styles.row}>
        <CalibrateButton
          device={device}
          onPress={() => panels.openSlideOut(CalibrationView, { device }, CALIBRATION_KEY)}
        />
        <BodyText level="micro" color="grey10" text={tStr('Recommended before every workout.')} style={styles.note} />
      </View>
    </Section>
  );
});

const ManualZeroSection = observer(function ManualZeroSection({ device, viewModel }: SectionProps) {
  // While a zeroing runs, a disabled button takes the place of the active one, so it cannot be
  // pressed twice. The offset is hidden during that time and when the calibration is stale, since
  // it would then be out of date. `??` replaces just a missing offset with '--', so an offset of 0
  // is shown as '0'.
  const { isCalibrating } = viewModel;
  return (
    <Section title={tStr('Manual Zero')} info={ManualCalibrationInfo}>
      <BodyText level="small" color="grey10" text={zeroingAdvice()} />
      {isCalibrating ? (
        <Button size="small" stretch isDisabled text={tStr('Calibrating...')} />
      ) : (
        <CalibrateButton device={device} stretch onPress={() => viewModel.requestCalibration()} />
      )}
      {!isCalibrating && !device.isCalibrationStale && device.shouldShowOffset && (
        <DeviceDataGroup label={tStr('Offset')} stat={String(device.lastCalibrationOffset ?? '--')} testID="offset" />
      )}
    </Section>
  );
});

const CalibrateButton = observer(function CalibrateButton({
  device,
  ...rest
}: ButtonProps & { readonly device: Device }) {
  // A stale calibration asks for action with a primary button; a fresh one shows a green tick but
  // can still be pressed to calibrate again. `rest` is spread last, so a prop given by the caller
  // wins over the look chosen here and over `isDisabled`. Callers that pass `isDisabled` would
  // lose the connection check.
  const face: ButtonProps = device.isCalibrationStale
    ? { type: 'primary', text: tStr('Calibrate Now') }
    : { icon: 'checkmark-thick', iconColor: 'green1', text: tStr('Calibrated') };
  return <Button size="small" isDisabled={!device.isConnected} {...face} {...rest} />;
});

const TrainerModeSection = observer(function TrainerModeSection({ viewModel: { trainer } }: SectionProps) {
  const options = trainerModeOptions(trainer);
  // `trainer` is null for a device that is not a trainer, and the list is empty for a trainer that
  // allows none of the three modes on offer. In both cases the whole section goes, heading
  // included.
  if (!trainer || options.length === 0) return null;
  const title = tStr('Trainer Mode');
  return (
    <Section title={title} info={TrainerModeInfo}>
      <ChoicePicker
        title={title}
        options={options}
        value={trainer.trainerMode}
        onChange={(mode) => trainer.useMode(mode)}
      />
      <TrainerLevelControl trainer={trainer} />
    </Section>
  );
});

/**
 * Rendered just when `offersWattlink` holds, which needs a connected power meter besides the
 * trainer. The picker lists all four modes without a filter, and the level control below changes
 * with the mode that the device reports.
 */
const WattlinkSection = observer(function WattlinkSection({ device, viewModel }: SectionProps) {
  const title = tStr('Wattlink');
  return (
    <Section title={title} info={WattlinkInfo}>
      <ChoicePicker
        title={title}
        options={wattlinkOptions()}
        value={device.wattlink}
        onChange={(mode) => viewModel.selectedWattlinkChanged(mode)}
      />
      <WattlinkLevelControl device={device} />
    </Section>
  );
});

const SettingsFooter = observer(function SettingsFooter({ device, viewModel }: SectionProps) {
  const panels = useContainer(SidePanelService);
  const overlay = useOverlayContext();
  // The name is read when the button is pressed, so the screen starts with the current one.
  // `onSave` returns the promise of the view model, which lets the rename screen wait for the
  // outcome and keep the text if the save fails.
  const rename = () => {
    const props = { deviceName: device.name, onSave: (name: string) => viewModel.setDeviceName(name) };
    panels.openSlideOut(DeviceNameChangeView, props, DEVICE_NAME_KEY);
  };
  const forget = () =>
    overlay.openConfirmation({
      title: tStr('Forget this device?'),
      text: tStr('Are you sure you want to forget this device? You can pair it again from the devices screen.'),
      confirmText: tStr('Forget Device'),
      // Forgetting is started but not awaited, so the panels and the question close at once. A
      // failure is still caught, because `forgetDevice` hands its promise to `DeviceFailures`.
      onConfirm: () => {
        viewModel.forgetDevice(device);
        panels.closeAll();
        overlay.close();
      },
    });
  return (
    <SidePanelFooter>
      <SidePanelFooterIconButton icon="edit" accessibilityLabel={tStr('Change Device Name')} onPress={rename} />
      <SidePanelFooterIconButton
        icon="information"
        accessibilityLabel={tStr('Best Practices')}
        style={styles.secondIcon}
        onPress={() => viewModel.showBestPractices(device)}
      />
      <SidePanelFooterSpacer />
      <SidePanelFooterButton text={tStr('Forget Device')} onPress={forget} />
    </SidePanelFooter>
  );
});

/**
 * The common frame of the sections: a top border, the padding and, where there is help, a heading
 * with a button that opens it.
 */
const Section = observer(function Section(props: {
  readonly title?: string;
  /** The panel that explains the section. */
  readonly info?: () => ReactNode;
  readonly children: ReactNode;
}) {
  // The heading row depends on `info`, not on `title`: a title given without an info panel is not
  // drawn. The readings and the switches pass neither and show just their content.
  const { title, info, children } = props;
  const panels = useContainer(SidePanelService);
  return (
    <View style={styles.section}>
      {info && (
        <View style={styles.row}>
          <Heading level="7" text={title} />
          <Button
            type="basic"
            size="auto"
            icon="support"
            accessibilityLabel={tStr('Learn more')}
            onPress={() => panels.openPrimary(info)}
          />
        </View>
      )}
      {children}
    </View>
  );
});

/**
 * `grow` lets the pairing text take the free width, which pushes the battery reading to the right
 * edge of its row.
 */
const styles = StyleSheet.create({
  identity: { gap: 4, paddingHorizontal: 24, paddingVertical: 20 },
  section: { gap: 12, paddingHorizontal: 24, paddingVertical: 16, borderTopWidth: 1, borderColor: colors.grey5 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  grow: { flex: 1 },
  note: { flex: 1, lineHeight: 16, marginLeft: 4 },
  secondIcon: { marginLeft: 14 },
});
