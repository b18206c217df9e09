/*
 * Draws a device's live readings as values above labels, along with signal bars and a battery
 * figure. The device's support flags decide which values appear, and the signal is shown when a
 * bar count exists. Values go through a shared group component that takes either text or a
 * ready-made element. The components that read the device are observers, so new measurements
 * redraw them without the parent passing anything new.
 */
import { simDeviceNameParser } from '@app/components/side-panel/blocks/labelParsers';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors, keepsColors, lightFigure } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { formatNullableNumber, formatSpeed } from '@app/core/units/Format';
import type { Device } from '@app/devices/model/Device';
import { BatteryLevel } from '@app/widgets/devices/BatteryLevel';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';

export interface DeviceReadingsProps extends Pick<ViewProps, 'style'> {
  readonly device: Device;
  readonly isMetric: boolean;
  /**
   * Added to the end of the test ids, so that the same device can be shown in two places and still
   * be told apart. It defaults to nothing.
   */
  readonly testIdSuffix?: string;
}

/** The live values that the device supports, in a row. */
export const DeviceReadings = observer(function DeviceReadings(props: DeviceReadingsProps) {
  const { device, isMetric, testIdSuffix = '', style } = props;
  // `name` is the fixed English part of the test id and `label` is the translated text on screen.
  // Keeping them separate means that the ids do not change with the language.
  const group = (name: string, label: string, stat: string) => (
    <DeviceDataGroup label={label} stat={stat} testID={`${simDeviceNameParser(device.name)}${name}${testIdSuffix}`} />
  );
  // The number and its unit depend on the same flag and must be switched together, or a speed
  // would carry the wrong unit.
  const speed = `${formatSpeed(device.speed, isMetric)} ${isMetric ? tStr('kph') : tStr('mph')}`;
  // Null means that there is no signal figure to show. The test is against null because 0 is a
  // real reading, drawn as five unlit bars.
  const bars = device.signalStrengthAsBars;
  return (
    <View style={[styles.readings, style]}>
      {device.supportsPower && group('Watts', tStr('Watts'), formatNullableNumber(device.power))}
      {device.supportsCadence && group('Cadence', tStr('Cadence'), formatNullableNumber(device.cadence))}
      {device.supportsSpeed && group('Speed', tStr('Speed'), speed)}
      {device.supportsHeartRate && group('Heart Rate', tStr('Heart Rate'), formatNullableNumber(device.heartRate))}
      {bars !== null && <DeviceDataGroup label={tStr('Signal')} stat={<Signal signal={bars} />} />}
    </View>
  );
});

export interface DeviceDataGroupProps extends ViewProps {
  readonly label: string;
  /**
   * A string gets the text style for figures, while another node, such as the signal bars, is
   * drawn as it is.
   */
  readonly stat: ReactNode;
}

/** A value above its label. */
export function DeviceDataGroup({ label, stat, ...rest }: DeviceDataGroupProps) {
  // The value sits at the bottom of a box of fixed height, so labels line up across the row
  // whether text or bars stand above them. Font scaling is off for both, since larger text would
  // not fit that height.
  return (
    <View {...rest}>
      <View style={styles.value}>
        {typeof stat === 'string' ? (
          <BodyText
            weight="semibold"
            color="grey15"
            allowFontScaling={false}
            numberOfLines={1}
            text={stat}
            style={styles.figures}
          />
        ) : (
          stat
        )}
      </View>
      <CapsLabel level="small" color="grey7" allowFontScaling={false} text={label} style={styles.label} />
    </View>
  );
}

/**
 * The numbers serve as key, threshold and height factor at once. The length is also the total that
 * is read out.
 */
const BARS = [1, 2, 3, 4, 5];

/**
 * Bars up to the signal are lit and the rest are grey. A signal of 3 lights those with heights 3,
 * 6 and 9, leaves 12 and 15 grey, and is announced as "3/5".
 */
function Signal({ signal }: { readonly signal: number }) {
  return (
    <View role="img" aria-label={`${signal}/${BARS.length}`} style={styles.signal}>
      {BARS.map((bar) => (
        <View
          key={bar}
          style={{ width: 3, height: 3 * bar, backgroundColor: signal >= bar ? lightFigure : colors.grey6 }}
        />
      ))}
    </View>
  );
}

/** A level of 0 is what some sensors report before they have measured, so it is not shown. */
export const BatteryReading = observer(function BatteryReading(props: {
  readonly device: Device;
  readonly glyphHeight: number;
}) {
  const { batteryLevel, isConnected } = props.device;
  // The negation covers a missing level as well as 0. The level is a fraction, so 0.456 is shown
  // as 46%.
  if (!isConnected || !batteryLevel) return null;
  return (
    <View style={styles.battery}>
      <BodyText level="micro" color="grey10" text={`${Math.round(batteryLevel * 100)}%`} />
      <BatteryLevel batteryLevel={batteryLevel} width={12} height={props.glyphHeight} />
    </View>
  );
});

/**
 * `tabular-nums` gives the digits equal width, so a reading that changes from 111 to 208 does not
 * shift the groups beside it.
 */
const styles = StyleSheet.create({
  readings: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 18, rowGap: 8 },
  value: { height: 24, justifyContent: 'flex-end' },
  figures: { fontVariant: ['tabular-nums'] },
  label: { lineHeight: 16 },
  signal: { ...keepsColors, flexDirection: 'row', alignItems: 'flex-end', gap: 2, marginBottom: 5 },
  battery: { flexDirection: 'row', alignItems: 'center', gap: 2 },
});
