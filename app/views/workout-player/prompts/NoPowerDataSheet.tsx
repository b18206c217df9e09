/*
 * Shows a bottom sheet warning that no paired device provides power, with a way to the devices and
 * a close button. It holds no state and does not close itself: both buttons only trigger an action
 * of the bottom sheet service, the primary one for the devices and the secondary one for closing.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { Divider } from '@app/components/feedback/Divider';
import { ErrorIcon } from '@app/components/feedback/ErrorIcon';
import { Icon } from '@app/components/icons/Icon';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { observer } from 'mobx-react-lite';
import { StyleSheet, TouchableOpacity, View } from 'react-native';

/** With larger text, the sheet would be higher than a small phone and hide the way to the devices. */
const LARGEST = 1.5;

export const NoPowerDataSheet = observer(function NoPowerDataSheet() {
  const sheet = useContainer(BottomSheetService);
  // Kept in a variable because it is used twice, as the visible title and at the start of the
  // spoken label.
  const title = tStr('No Power Data');
  // Both texts begin with the same sentence. Members with this role then read how workouts without
  // power are treated, the others where to pair devices.
  const body = useContainer(MemberService).roles.has(Roles.RidegradesV2EarlyAccess)
    ? tStr(
        "You currently have no devices paired that provide power data. Indoor workouts without power aren't taken into account by Tidewise.",
      )
    : tStr(
        'You currently have no devices paired that provide power data. You can pair new devices and check device connections in Devices.',
      );
  // The group carries title and body as one label, and the visible texts are hidden from screen
  // readers so that they are not read twice. Its ref callback is a constant outside the component:
  // an inline function would be a new ref on each render and would pull the focus back every time.
  // React may also call it with null on unmount, hence the optional call.
  return (
    <View style={[styles.sheet, safeArea('Left', 'Right', 'Bottom')]}>
      <View style={styles.top}>
        <View ref={takeFocus} tabIndex={-1} role="group" aria-label={`${title}: ${body}`} style={styles.warning}>
          <View aria-hidden style={styles.title}>
            <ErrorIcon size={20} />
            <LayerTitle level="6" text={title} maxFontSizeMultiplier={LARGEST} />
          </View>
          <BodyText aria-hidden text={body} maxFontSizeMultiplier={LARGEST} />
        </View>
        <TouchableOpacity
          role="button"
          aria-label={tStr('close no power warning')}
          testID="closeWarningButton"
          onPress={sheet.triggerSecondaryAction}
          style={styles.close}
        >
          <Icon name="close" size={20} color="grey12" />
        </TouchableOpacity>
      </View>
      <Divider color="grey5" />
      <TouchableOpacity role="button" onPress={sheet.triggerPrimaryAction} style={styles.action}>
        <BodyText text={tStr('Go to Devices')} level="large" weight="semibold" color="grey15" />
        <Icon name="arrow-right" color="grey12" />
      </TouchableOpacity>
    </View>
  );
});

/** A screen reader begins with the whole warning. */
const takeFocus = (warning: View | null) => warning?.focus();

/**
 * The warning takes focus only from code, so its outline is removed. The two buttons keep theirs,
 * and the negative offset draws it inside their edges.
 */
const styles = StyleSheet.create({
  sheet: { backgroundColor: colors.grey3 },
  top: { flexDirection: 'row', alignItems: 'flex-start' },
  warning: { flex: 1, gap: 8, paddingVertical: 20, paddingLeft: 24, outlineWidth: 0 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  close: { width: 64, height: 64, alignItems: 'center', justifyContent: 'center', outlineOffset: -4 },
  action: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 24,
    outlineOffset: -4,
  },
});
