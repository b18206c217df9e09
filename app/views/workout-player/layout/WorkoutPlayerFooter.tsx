/*
 * Draws the bar at the bottom of the player, with the intensity on the left and the paired devices
 * on the right. Each button is its own observer and reads its values from the view model, so a
 * change in one does not render the other. Both pass through `FooterButton`, which fixes the
 * layout and the dimmed look, and both wrap their action in `click` with a label.
 */
import { useClick } from '@app/components/analytics/useClick';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { BatteryLevel, LOW_BATTERY_BELOW } from '@app/widgets/devices/BatteryLevel';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';
import { type PlayerProps, WORKOUT_FOOTER_HEIGHT } from './playerFrame';

const VALUE_LEVEL = isTablet ? 'extra-large' : 'medium';

/**
 * Needs no observer, because it reads nothing from the view model and only passes it on.
 */
export function WorkoutPlayerFooter({ viewModel }: PlayerProps) {
  return (
    <View role="contentinfo" style={styles.footer}>
      <IntensityButton viewModel={viewModel} />
      <View style={styles.divider} />
      <DevicesButton viewModel={viewModel} />
    </View>
  );
}

const IntensityButton = observer(function IntensityButton({ viewModel }: PlayerProps) {
  const click = useClick();
  // `toggleOverlay` is taken off its object and later called without it, so it must not depend on
  // `this` being supplied by the caller.
  const { isIntensityControlEnabled, isIntensityOverlayOpen, toggleOverlay } = viewModel.intensity;
  // The arrow and `aria-expanded` follow the same flag, so what is seen and what is read out
  // agree.
  return (
    <FooterButton
      label={tStr('Intensity')}
      aria-expanded={isIntensityOverlayOpen}
      disabled={!isIntensityControlEnabled}
      onPress={click('intensity', toggleOverlay)}
    >
      <BodyText text={`${viewModel.controller.intensity}%`} level={VALUE_LEVEL} weight="bold" color="grey15" />
      <Icon name={isIntensityOverlayOpen ? 'arrow-down' : 'arrow-up'} size={12} />
    </FooterButton>
  );
});

const DevicesButton = observer(function DevicesButton({ viewModel }: PlayerProps) {
  const click = useClick();
  // The count is renamed to match the placeholder in the translated message below. Renaming one
  // without the other would break the text.
  const { numberOfConnectedDevices: connectedDevicesCount, lowestBatteryLevelOfConnectedDevices: batteryLevel } =
    viewModel.services.devices;
  // With nothing connected there is no battery to judge, so the count is checked first and the
  // lowest level is ignored at zero.
  const isBatteryLow = connectedDevicesCount > 0 && batteryLevel < LOW_BATTERY_BELOW;
  // Applies only when something is connected. Zero devices are red whatever the battery says, a
  // low battery turns the count yellow, and otherwise it is green.
  const connectedColor = isBatteryLow ? 'yellow2' : 'green1';
  return (
    <FooterButton label={tStr('Devices')} onPress={click('devices', () => viewModel.showDevicesQuickActions())}>
      {isBatteryLow && <BatteryLevel batteryLevel={batteryLevel} width={14} height={14} />}
      <BodyText
        text={tStr({ id: '{connectedDevicesCount} Paired', values: { connectedDevicesCount } })}
        level={VALUE_LEVEL}
        weight="bold"
        color={connectedDevicesCount === 0 ? 'red2' : connectedColor}
        numberOfLines={1}
      />
    </FooterButton>
  );
});

/**
 * The remaining props are spread before `style`, so a style passed by a caller has no effect,
 * while `role` and `activeOpacity` could be overridden. `disabled` does double duty: it blocks the
 * press and dims the content.
 */
function FooterButton({ label, children, ...rest }: TouchableOpacityProps & { readonly label: string }) {
  return (
    <TouchableOpacity role="button" activeOpacity={0.6} {...rest} style={styles.button}>
      <View style={[styles.content, rest.disabled && styles.dimmed]}>
        <CapsLabel text={label} color="grey9" numberOfLines={1} />
        <View style={styles.value}>{children}</View>
      </View>
    </TouchableOpacity>
  );
}

/**
 * Both buttons have `flex: 1` and so share the width equally beside the divider. The negative
 * outline offset draws the focus ring inside the button, where the edge of the bar cannot cut it
 * off.
 */
const styles = StyleSheet.create({
  // With large text, or in a language with long words, a value moves below its label and the bar grows.
  footer: { minHeight: WORKOUT_FOOTER_HEIGHT, flexDirection: 'row', backgroundColor: colors.grey2 },
  divider: { width: 1, marginVertical: 10, backgroundColor: colors.grey5 },
  button: { flex: 1, justifyContent: 'center', outlineOffset: -4 },
  content: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    columnGap: 12,
    padding: 4,
  },
  value: { flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '100%' },
  dimmed: { opacity: 0.4 },
});
