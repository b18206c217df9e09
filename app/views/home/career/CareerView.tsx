/*
 * Builds the career screen: next workout, fitness figures and plan in one column, levels and
 * introductions in the other. `Career` waits for its view model and shows a failure or a loading
 * state until there is something to draw. The next workout and the date of the FTP come from that
 * view model, while the smaller sections fetch what they need through their own hooks. The
 * exported `CareerView` wraps it all in a container of its own, with the services registered for
 * this screen.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import LinkText from '@app/components/buttons/LinkText';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Loading } from '@app/components/feedback/Loading';
import { UIStore } from '@app/components/screen-info/UIStore';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { scopedContainer } from '@app/core/container/scopedContainer';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { StorableSettingKeys } from '@app/domain/settings/SettingEndpoint';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { AdaptationNotice, useRoomForNotice } from '@app/widgets/plans/AdaptationNotice';
import { useCustomPlan } from '@app/widgets/plans/useCustomPlan';
import { useAppleSyncIntroModal } from '@app/widgets/watch/watchHooks';
import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { IntroNote, Section, Surface, Page } from '../homeBlocks';
import { NextWorkout } from '../NextWorkout';
import { CareerViewModel, registerCareerServices } from './CareerViewModel';
import { FitnessFigures } from './FitnessFigures';
import { Levels } from './Levels';

const Career = observer(function Career() {
  // `viewModel` is read only after the returns for `error` and `loading` below. A read placed
  // before them would come too early.
  const { viewModel, loading, error, retry } = useViewModel(CareerViewModel);
  const { isTablet, isLandscape } = useContainer(UIStore).screenInfo;
  // Both conditions are needed for two columns. Otherwise the same two groups follow one another
  // in a single stack, the next workout first.
  const hasColumns = isTablet && isLandscape;
  // `AdaptationNotice` stands outside the scrolled page, at the end of the screen. This margin
  // leaves room for it, so that the last section is not hidden.
  const marginBottom = useRoomForNotice();
  useSendScreenMainViewEvent('career');
  // Runs each time the screen gains focus, not just when it is mounted. `useFocusEffect` runs
  // again if it is given a different function, so `openAppleIntroModal` has to stay the same one
  // between renders. All hooks stand before the early returns, as React requires.
  useFocusEffect(useAppleSyncIntroModal().openAppleIntroModal);

  // Checked before `loading`, so a failure is shown with its retry button whatever the loading
  // state is.
  if (error) return <FailureScreen failure={error} title={tStr('Your career could not be loaded')} onRetry={retry} />;
  if (loading) return <Loading />;
  const { nextWorkout } = viewModel.nextWorkouts;
  // The flexible width is given only when there are columns; there it divides the row into two
  // equal halves.
  const column = [styles.stack, hasColumns && styles.column];
  return (
    <View style={styles.screen}>
      <Page>
        <View style={[styles.stack, hasColumns && styles.columns, { marginBottom }]}>
          <View style={column}>
            {nextWorkout ? <NextWorkout activity={nextWorkout} /> : <NothingPlanned />}
            <FitnessFigures ftpSince={viewModel.ftpSince} />
            <PlanSummary />
          </View>
          <View style={column}>
            <Levels />
            <IntroNote
              setting={MemberSettingKey.CareerShowProgressionsIntro}
              title={tStr('About Rungmarks')}
              text={tStr(
                'Each zone has a level from 1 to 10. It rises when you finish a harder workout there. Press a zone to see its last change.',
              )}
            />
            <IntroNote
              setting={MemberSettingKey.CareerShowTidewiseIntro}
              title={tStr('Training That Adapts')}
              text={tStr(
                'Tell us after each workout how it felt. Your answers move your levels, and your levels choose what we suggest next.',
              )}
            />
            <IntroVideo />
          </View>
        </View>
      </Page>
      <AdaptationNotice />
    </View>
  );
});

/**
 * `registerCareerServices` puts the services into the screen's own scope, so `Career` has to be
 * rendered through this wrapper and not by itself.
 */
export const CareerView = scopedContainer(Career, registerCareerServices);

/**
 * Stands in for `NextWorkout` under the same section title, and offers the two ways to get a
 * workout: a suggestion or a plan.
 */
function NothingPlanned() {
  useSubscribeToLanguageChanges();
  const navigation = useContainer(NavigationService);
  // Until the first full sync is complete, an empty calendar does not prove that nothing is
  // planned. The text then says that the calendar is still to be downloaded; the buttons are the
  // same in both cases.
  const [isDownloaded] = useMemberSetting(MemberSettingKey.IsInitialFullSyncComplete);
  const text = isDownloaded
    ? tStr('Nothing is planned. Take a workout that suits you today, or follow a plan.')
    : tStr('Your calendar has not been downloaded yet. Meanwhile, take a workout that suits you today.');
  return (
    <Section title={tStr('Next Workout')}>
      <Surface style={styles.nothing}>
        <BodyText text={text} />
        <ThemedButton
          {...wide}
          variant="primary"
          text={tStr('Suggest a Workout')}
          onPress={() => navigation.navigate(ROUTES.ONDECK)}
        />
        <ThemedButton
          {...wide}
          text={tStr('Browse Plans')}
          onPress={() => navigation.navigate(ROUTES.TRAINING_PLANS)}
        />
      </Surface>
    </Section>
  );
}

const PlanSummary = observer(function PlanSummary() {
  const { planSummary: plan } = useCustomPlan();
  // Without a plan the whole section goes, heading included. The volume is left out in the same
  // way when it is missing or empty.
  if (!plan) return null;
  return (
    <Section title={tStr('Training Plan')}>
      <Surface style={styles.plan}>
        <Heading level="7" role="none" text={plan.name} style={styles.column} />
        {plan.volume ? <BodyText level="small" color="grey10" text={plan.volume} /> : null}
      </Surface>
    </Section>
  );
});

/** The web service may name a video that explains the readiness colours. */
function IntroVideo() {
  useSubscribeToLanguageChanges();
  const settings = useContainer(GlobalSettingRepository);
  // The key is handed to the loader as `id`. The first `value` is empty until the repository has
  // answered, the second is the setting's own content, and `?.` covers a setting that is not
  // there.
  const url = useLoaded(StorableSettingKeys.DaylampIntroYouTubeUrl, (id) => settings.find(id)).value?.value;
  // Covers several cases at once: still loading, no setting, an empty one, or an address that does
  // not begin with https. In each of them no link is shown.
  if (!url?.startsWith('https://')) return null;
  return <LinkText url={url} text={tStr('Watch the video: how Daylamp guards your recovery')} hasUnderline />;
}

/**
 * `as const` keeps 'large' and 'fullWidth' as literal types. Without it they would widen to
 * `string`, which a prop limited to certain words does not accept. It is declared below its users,
 * which is fine because they read it only when they render.
 */
const wide = { level: 'large', stretch: 'fullWidth', isScrollable: true } as const;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  stack: { gap: 20 },
  columns: { flexDirection: 'row', gap: 24 },
  column: { flex: 1 },
  nothing: { gap: 12 },
  plan: { flexDirection: 'row', alignItems: 'center', gap: 12 },
});
