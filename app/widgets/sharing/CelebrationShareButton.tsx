/*
 * Draws the share button of a celebration and opens the ride share menu from it. The callbacks and
 * the card renderer are passed on under the menu's own prop names, and the two tracking props go
 * along unchanged.
 */
import Button from '@app/components/buttons/Button';
import { PickerService } from '@app/components/picker/PickerService';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { openRideShareMenu, type RideShareMenuProps } from './RideShareMenu';

export interface CelebrationShareButtonProps extends Pick<
  RideShareMenuProps,
  'trackedActionType' | 'trackedActionValue'
> {
  /** Draws the card, usually in a `ShareCardFrame`. */
  readonly screenshotGeneratorFn: () => ReactNode;
  /**
   * Runs when the menu is left by a press outside it, just before the picker closes. Sharing a
   * picture does not call it.
   */
  readonly onClosed?: () => void;
  readonly onShared?: () => void;
  readonly style?: StyleProp<ViewStyle>;
}

export const CelebrationShareButton = observer(function CelebrationShareButton(props: CelebrationShareButtonProps) {
  // Whatever is not named here ends up in the menu's props, so a new prop that is meant for the
  // button alone has to be taken out on this line.
  const { screenshotGeneratorFn: renderViewToCapture, onClosed: onClose, onShared: onShare, style, ...tracked } = props;
  const picker = useContainer(PickerService);
  // On a tablet the celebration is a modal, which a notice would replace.
  const menu = { ...tracked, renderViewToCapture, onShare, useBannerNotification: isTablet };
  return (
    <Button
      type="basic"
      size="medium"
      icon="share"
      text={tStr('Share')}
      style={[styles.button, style]}
      onPress={() => openRideShareMenu(picker, menu, { alwaysOnTop: isTablet, onClose })}
    />
  );
});

const styles = StyleSheet.create({
  button: { borderWidth: 1, borderColor: colors.grey6, backgroundColor: colors.grey4 },
});
