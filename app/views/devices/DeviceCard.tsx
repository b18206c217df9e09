/*
 * Draws one device as a card whose lower part follows the device's state. The press surface fills
 * the frame underneath, while the identity rows and the readings let touches through to it; only
 * the buttons take presses themselves. A press goes to the view model, which opens the settings or
 * starts pairing, and the observers redraw once the device reports a new state.
 */
import Button from '@app/components/buttons/Button';
import { Card } from '@app/components/feedback/Card';
import { Icon } from '@app/components/icons/Icon';
import { simDeviceNameParser } from '@app/components/side-panel/blocks/labelParsers';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { tStr } from '@app/core/translation/tStr';
import type { Device } from '@app/devices/model/Device';
import { DeviceState } from '@app/devices/model/deviceStates';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { describeKind, networkIcon } from './deviceKinds';
import { DevicesViewModel } from './DevicesViewModel';
import { BatteryReading, DeviceReadings } from './readings';

export interface DeviceCardProps extends Pick<ViewProps, 'style'> {
  readonly device: Device;
  /**
   * Only these three members are used, so another object that offers them can drive the card as
   * well.
   */
  readonly viewModel: Pick<DevicesViewModel, 'isMetric' | 'onPressed' | 'cancelPairing'>;
}

/** One device in range, with its readings or the controls that pair it. */
export const DeviceCard = observer(function DeviceCard({ device, viewModel, style }: DeviceCardProps) {
  const { name, icon, isConnected } = device;
  // A button cannot hold buttons, so the pressable card lies beneath its content.
  return (
    // The group takes the focus when a pressed button gives way to the next state.
    <View role="group" aria-label={name} tabIndex={-1} style={[styles.frame, style]}>
      <Card
        accessibilityLabel={name}
        accessibilityHint={isConnected ? tStr('Paired') : undefined}
        borderColor={isConnected ? 'green' : 'default'}
        style={StyleSheet.absoluteFill}
        onPress={() => viewModel.onPressed(device)}
      />
      <View style={styles.identity}>
        <View style={styles.row}>
          {icon && <Icon name={icon} size={18} />}
          <BodyText level="small" color="grey10" numberOfLines={1} text={describeKind(device)} style={styles.kind} />
          <BatteryReading device={device} glyphHeight={12} />
          <Icon name={networkIcon(device)} size={18} color={isConnected ? 'green1' : 'grey9'} />
        </View>
        <View role="status" style={styles.row}>
          <Heading
            level="6"
            numberOfLines={2}
            text={name}
            testID={`deviceCardName${simDeviceNameParser(name)}`}
            style={styles.name}
          />
          {isConnected && <BodyText level="small" weight="semibold" color="green1" text={tStr('Paired')} />}
        </View>
      </View>
      <StateArea device={device} viewModel={viewModel} />
    </View>
  );
});

/**
 * Reads the state in an observer of its own, so a change that leaves `isConnected` alone, such as
 * from disconnected to connecting, redraws the controls without the identity rows. The switch has
 * no default, so a new state needs a case here to get any controls.
 */
const StateArea = observer(function StateArea({ device, viewModel }: DeviceCardProps) {
  switch (device.state) {
    case DeviceState.Connected:
      return <DeviceReadings device={device} isMetric={viewModel.isMetric} testIdSuffix="Card" style={styles.still} />;
    // The button calls the same `onPressed` as the card beneath it, so both must keep leading to
    // the same result.
    case DeviceState.Disconnected:
      return (
        <Button
          type="primary"
          size="small"
          text={tStr('Pair Device')}
          testID={`pairDeviceButton${simDeviceNameParser(device.name)}`}
          onPress={() => viewModel.onPressed(device)}
        />
      );
    case DeviceState.Disconnecting:
      return <Button size="small" isDisabled text={tStr('Disconnecting...')} />;
    // An interrupted device gets the controls of one that is still connecting, so the rider can
    // give up on it too: Cancel asks the connector to disconnect it.
    case DeviceState.Connecting:
    case DeviceState.Interrupted:
      return (
        <View style={styles.row}>
          <Button size="small" isDisabled text={tStr('Pairing Device')} />
          <Button type="basic" size="small" text={tStr('Cancel')} onPress={() => viewModel.cancelPairing(device)} />
        </View>
      );
  }
});

/**
 * `outlineWidth: 0` hides the focus ring when the group takes the focus. `kind` fills its row and
 * so pushes the battery and network icons to the right edge, and `name` shrinks so that a long
 * name wraps instead of displacing the Paired label.
 */
const styles = StyleSheet.create({
  frame: { padding: 16, gap: 12, justifyContent: 'space-between', outlineWidth: 0 },
  identity: { gap: 6, pointerEvents: 'none' },
  still: { pointerEvents: 'none' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  kind: { flex: 1 },
  name: { flexShrink: 1 },
});
