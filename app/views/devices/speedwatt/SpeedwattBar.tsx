/*
 * Draws a bar that shows whether Speedwatt is in use, with a button to its settings and, while the
 * Speedwatt device is connected, the trainer and the estimated watts. The parent supplies
 * `isActive` and `isDisabled`; the rest is read from the shared `SpeedwattDevice` inside
 * observers, so each part can redraw by itself.
 */
import Button from '@app/components/buttons/Button';
import { Icon } from '@app/components/icons/Icon';
import { Tooltip, TooltipText } from '@app/components/inputs/Tooltip';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { SpeedwattDevice } from '@app/devices/readings/SpeedwattDevice';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { DeviceDataGroup } from '../readings';
import { SpeedwattSettingsPanel } from './SpeedwattSettingsPanel';

export interface SpeedwattBarProps {
  /**
   * Colours the icon and picks the button's text. It is separate from the device's `isConnected`,
   * which decides whether the estimate shows.
   */
  readonly isActive: boolean;
  /** A device measures power, so nothing is estimated. */
  readonly isDisabled: boolean;
}

const MISSING_VALUE = '---';

/** The foot of the devices screen: whether power is estimated from speed, and from which trainer's curve. */
export const SpeedwattBar = observer(function SpeedwattBar(props: SpeedwattBarProps) {
  const { isConnected } = useContainer(SpeedwattDevice);
  // The estimate is drawn in one of two places, never both: inside the row on tablets, below it
  // otherwise. The middle view stays even when empty, because it pushes the button to the far end.
  return (
    <View style={[styles.surface, safeArea('Bottom')]}>
      <View style={styles.bar}>
        <View style={styles.row}>
          <Icon name="speedwatt" size={20} color={props.isActive ? 'green1' : 'grey8'} />
          <BodyText level="small" weight="semibold" color="grey15" text={tStr('Speedwatt')} />
          <View style={styles.middle}>{isConnected && isTablet && <Estimate style={styles.beside} />}</View>
          <SpeedwattButton {...props} />
        </View>
        {isConnected && !isTablet && <Estimate />}
      </View>
    </View>
  );
});

const SpeedwattButton = observer(function SpeedwattButton({ isActive, isDisabled }: SpeedwattBarProps) {
  const { isConnected } = useContainer(SpeedwattDevice);
  const panels = useContainer(SidePanelService);
  if (isDisabled) {
    // The button only looks disabled, because a press must open the explanation.
    return (
      <Tooltip trigger={<Button size="small" text={tStr('Turn On')} isMuted />}>
        <TooltipText text={tStr('Unavailable with power device paired.')} />
      </Tooltip>
    );
  }
  // `isActive` wins over `isConnected`: active gives Settings, connected but not active gives Turn
  // Off, neither gives Turn On. The press opens the same panel in each case.
  const text = isActive ? tStr('Settings') : isConnected ? tStr('Turn Off') : tStr('Turn On');
  return <Button size="small" text={text} onPress={() => panels.openPrimary(SpeedwattSettingsPanel)} />;
});

const Estimate = observer(function Estimate({ style }: Pick<ViewProps, 'style'>) {
  // The trainer shows only if both maker and model are known. A power of 0 is a reading and shows
  // as 0, because `??` replaces only null and undefined.
  const { trainerManufacturer: maker, trainerModel: model, trainerResistance, power } = useContainer(SpeedwattDevice);
  return (
    <View style={[styles.estimate, style]}>
      <DeviceDataGroup
        label={tStr('Trainer')}
        stat={maker && model ? `${maker.name} ${model.name}` : MISSING_VALUE}
        style={styles.trainer}
      />
      <DeviceDataGroup label={tStr('Resistance')} stat={trainerResistance?.name ?? MISSING_VALUE} />
      <DeviceDataGroup label={tStr('Watts')} stat={String(power ?? MISSING_VALUE)} testID="speedwattWatts" />
    </View>
  );
});

const styles = StyleSheet.create({
  surface: { backgroundColor: colors.grey3, borderTopWidth: 1, borderColor: colors.grey4 },
  bar: { gap: 8, paddingVertical: 12, paddingHorizontal: isTablet ? 24 : 16 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  middle: { flex: 1 },
  beside: { marginLeft: 16, paddingLeft: 24, borderLeftWidth: 1, borderColor: colors.grey5 },
  estimate: { flexDirection: 'row', gap: 24 },
  trainer: { flexShrink: 1 },
});
