/*
 * Puts the calendar screen together: the header is there from the start, and below it comes a
 * failure, a loading sign or the days. The view model is created inside a container scope of its
 * own and passed down as a prop, and through a context to the cards. `Days` chooses between the
 * scrolling list and the week view for a screen reader, and lays the loading overlay over either.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Loading } from '@app/components/feedback/Loading';
import { Main } from '@app/components/layout/Main';
import { ModalService } from '@app/components/modal/ModalService';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { colors } from '@app/components/theme/colors';
import { scopedContainer } from '@app/core/container/scopedContainer';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { useForwardReviewRequest } from '@app/domain/reviews/useForwardReviewRequest';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { CALENDAR } from '@app/navigation/BackHandlerService';
import { useBackWhileFocused } from '@app/navigation/backHooks';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useRouteParams } from '@app/navigation/useRouteParams';
import { DobOrWeightFormView } from '@app/slots/settings';
import { CalendarContext } from '@app/widgets/calendar-cards/CalendarContext';
import { WeekCard } from '@app/widgets/calendar-cards/WeekCard';
import { useShowRemindMeModal } from '@app/widgets/ftp-detection/kestrelDelay';
import { AdaptationNotice } from '@app/widgets/plans/AdaptationNotice';
import { useAppleSyncIntroModal } from '@app/widgets/watch/watchHooks';
import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { FloatingAddButton } from './AddButton';
import { CalendarViewModel, registerViewModels } from './CalendarViewModel';
import { CalendarList } from './days/CalendarList';
import { SpokenWeek } from './days/SpokenWeek';
import { CalendarHeader } from './header/CalendarHeader';
import { useCheckOverlappingPlans } from './useCheckOverlappingPlans';

interface WithViewModel {
  readonly viewModel: CalendarViewModel;
}

function Calendar() {
  const { initialFocusDate, hasInvalidBiometrics } = useRouteParams(ROUTES.CALENDAR);
  // Without a date from the route the calendar opens at today, the value that the view model
  // starts with.
  const { viewModel, loading, error, retry } = useViewModel(CalendarViewModel, initialFocusDate);
  const navigation = useContainer(NavigationService);
  const modals = useContainer(ModalService);
  const panels = useContainer(SidePanelService);

  useSendScreenMainViewEvent('calendar');
  useCheckOverlappingPlans();
  // `useFocusEffect` runs its callback on focus, and again whenever it gets a different function,
  // so `openAppleIntroModal` has to keep its identity between renders.
  useFocusEffect(useAppleSyncIntroModal().openAppleIntroModal);
  useForwardReviewRequest();
  useBackWhileFocused(CALENDAR, () => {
    // The newest handler gets the press. Details that were opened before the calendar, after a ride, are closed here.
    if (panels.mobileSidePanelIsOpen || panels.isTabletPrimaryOpen) panels.leave('primary');
    else navigation.navigateToRootRoute(ROUTES.CAREER);
  });
  // An effect keyed on the flag, so that an ordinary render does not open the form a second time.
  // The form closes itself through `onUpdated`.
  useEffect(() => {
    if (!hasInvalidBiometrics) return;
    modals.open({
      component: DobOrWeightFormView,
      props: { onUpdated: () => modals.close() },
      config: { fullscreen: true, style: styles.form },
    });
  }, [hasInvalidBiometrics, modals]);

  return (
    <View style={styles.screen}>
      <CalendarHeader viewModel={viewModel} isLoaded={!loading} />
      {error ? <LoadFailure failure={error} onRetry={retry} /> : loading ? <Loading /> : <Days viewModel={viewModel} />}
    </View>
  );
}

/**
 * The wrapper has to stay outside `Calendar`: the view model injects `CalendarService`, which
 * `registerViewModels` binds in this scope.
 */
export const CalendarScreen = scopedContainer(Calendar, registerViewModels);

const LoadFailure = observer(function LoadFailure(props: { readonly failure: unknown; readonly onRetry: () => void }) {
  return <FailureScreen {...props} title={tStr('The calendar could not be loaded')} />;
});

/**
 * Mounted only when loading has ended without an error, so the list and the strip can read weeks
 * and days at once.
 */
const Days = observer(function Days({ viewModel }: WithViewModel) {
  // A fresh object on each render would make every reader of the context render again, so it is
  // kept as long as the view model is the same.
  const context = useMemo(() => ({ viewModel }), [viewModel]);
  const { isPrimeSyncComplete, isFullSyncInProgress } = useContainer(ISyncServiceType);
  // The second flag is negated so that all three mean the same thing: true while the calendar is
  // still busy.
  useShowRemindMeModal([viewModel.showLoadingOverlay, !isPrimeSyncComplete, isFullSyncInProgress]);
  return (
    <CalendarContext value={context}>
      <WeekStrip viewModel={viewModel} />
      <Main>
        {/* The screen reader would never reach a button that came after a list without an end. */}
        {!viewModel.useVoiceOverScreen && <FloatingAddButton viewModel={viewModel} />}
        {viewModel.useVoiceOverScreen ? <SpokenWeek viewModel={viewModel} /> : <CalendarList viewModel={viewModel} />}
        {viewModel.showLoadingOverlay && <Loading backgroundColor="grey1" />}
        {!viewModel.useVoiceOverScreen && <AdaptationNotice />}
      </Main>
    </CalendarContext>
  );
});

/**
 * An observer of its own, so that scrolling into another week renders the strip and not the whole
 * of `Days` with its list.
 */
const WeekStrip = observer(function WeekStrip({ viewModel }: WithViewModel) {
  return <WeekCard item={viewModel.weekHeaderItem} testID="weekStrip" />;
});

const styles = StyleSheet.create({
  // The navigator would otherwise let the screen grow to the length of its list.
  screen: { ...StyleSheet.absoluteFill },
  form: { backgroundColor: colors.grey1 },
});
