/*
 * Leads a new rider through three slides and then to the first screen. Pager holds the active page
 * and passes it to renderControls, while the state here tells only how leaving goes. Skip, on each
 * slide, and Finish, on the last, both run leave, which completes the onboarding and then
 * navigates.
 */
import ThemedButton from '@app/components/buttons/ThemedButton';
import { Logo } from '@app/components/logo/Logo';
import { PageIndicator } from '@app/components/pager/PageIndicator';
import { Pager, type Paging } from '@app/components/pager/Pager';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { safeArea } from '@app/components/theme/safeArea';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { OnboardingService } from '@app/domain/session/OnboardingService';
import { isTablet } from '@platform/device/startFlags';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DevicesPicture, PlanPicture, WorkoutPicture } from './slidePictures';

/** Three slides for a rider who is new on this device. */
export function OnboardingView() {
  useSubscribeToLanguageChanges();
  const onboarding = useContainer(OnboardingService);
  const initialRoute = useContainer(InitialRouteService);
  const logger = useContainer(TaggedLogger);
  // A press leads from reading or failed to leaving, and an error from there to failed. Success
  // sets nothing, so the buttons stay disabled until the screen is gone.
  const [state, setState] = useState<'reading' | 'leaving' | 'failed'>('reading');

  const leave = async () => {
    // Comes before the first await, so that both buttons are disabled while the work runs and a
    // second press does not start it again.
    setState('leaving');
    try {
      // Completing comes first, so a failure here keeps the rider on the slides. If only the
      // navigation fails, the next press completes the onboarding once more, so that call must
      // bear being repeated.
      await onboarding.completeOnboarding();
      await initialRoute.navigateToInitialRoute();
    } catch (failure) {
      logger.log('Completing the onboarding:', failure);
      setState('failed');
    }
  };
  // The slides are made anew in each render, so their texts follow a change of language. React
  // tells them apart by their keys.
  const pages = [
    <Slide
      key="devices"
      picture={<DevicesPicture />}
      title={tStr('Pair Your Devices')}
      text={tStr(
        'Connect your trainer, power meter and heart rate monitor. Velantor sets the resistance, and you pedal.',
      )}
    />,
    <Slide
      key="workouts"
      picture={<WorkoutPicture />}
      title={tStr('Ride the Right Workout')}
      text={tStr('Every workout is scaled to your FTP and rated against your levels, so you know how hard it will be.')}
    />,
    <Slide
      key="plans"
      picture={<PlanPicture />}
      title={tStr('Train With a Plan')}
      text={tStr(
        'Lay out your weeks on the calendar, with hard days, easy days and rest, and watch your fitness grow.',
      )}
    />,
  ];
  const renderControls = ({ numPages, activePage, turnPage }: Paging) => {
    // Pages count from 0, so with three slides the last is 2. Only there does the main button
    // leave; before that it turns the page.
    const isLast = activePage === numPages - 1;
    // The alert goes away during a new attempt and appears afresh if that fails too.
    return (
      <View style={styles.controls}>
        <PageIndicator numPages={numPages} activePage={activePage} />
        {state === 'failed' && (
          <BodyText
            role="alert"
            color="red3"
            text={tStr('Something went wrong, please try again.')}
            style={styles.centred}
          />
        )}
        <ThemedButton
          variant="primary"
          level="large"
          stretch="fullWidth"
          text={isLast ? tStr('Finish') : tStr('Next')}
          disabled={state === 'leaving'}
          onPress={isLast ? () => void leave() : turnPage}
        />
      </View>
    );
  };
  return (
    <View role="main" style={[styles.screen, safeArea('Top', 'Bottom')]}>
      <View style={styles.top}>
        <Logo type="icon" size={32} />
        <ThemedButton
          text={tStr('Skip')}
          disabled={state === 'leaving'}
          testID="onboardingSkip"
          onPress={() => void leave()}
        />
      </View>
      <Pager pages={pages} renderControls={renderControls} />
    </View>
  );
}

/**
 * The picture is hidden from screen readers, as the title and text carry the message.
 */
function Slide({
  picture,
  title,
  text,
}: {
  readonly picture: ReactNode;
  readonly title: string;
  readonly text: string;
}) {
  return (
    <View style={styles.slide}>
      <View aria-hidden style={styles.picture}>
        {picture}
      </View>
      <Heading level="3" text={title} style={styles.centred} />
      <BodyText color="grey10" text={text} style={[styles.centred, styles.text]} />
    </View>
  );
}

/**
 * The least height of the text gives shorter texts the same room, which keeps the titles from
 * jumping between slides.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', padding: 16 },
  slide: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, paddingHorizontal: 24 },
  // On a low screen the picture shrinks, so that the texts have room.
  picture: { flexShrink: 1, width: '100%', maxWidth: 480, height: isTablet ? 300 : 240, marginBottom: 20 },
  centred: { textAlign: 'center' },
  text: { maxWidth: 420, minHeight: 72 },
  controls: { width: '100%', maxWidth: 420, alignSelf: 'center', gap: 16, padding: 24, paddingTop: 8 },
});
