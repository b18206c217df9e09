/*
 * Edits the configuration of simulated devices, in a full side panel and in a short form for each
 * device in a list. Both forms keep their fields in a draft that starts as the device's current
 * configuration, and typing touches only that draft. Their update buttons close the surface first
 * and then apply the draft, which loads it into the device and asks the manager to save. Which
 * fields appear follows from the draft, so a new sensor type or a flipped switch reshapes the
 * panel at once.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import Button from '@app/components/buttons/Button';
import { NumberInput } from '@app/components/inputs/NumberInput';
import TextField from '@app/components/inputs/TextField';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { WorkoutRecordMlClassificationType as Outcome, SensorType } from '@app/core/enumerations';
import type { SimulatedCompositeDevice } from '@app/devices/simulated/SimulatedCompositeDevice';
import { withSensorType } from '@app/devices/simulated/simulatedConfigs';
import { SimulatedDeviceManager } from '@app/devices/simulated/SimulatedDeviceManager';
import type { SimulatedDeviceConfig } from '@app/domain/settings/MemberSettings';
import { SwitchRow } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ChoiceButtons, ChoicePicker } from '../choices';
import { DeviceFailures } from '../DeviceFailures';

export const SIMULATED_DEVICE_EDIT_KEY = 'SimulatedDeviceEditView';

const SENSOR_TYPES = [
  { value: SensorType.Power, label: 'Power' },
  { value: SensorType.Trainer, label: 'Trainer' },
  { value: SensorType.HeartRate, label: 'HeartRate' },
  { value: SensorType.SpeedCadence, label: 'Speed & Cadence' },
  { value: SensorType.Speed, label: 'Speed' },
  { value: SensorType.Cadence, label: 'Cadence' },
];
/**
 * Offered only while power follows ERG; otherwise the panel asks for a fixed power number in its
 * place.
 */
const OUTCOMES = [
  { value: Outcome.Pass, label: 'Pass' },
  { value: Outcome.SuperPass, label: 'Super Pass' },
  { value: Outcome.Struggle, label: 'Struggle' },
  { value: Outcome.Fail, label: 'Fail' },
];
const POWER_SOURCES = [
  { value: false, label: 'Static' },
  { value: true, label: 'ERG Follow' },
];
const CALIBRATION_RESULTS = [
  { value: true, label: 'Report Success' },
  { value: false, label: 'Report Failure' },
];
/**
 * The keys are field names of the configuration, so one helper can read and write the field it
 * shows. `highest` is itself allowed: a heart rate of 300 passes and 301 does not.
 */
const READINGS = {
  powerToReport: { label: 'Power', highest: 2000 },
  speedToReport: { label: 'Speed', highest: 2000 },
  cadenceToReport: { label: 'Cadence', highest: 2000 },
  heartRateToReport: { label: 'Heart rate', highest: 300 },
};

interface EditorProps {
  readonly device: SimulatedCompositeDevice;
}

/** A copy of the device's configuration with the fields that edit it. The device changes only at `apply`. */
function useDraft(device: SimulatedCompositeDevice) {
  const manager = useContainer(SimulatedDeviceManager);
  const failures = useContainer(DeviceFailures);
  // The configuration is read for the first render only. A later change to the device does not
  // reach an open draft, and applying the draft replaces that change, except for `discovered`.
  const [draft, setDraft] = useState(device.config);
  // Merges into the latest state, not into the draft of this render, so two changes made before
  // the next render both survive.
  const change = (changes: Partial<SimulatedDeviceConfig>) => setDraft((last) => ({ ...last, ...changes }));
  // Derived and not stored. If a trainer that follows ERG becomes a power meter, `useErgFollow`
  // may stay true in the draft, but `followsErg` turns false and the number field for power comes
  // back.
  const canFollowErg = draft.sensorType === SensorType.Trainer && draft.supportsPower;

  // Uses the draft of the render that created it, so it still works after the caller has closed
  // the panel or sheet.
  const apply = () => {
    // The device may have been switched on or off since the copy was taken.
    device.loadConfig({ ...draft, discovered: device.isDiscovered });
    // Nobody awaits the save: the device has already been given the new configuration, and the
    // outcome is left to `failures`.
    void failures.watch(manager.save());
  };
  const numberField = (key: keyof typeof READINGS) => (
    <View>
      <NumberInput
        label={READINGS[key].label}
        placeholder="0"
        number={draft[key]}
        isValid={(value) => value >= 0 && value <= READINGS[key].highest}
        onNumberChange={(value) => change({ [key]: value })}
      />
    </View>
  );
  // Is `false` when the draft cannot follow ERG, which React renders as nothing, so both editors
  // can place it without a check.
  const powerSource = canFollowErg && (
    <ChoiceButtons
      title="Power"
      options={POWER_SOURCES}
      value={draft.useErgFollow}
      onChange={(useErgFollow) => change({ useErgFollow })}
    />
  );
  return { draft, change, apply, numberField, powerSource, followsErg: canFollowErg && draft.useErgFollow };
}

/** The side panel that edits everything about a test device. */
export function SimulatedDeviceEditView({ device }: EditorProps) {
  const panels = useContainer(SidePanelService);
  const { draft, change, apply, numberField, powerSource, followsErg } = useDraft(device);
  // Cancel uses this alone, so the draft is not applied and the device keeps its configuration.
  const close = () => panels.closeSlideOut();
  const update = () => {
    close();
    apply();
  };
  // The template type admits only keys that begin with `supports`, so a switch can't be bound to
  // the name or a reading by mistake.
  const toggle = (label: string, key: Extract<keyof SimulatedDeviceConfig, `supports${string}`>) => (
    <SwitchRow label={label} value={draft[key]} onValueChange={(isOn) => change({ [key]: isOn })} />
  );
  return (
    <BasicSidePanel
      title={`Edit ${draft.name}`}
      sidePanelKey={SIMULATED_DEVICE_EDIT_KEY}
      fullSize
      footer={{
        type: 'custom-and-success',
        button1: { text: 'Cancel', onPress: close },
        button2: { text: 'Update Device', onPress: update },
      }}
    >
      <ScrollView testID="simulatedDevicesEditScrollView" contentContainerStyle={styles.form}>
        <View>
          <TextField
            label="Device Name"
            autoCorrect={false}
            value={draft.name}
            onChangeText={(name) => change({ name })}
          />
        </View>
        <ChoicePicker
          title="Sensor Type"
          testID="sensorTypePicker"
          options={SENSOR_TYPES}
          value={draft.sensorType}
          onChange={(type) => change(withSensorType(draft, type))}
        />
        {draft.sensorType === SensorType.HeartRate ? (
          numberField('heartRateToReport')
        ) : (
          <>
            {toggle('Supports Power', 'supportsPower')}
            {powerSource}
            {followsErg ? (
              <ChoicePicker
                title="Ride Classification"
                testID="classificationPicker"
                options={OUTCOMES}
                value={draft.classification}
                onChange={(classification) => change({ classification })}
              />
            ) : (
              numberField('powerToReport')
            )}
            {toggle('Supports Speed', 'supportsSpeed')}
            {draft.supportsSpeed && numberField('speedToReport')}
            {toggle('Supports Cadence', 'supportsCadence')}
            {draft.supportsCadence && numberField('cadenceToReport')}
          </>
        )}
        {draft.sensorType === SensorType.Power && toggle('Supports Zero Calibration', 'supportsZeroCalibration')}
        {draft.sensorType === SensorType.Power && draft.supportsZeroCalibration && (
          <ChoiceButtons
            title="Zero Calibration"
            options={CALIBRATION_RESULTS}
            value={draft.zeroCalibrationReportSuccess}
            onChange={(zeroCalibrationReportSuccess) => change({ zeroCalibrationReportSuccess })}
          />
        )}
      </ScrollView>
    </BasicSidePanel>
  );
}

/** The short editors in the quick actions of a ride. */
export const TestDeviceList = observer(function TestDeviceList() {
  // Reading the devices inside the observer lets MobX redraw the list when observable devices
  // change. The id as key keeps each draft with its own device when others come or go.
  return useContainer(SimulatedDeviceManager).devices.map((device) => (
    <TestDeviceEditor key={device.id} device={device} />
  ));
});

function TestDeviceEditor({ device }: EditorProps) {
  const sheet = useContainer(BottomSheetService);
  // Leaves out `change`, since the shared fields already write to the draft. Name, sensor type and
  // the `supports` switches can't be edited here.
  const { draft, apply, numberField, powerSource, followsErg } = useDraft(device);
  const update = () => {
    sheet.close();
    apply();
  };
  return (
    <View style={styles.editor}>
      <View style={styles.title}>
        <Heading level="7" text={draft.name} />
        <Button
          type="basic"
          size="medium"
          isSquare
          icon="checkmark-thick"
          iconColor="green1"
          accessibilityLabel={`Update ${draft.name}`}
          onPress={update}
        />
      </View>
      {powerSource}
      {draft.supportsPower && !followsErg && numberField('powerToReport')}
      {draft.supportsCadence && numberField('cadenceToReport')}
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12, padding: 24 },
  editor: { gap: 10 },
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
