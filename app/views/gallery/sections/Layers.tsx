/*
 * Lets one try how the app's layers stack: panels, sheet, picker, modals, confirmations and
 * banners. `LayerButtons` draws one button for each layer, and most of the layers it opens contain
 * `LayerButtons` again, so that further layers can be opened from within. Where a layer passes its
 * own name as `above`, only the layers listed after it are offered. A separate picker with a long
 * list of rows shares nothing with the buttons and keeps its choice in local state.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { BottomSheetHeader } from '@app/components/bottom-sheet/BottomSheetHeader';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import Button from '@app/components/buttons/Button';
import { BasicModal } from '@app/components/modal/BasicModal';
import {
  FullscreenModalButtons,
  FullscreenModalFooter,
  FullscreenModalScrollView,
  FullscreenModalText,
  FullscreenModalTitle,
  InlineLearnMoreLink,
  PrimaryButton,
  RejectLink,
  RejectLinkText,
  SecondaryButton,
} from '@app/components/modal/fullscreenBlocks';
import { ModalService } from '@app/components/modal/ModalService';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem } from '@app/components/picker/PickerItem';
import { PickerService } from '@app/components/picker/PickerService';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

/**
 * Yields 'Workout 1' to 'Workout 500'. Each name is label, value and React key of its row.
 */
const zones = Array.from({ length: 500 }, (_, index) => `Workout ${index + 1}`);

export default function Layers() {
  // Starts in the middle of the 500 rows, so the picker has a selected row far from both ends. The
  // value has to match one of the generated names exactly.
  const [workout, setWorkout] = useState('Workout 250');
  return (
    <>
      <Specimens title="Each opens those that lie above it" stacked>
        <LayerButtons />
      </Specimens>
      <Specimens title="Picker with 500 rows" stacked>
        <BasicPicker
          title="Workout"
          testID="longPicker"
          selectedValue={workout}
          onSelectedValueChange={setWorkout}
          inputRenderer={({ selectedLabel }) => <PickerInput label="Workout" value={selectedLabel} />}
        >
          {zones.map((name) => (
            <PickerItem key={name} label={name} value={name} />
          ))}
        </BasicPicker>
      </Specimens>
    </>
  );
}

/**
 * `above` is the name of the layer that the buttons stand in, written exactly as its key in
 * `openers`. Given 'Sheet', which has index 3, the slice starts at 4 and the buttons run from
 * 'Picker' to 'Lasting banner'. A name that is not a key has index -1, so the slice starts at 0
 * and every button is shown; a misspelt name therefore raises no error.
 */
function LayerButtons({ above = '' }: { readonly above?: string }) {
  const panels = useContainer(SidePanelService);
  const sheet = useContainer(BottomSheetService);
  const picker = useContainer(PickerService);
  const modal = useContainer(ModalService);
  const banners = useContainer(BannerService);
  const overlay = useOverlayContext();
  // The order of the entries is the stacking order, lowest first, and decides which buttons a
  // layer offers. The keys are also the button texts. Moving or renaming an entry changes what is
  // shown inside the sheet, the picker and the modal, which refer to their own entries by name.
  const openers = {
    // The primary panel goes without a key. The slide-out and the slide-over give theirs twice: as
    // a prop, which `PanelDemo` hands on to `BasicSidePanel`, and as the last argument to the
    // service. The two have to agree.
    Panel: () => panels.openPrimary(PanelDemo, { title: 'Ride details' }),
    'Slide-out': () => panels.openSlideOut(PanelDemo, { title: 'Filter', sidePanelKey: 'Filter' }, 'Filter'),
    'Slide-over': () => panels.openSlideOver(PanelDemo, { title: 'Notes', sidePanelKey: 'Notes' }, 'Notes'),
    Sheet: () => sheet.open(SheetDemo, { title: 'Yellow day' }, { withOverlay: true }),
    // `ButtonsDemo` is shared by several layers and cannot know where it stands, so the name comes
    // in through the props. `SheetDemo` and `ModalDemo` write their own names instead.
    Picker: () =>
      picker.open({
        component: ButtonsDemo,
        props: { above: 'Picker' },
        config: { title: 'Share', onPressOutside: picker.close },
      }),
    Modal: () =>
      modal.open({
        component: ModalDemo,
        props: { title: 'Resume Workout?' },
        config: { onPressOutside: modal.close },
      }),
    'Fullscreen modal': () =>
      modal.open({ component: FullscreenDemo, props: { title: 'A new FTP' }, config: { fullscreen: true } }),
    // The two confirmations differ in when they close. This one waits a second after the rider
    // confirms, the one for a repeating activity calls `close` directly.
    Confirmation: () =>
      overlay.openConfirmation({
        title: 'Delete this plan?',
        text: 'Its workouts leave your calendar.',
        // `setTimeout` returns at once, so `onConfirm` is over long before the overlay is closed,
        // 1000 ms later.
        onConfirm: () => setTimeout(overlay.close, 1000),
      }),
    'Repeating activity': () =>
      overlay.openRecurringConfirmation({ title: 'Delete activity?', onConfirm: overlay.close }),
    Banner: () => banners.error.show('The plan was not deleted', 'Try again.', 'error'),
    'Lasting banner': () => banners.serverUnavailable.show(),
  };
  // `Object.keys` and `Object.entries` list the same object in the same order, so an index found
  // in `names` also holds for the entries that are sliced below.
  const names = Object.keys(openers);
  return (
    <View style={styles.buttons}>
      {Object.entries(openers)
        .slice(names.indexOf(above) + 1)
        .map(([name, open]) => (
          <Button key={name} text={name} onPress={open} />
        ))}
    </View>
  );
}

/**
 * Serves the primary panel, the slide-out and the slide-over. `ButtonsDemo` gets no `above` here,
 * so all the buttons are shown, those for panels included, and one panel can be opened from
 * another.
 */
function PanelDemo({ title, sidePanelKey }: { readonly title: string; readonly sidePanelKey?: string }) {
  return (
    <BasicSidePanel title={title} sidePanelKey={sidePanelKey} scroll footer={{ type: 'back-only' }}>
      <ButtonsDemo />
    </BasicSidePanel>
  );
}

/**
 * The name given to `ButtonsDemo` has to stay equal to the 'Sheet' key in `openers`. The buttons
 * then start with 'Picker'.
 */
function SheetDemo({ title }: { readonly title: string }) {
  return (
    <View style={styles.sheet}>
      <BottomSheetHeader title={title} />
      <ButtonsDemo above="Sheet" />
    </View>
  );
}

/**
 * Offers the layers that follow 'Modal', beginning with the fullscreen modal, which is opened
 * through the same `ModalService`.
 */
function ModalDemo({ title }: { readonly title: string }) {
  // `close` is taken off the service and handed on as a bare function, so it has to work without
  // being called on the service. The same holds for the other places here that pass `close` along.
  const { close } = useContainer(ModalService);
  return (
    <BasicModal
      title={title}
      message="It looks like there was an issue. Would you like to pick up where you left off?"
      primaryLabel="Resume"
      onPrimary={close}
      secondaryLabel="Close"
      onSecondary={close}
    >
      <View style={styles.content}>
        <LayerButtons above="Modal" />
      </View>
    </BasicModal>
  );
}

/**
 * Ends the chain: it contains no `LayerButtons`. Its two buttons and the reject link all do the
 * same and close the modal.
 */
function FullscreenDemo({ title }: { readonly title: string }) {
  const { close } = useContainer(ModalService);
  return (
    <>
      <FullscreenModalScrollView>
        <FullscreenModalTitle text={title} />
        <FullscreenModalText>
          You have grown stronger: your zones follow.{' '}
          <InlineLearnMoreLink text="Learn more" url="https://example.com" />
        </FullscreenModalText>
      </FullscreenModalScrollView>
      <FullscreenModalFooter>
        <FullscreenModalButtons>
          <PrimaryButton text="Accept" onPress={close} />
          <SecondaryButton text="Remind me later" onPress={close} />
        </FullscreenModalButtons>
        <RejectLink onPress={close} accessibilityLabel="Keep the old one">
          <RejectLinkText text="Keep the old one" />
        </RejectLink>
      </FullscreenModalFooter>
    </>
  );
}

/**
 * Refers to `LayerButtons`, which in turn opens this component. That does not loop, because a
 * layer is mounted only after a press. An undefined `above` falls back to the default of
 * `LayerButtons`. As a `const` it is not set until the module has loaded, which is soon enough,
 * since the functions above read it only when they render or react to a press.
 */
const ButtonsDemo = ({ above }: { readonly above?: string }) => (
  <View style={styles.content}>
    <BodyText level="small" text="Everything here is reached, and nothing beneath." />
    <LayerButtons above={above} />
  </View>
);

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  sheet: { backgroundColor: colors.grey3 },
  content: { padding: 16, gap: 16 },
});
