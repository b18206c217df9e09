/*
 * Shows a fullscreen introduction to the Apple Watch and Apple Health connection, with a pager of
 * slides above two buttons. Mounting it already switches the intro setting off, whichever way the
 * rider leaves. One button leads on to the setup panel, and the other just closes; both record an
 * action first. The pager owns the active page and hands it to the arrows, which compute their
 * targets from it and keep no state.
 */
import healthPicture from '@app/assets/apple-sync-health-slide.svg';
import introPicture from '@app/assets/apple-sync-intro-slide.svg';
import watchPicture from '@app/assets/apple-sync-watch-slide.svg';
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import Button from '@app/components/buttons/Button';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { PageIndicator } from '@app/components/pager/PageIndicator';
import { Pager, type Paging } from '@app/components/pager/Pager';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { AppleSyncSetupOverview } from '@app/slots/watch';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Image, StyleSheet, View } from 'react-native';

export const AppleSyncIntro = observer(function AppleSyncIntro() {
  const settings = useContainer(IMemberSettingServiceType);
  const modals = useContainer(ModalService);
  const panels = useContainer(SidePanelService);
  const trackStart = useTrackedAction('AppleWorkoutsStartSetup');
  const trackSkip = useTrackedAction('AppleWorkoutsSkipSetup');
  // Runs on mount instead of on a button press, so the setting is false even if the rider leaves
  // the app with the modal open. The void matters: an effect may return only a cleanup function or
  // nothing, and the call's result is neither.
  useEffect(() => void settings.addOrUpdate(MemberSettingKey.ShowWorkoutKitIntro, false), [settings]);

  // The panel is requested before the modal closes. It is a side panel with a service of its own,
  // so closing the modal does not take it away.
  const setUp = () => {
    trackStart();
    panels.openPrimary(AppleSyncSetupOverview, {});
    modals.close();
  };
  // Also serves as the modal's onClose, so dismissing the modal by its own means is tracked as a
  // skip, just like the second button.
  const skip = () => {
    trackSkip();
    modals.close();
  };
  return (
    <BasicModal fullscreen removePadding onClose={skip}>
      <AnimateOpacity duration={600} testID="appleSyncIntroCarousel" style={styles.carousel}>
        <IntroCarousel />
      </AnimateOpacity>
      <AnimateOpacity delay={800} style={styles.buttons}>
        <Button stretch type="primary" size="large" text={tStr('Set Up')} onPress={setUp} />
        <Button stretch text={tStr('Set Up Later in Account')} onPress={skip} />
      </AnimateOpacity>
    </BasicModal>
  );
});

/**
 * A function and not a constant, so the texts are translated on each render of the carousel. A
 * constant would fix them in the language active when the module loads.
 */
const getSlides = () => [
  {
    image: introPicture,
    title: tStr('Velantor on Apple Watch!'),
    description: tStr(
      'You can push Velantor Outside Workouts to your Apple Watch, and you can connect to Apple Health and choose which data to share with Velantor.',
    ),
  },
  {
    image: watchPicture,
    title: tStr('Push to Apple Watch'),
    description: tStr(
      "Do Velantor Outside Workouts in the Workout app on your Apple Watch! As your training plan adapts, we'll push updated workouts to your Apple Watch automatically.",
    ),
  },
  {
    image: healthPicture,
    title: tStr('Connect to Apple Health'),
    description: tStr(
      'Get the best of both worlds by securely connecting with Apple Health! Use Velantor to analyze outside workouts recorded on your Apple Watch. You’re in control of what you want to share between platforms.',
    ),
  },
];

const IntroCarousel = observer(function IntroCarousel() {
  const { isScreenReaderEnabled } = useContainer(AccessibilityService);
  // The picture serves as the key, so each slide needs a different one. With a screen reader on,
  // the pictures are left out altogether and the slide consists of its texts, grouped under one
  // label that joins title and description.
  const pages = getSlides().map(({ image, title, description }) => (
    <View key={image} style={styles.slide}>
      {!isScreenReaderEnabled && (
        <Image aria-hidden source={{ uri: image }} resizeMode="contain" style={styles.image} />
      )}
      <View role="group" aria-label={`${title}: ${description}`} style={styles.texts}>
        <Heading level="4" text={title} style={styles.centred} />
        <BodyText text={description} style={styles.centred} />
      </View>
    </View>
  ));
  return <Pager pages={pages} renderControls={(paging) => <Arrows {...paging} />} />;
});

/**
 * Draws the controls around the page indicator. Each arrow's target is the active page plus or
 * minus one, and showPage is given that index directly.
 */
function Arrows({ numPages, activePage, showPage }: Paging) {
  const arrow = (label: string, icon: 'arrow-tail-left' | 'arrow-tail-right', page: number) => {
    // Pages count from 0. With three slides, the first gives Previous the target -1 and the last
    // gives Next the target 3, and both lead nowhere. Such an arrow is inert, so it takes neither
    // press nor focus, and transparent instead of removed, so it keeps its width and the indicator
    // stays in place.
    const leadsNowhere = page < 0 || page >= numPages;
    return (
      <View inert={leadsNowhere} style={leadsNowhere && styles.unseen}>
        <Button isSquare type="basic" icon={icon} accessibilityLabel={label} onPress={() => showPage(page)} />
      </View>
    );
  };
  return (
    <AnimateOpacity delay={800} style={styles.arrows}>
      {arrow('Previous', 'arrow-tail-left', activePage - 1)}
      <PageIndicator numPages={numPages} activePage={activePage} />
      {arrow('Next', 'arrow-tail-right', activePage + 1)}
    </AnimateOpacity>
  );
}

/**
 * The image takes the height the texts leave, up to 420. The texts' minimum height of 160 keeps
 * the picture from changing size between slides with shorter and longer descriptions, as long as
 * these fit in it.
 */
const styles = StyleSheet.create({
  carousel: { flex: 1, alignSelf: 'stretch' },
  slide: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24, paddingTop: 48, paddingHorizontal: 24 },
  image: { flex: 1, width: '100%', maxHeight: 420 },
  texts: { minHeight: 160, maxWidth: 480, gap: 12 },
  centred: { textAlign: 'center' },
  arrows: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 16 },
  unseen: { opacity: 0 },
  buttons: { width: '100%', maxWidth: 480, gap: 12, padding: 24 },
});
