/*
 * Builds the option lists and level controls with which the rider sets a trainer, power matching
 * and the readings in use. Each level control picks its range, scale and readout from the current
 * mode and leaves the drawing to `LevelControl`. That one joins a stepper and a `DeviceSlider`,
 * which both work in whole numbers. Conversions to the stored fractions happen at the edges, in
 * `value` and `onChange`.
 */
import { Stepper } from '@app/components/inputs/Stepper';
import { BodyText } from '@app/components/text/BodyText';
import { TrainerMode, WattlinkMode } from '@app/core/enumerations';
import { clamp, roundDecimal } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import type { Device } from '@app/devices/model/Device';
import type { DeviceTrainerModeConfigurationController } from '@app/devices/trainer/DeviceTrainerModeConfigurationController';
import { SwitchRow } from '@app/widgets/details/switches';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type Option } from '../choices';
import { DeviceSlider } from './DeviceSlider';

/** The responsiveness is stored from 0.01 to 1, and set in a hundred steps. */
const WATTLINK_V2_SCALE = 0.01;

/**
 * Keeps the fixed order of the list and drops what the trainer does not allow. With a null trainer
 * the test gives undefined for each entry, so the result is an empty list. The Ftp and Sim modes
 * are not offered here even if a trainer allows them.
 */
export function trainerModeOptions(trainer: DeviceTrainerModeConfigurationController | null): Option<TrainerMode>[] {
  return [
    { value: TrainerMode.Erg, label: tStr('Erg') },
    { value: TrainerMode.Resistance, label: tStr('Resistance') },
    { value: TrainerMode.Standard, label: tStr('Standard') },
  ].filter(({ value }) => trainer?.allowedTrainerModes.includes(value));
}

export function wattlinkOptions(): Option<WattlinkMode>[] {
  return [
    { value: WattlinkMode.AutoV2, label: tStr('New') },
    { value: WattlinkMode.Auto, label: tStr('Legacy') },
    { value: WattlinkMode.Disable, label: tStr('Disable') },
    { value: WattlinkMode.Manual, label: tStr('Manual') },
  ];
}

/** The resistance or the level, whichever the trainer's mode has. Steps count from the newest value, not the applied one. */
export const TrainerLevelControl = observer(function TrainerLevelControl({
  trainer,
}: {
  readonly trainer: DeviceTrainerModeConfigurationController;
}) {
  // Both sliders stand at the same place in the tree, so the keys make React build a new one when
  // the mode changes. Without them the held value and drag state of the resistance slider would
  // carry over to the standard one.
  switch (trainer.trainerMode) {
    // A scale of 0.42 is shown as 42, and a step up sends 43 / 100 = 0.43. Rounding is needed
    // because a product such as 0.57 * 100 comes out slightly below 57. `value` comes from the
    // throttled scale and the readout from the applied one, so the two can differ briefly; quick
    // presses still add up.
    case TrainerMode.Resistance:
      return (
        <LevelControl
          key="resistance"
          name={tStr('Resistance')}
          label="resistance"
          range={[0, 100]}
          value={Math.round(trainer.throttledResistanceScale * 100)}
          readout={`${Math.round(trainer.resistanceScale * 100)} / 100`}
          onChange={(percent) => trainer.useResistanceThrottled(percent / 100)}
        />
      );
    case TrainerMode.Standard:
      return (
        <LevelControl
          key="standard"
          name={tStr('Standard')}
          label="standard"
          range={[0, 9]}
          value={trainer.throttledStandardLevel}
          readout={`${trainer.standardLevel} / 9`}
          onChange={(level) => trainer.useStandardThrottled(level)}
        />
      );
    // These modes have no level that the rider sets here, so just the mode picker remains.
    case TrainerMode.Ftp:
    case TrainerMode.Erg:
    case TrainerMode.Sim:
      return null;
  }
});

/** The responsiveness or the offset, whichever the mode of power matching has. */
export const WattlinkLevelControl = observer(function WattlinkLevelControl({ device }: { readonly device: Device }) {
  switch (device.wattlink) {
    // A responsiveness of 0.35 becomes step 35 on the slider, and step 36 is sent back as 0.36.
    // Rounding in both directions keeps floating point remainders out of the slider position and
    // the stored value. The range starts at 1, so 0 cannot be chosen.
    case WattlinkMode.AutoV2:
      return (
        <View>
          <BodyText level="small" color="grey10" text={tStr('Responsiveness')} />
          <LevelControl
            throttle
            name={tStr('Responsiveness')}
            label="wattlink-autov2"
            range={[1, 100]}
            value={Math.round(device.wattlinkAutoV2Responsiveness / WATTLINK_V2_SCALE)}
            readout={writeNumber(device.wattlinkAutoV2Responsiveness, 2)}
            onChange={(steps) => device.wattlinkAutoV2ResponsivenessChanged(roundDecimal(steps * WATTLINK_V2_SCALE, 2))}
          />
        </View>
      );
    // The offset is used as it is, without a scale, and may be negative. As with the
    // responsiveness, `throttle` limits the calls during a drag, while presses on the stepper are
    // sent straight away.
    case WattlinkMode.Manual:
      return (
        <LevelControl
          throttle
          name={tStr('Offset')}
          label="wattlink-manual"
          range={[-100, 200]}
          value={device.wattlinkOffset}
          readout={String(device.wattlinkOffset)}
          onChange={(watts) => device.wattlinkManualOffsetChanged(watts)}
        />
      );
    case WattlinkMode.Auto:
    case WattlinkMode.Disable:
    case null:
      return null;
  }
});

/** The switches that keep one reading of a device and drop another. */
export const ReadingSwitches = observer(function ReadingSwitches({ device }: { readonly device: Device }) {
  // Each switch depends on its own ability, so a device can show one, both or none. The position
  // is read from the device and not kept here, so a switch moves when the device has taken over
  // the change.
  return (
    <>
      {device.supportsUseHeartRateOnly && (
        <SwitchRow
          label={tStr('Use Heart Rate Only')}
          value={device.useHeartRateOnly}
          onValueChange={(isOn) => device.useHeartRateOnlyChanged(isOn)}
        />
      )}
      {device.supportsUseCadenceOnly && (
        <SwitchRow
          label={tStr('Use Cadence Only')}
          testID="useCadenceOnly"
          value={device.useCadenceOnly}
          onValueChange={(isOn) => device.useCadenceOnlyChanged(isOn)}
        />
      )}
    </>
  );
});

interface LevelControlProps {
  /** What the slider sets, in the rider's language. */
  readonly name: string;
  /** Names the setting in the labels of the two buttons. */
  readonly label: string;
  /** The value moves in whole numbers between these two. */
  readonly range: readonly [number, number];
  /**
   * The value that steps are counted from and that the slider follows, which need not be the one
   * in `readout`.
   */
  readonly value: number;
  readonly readout: string;
  readonly throttle?: boolean;
  readonly onChange: (value: number) => void;
}

/**
 * The stepper reports a difference and the slider a finished value, yet both end in the same
 * `onChange`. Steps are therefore added to `value` and clamped: at 9 in a range of 0 to 9, a step
 * up gives 10 and is sent as 9. The slider keeps to the range through its own limits.
 */
function LevelControl(props: LevelControlProps) {
  const { name, label, range, value, readout, throttle, onChange } = props;
  const [lowest, highest] = range;
  return (
    <View style={styles.level}>
      <Stepper
        buttonSize={16}
        settingLabel={label}
        style={styles.stepper}
        onValueChange={(step) => onChange(clamp(value + step, lowest, highest))}
      >
        <DeviceSlider
          label={name}
          valueText={readout}
          actualValue={value}
          minimumValue={lowest}
          maximumValue={highest}
          step={1}
          throttle={throttle}
          style={styles.slider}
          onSelectedValueChanged={onChange}
        />
      </Stepper>
      <BodyText level="small" weight="semibold" color="grey15" text={readout} style={styles.readout} />
    </View>
  );
}

/**
 * The fixed minimum width and the digits of equal width keep the slider from changing its length
 * as the readout goes from, say, 9 to 10.
 */
const styles = StyleSheet.create({
  level: { flexDirection: 'row', alignItems: 'center' },
  stepper: { flex: 1 },
  slider: { flex: 1, marginHorizontal: 10 },
  readout: { minWidth: 72, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
