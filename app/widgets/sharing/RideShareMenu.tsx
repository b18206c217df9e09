/*
 * Opens a picker that previews a picture and hands it over for sharing or saving. The menu draws
 * the caller's picture inside a scaled preview and keeps a ref to the unscaled view within. A
 * press captures that view as a PNG and passes it on, then either calls the caller's onShare or
 * reports the failure in a notice or a banner.
 */
import { BannerService } from '@app/components/banners/BannerService';
import Button from '@app/components/buttons/Button';
import { useLayout } from '@app/components/feedback/useLayout';
import { ModalService } from '@app/components/modal/ModalService';
import { showNotice } from '@app/components/modal/showNotice';
import { PICKER_MAX_HEIGHT_RATIO, PICKER_TITLE_HEIGHT } from '@app/components/picker/Picker';
import type { PickerService } from '@app/components/picker/PickerService';
import { FooterActivityButton } from '@app/components/side-panel/blocks/FooterActivityButton';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { presentTime } from '@app/core/dates/clock';
import { logFailure } from '@app/core/logging/failures';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { tStr } from '@app/core/translation/tStr';
import { captureView } from '@platform/share/captureView';
import { hasShareSheet, sharePicture } from '@platform/share/sharePicture';
import { observer } from 'mobx-react-lite';
import { type ReactNode, type Ref, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

export interface RideShareMenuProps {
  /** Draws the picture, at a size of its own. */
  readonly renderViewToCapture: () => ReactNode;
  /** Called when the picture has been handed over. */
  readonly onShare?: () => void;
  /** Reports a failure in a banner. A caller that is a modal needs this, because a notice would replace it. */
  readonly useBannerNotification?: boolean;
  readonly trackedActionType?: string;
  readonly trackedActionValue?: object;
}

/**
 * The caller passes the picker in, because this runs in press handlers, where a hook such as
 * useContainer cannot be called.
 */
export function openRideShareMenu(
  picker: PickerService,
  props: RideShareMenuProps,
  { alwaysOnTop, onClose }: { readonly alwaysOnTop?: boolean; readonly onClose?: () => void } = {},
): void {
  // The only place where onClose is called. Sharing a picture neither calls it nor closes the
  // picker, so a caller that wants the menu gone afterwards has to see to that in onShare.
  const onPressOutside = () => {
    onClose?.();
    picker.close();
  };
  const accessibilityLabels = { closeButton: tStr('Close Ride Share Menu') };
  const config = { title: tStr('Share Ride'), accessibilityLabels, alwaysOnTop, onPressOutside };
  picker.open({ component: RideShareMenu, props, config });
}

/** Shows a picture, and passes it to the browser's share sheet or saves it. A web page cannot choose an application. */
const RideShareMenu = observer(function RideShareMenu(props: RideShareMenuProps) {
  const { renderViewToCapture, onShare, trackedActionType, trackedActionValue } = props;
  const bus = useContainer(MessageBus);
  const banners = useContainer(BannerService);
  const modals = useContainer(ModalService);
  const picture = useRef<View>(null);
  const [isBusy, setIsBusy] = useState(false);

  const reportFailure = (failure: unknown) => {
    logFailure('The picture was not shared', failure);
    const [title, message] = [tStr('Sharing Error'), tStr('Please try again later')];
    if (props.useBannerNotification) banners.calendar.show(`${title}. ${message}`, true);
    else showNotice(modals, { title, message, primaryLabel: tStr('Close') });
  };
  const share = () => {
    // Published at the press, before it is known whether the sharing succeeds, and not awaited.
    // The socialPlatform is written last and replaces one that the caller's value may hold.
    if (trackedActionType)
      void bus.publish(trackedAction(trackedActionType, { ...trackedActionValue, socialPlatform: 'more' }));
    setIsBusy(true);
    // The order of this chain matters. The finally step ends the busy state after success and
    // failure alike and lets a rejection through, so the last step still sees it. Since onShare
    // and reportFailure are the two arguments of one then, an error thrown by onShare is not
    // reported as a failed share.
    captureView(picture.current)
      .then((png) => sharePicture(`velantor-${presentTime()}.png`, png))
      .finally(() => setIsBusy(false))
      .then(onShare, reportFailure);
  };

  return (
    <View style={styles.menu}>
      <Preview pictureRef={picture}>{renderViewToCapture()}</Preview>
      <FooterActivityButton
        ButtonComponent={Button}
        type="primary"
        {...(hasShareSheet()
          ? { icon: 'share', text: tStr('Share Picture') }
          : { icon: 'download', text: tStr('Save Picture') })}
        isBusy={isBusy}
        onPress={share}
      />
    </View>
  );
});

const SPACING = 16;
/**
 * Has to match the height at which the button is drawn, because the preview gets what the button
 * leaves.
 */
const BUTTON_HEIGHT = 44;

/** Scales the picture into the room that the picker leaves. It is captured at its own size. */
function Preview({ pictureRef, children }: { readonly pictureRef: Ref<View>; readonly children: ReactNode }) {
  const [size, onLayout] = useLayout();
  const pickerHeight = useWindowDimensions().height * PICKER_MAX_HEIGHT_RATIO;
  // Two of the three spacings are the menu's padding above and below, and the third is the gap
  // between the preview and the button.
  const height = pickerHeight - PICKER_TITLE_HEIGHT - BUTTON_HEIGHT - 3 * SPACING;
  // While the measured height is 0, the scale is 0 too, which avoids a division by zero and keeps
  // the picture hidden. With 360 of room, a picture of 384 by 480 gets a scale of 0.75 and a box
  // 288 wide.
  const scale = size.height > 0 ? height / size.height : 0;
  // A transform does not change the layout, so the outer box is given the scaled size explicitly,
  // and the inner one is absolute so that its full size does not push at the box. The ref sits
  // inside the scaled view, on the element that keeps its own size. As the preview is inert, the
  // picture takes no presses or focus.
  return (
    <View inert style={[styles.preview, { width: size.width * scale, height }]}>
      <View style={[styles.scaled, { transform: [{ scale }] }]}>
        <View ref={pictureRef} onLayout={onLayout}>
          {children}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  menu: { alignItems: 'center', padding: SPACING, gap: SPACING },
  preview: { overflow: 'hidden', boxShadow: `0 0 0 1px ${colors.grey5}` },
  scaled: { position: 'absolute', transformOrigin: 'top left' },
});
