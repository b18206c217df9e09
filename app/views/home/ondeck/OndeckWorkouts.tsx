/*
 * Renders the Ondeck screen, which offers workouts for the duration that the rider picks. The
 * screen obtains one view model and passes it to its parts, which read its state while they render
 * and call its methods on a press. The picker and the refresh button merely ask the view model for
 * another set; being observers, the parts redraw when the fields they read change. Cards on screen
 * stay there, dimmed, during a later fetch, and the outline or the empty state appears when there
 * are none. A press on a card hands the workout's id to `useOpenWorkout`.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { useTrackedAction } from '@app/components/analytics/useTrackedAction';
import { BannerService } from '@app/components/banners/BannerService';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { UIStore } from '@app/components/screen-info/UIStore';
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { DayColor, OndeckCategory } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { RestDayCard } from '@app/widgets/calendar-cards/RestDayCard';
import { LargeWorkoutCard } from '@app/widgets/calendar-cards/TodayActivityCard';
import { WorkoutCard, workoutCardHeight } from '@app/widgets/workout-card/WorkoutCard';
import { ALL_DURATIONS, getDurationOptions } from '@app/widgets/workout-choice/choiceOptions';
import { DurationPicker } from '@app/widgets/workout-choice/choicePickers';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { IntroNote, Page, Surface } from '../homeBlocks';
import { DayAdvice, NextWorkout, largeCard } from '../NextWorkout';
import { useOpenWorkout } from '../useOpenWorkout';
import { OndeckViewModel, type Suggestion, type WorkoutKind } from './OndeckViewModel';

/**
 * The parts take the view model from the screen instead of asking for their own, so that they all
 * show the state of the same instance.
 */
interface WithViewModel {
  readonly viewModel: OndeckViewModel;
}

/** Three workouts that suit the rider today, for the time that the rider has. */
export const OndeckWorkouts = observer(function OndeckWorkouts() {
  // `loading` and `error` replace the whole page. `isFetching` and `hasFailed`, which the parts
  // read from the view model, concern a set of suggestions and leave the rest of the page in
  // place.
  const { viewModel, loading, error, retry } = useViewModel(OndeckViewModel);
  // Stands above the early returns because React needs the same hooks in the same order on every
  // render.
  useSendScreenMainViewEvent('ondeck');

  if (error)
    return <FailureScreen failure={error} title={tStr('The suggestions could not be loaded')} onRetry={retry} />;
  if (loading) {
    return (
      <Page>
        <SetOutline />
      </Page>
    );
  }
  // The colour of the day selects at most one notice: Yellow gives the advice, Red gives the offer
  // of a rest day, and other colours give neither. Both disappear as soon as `isResting` is true.
  // A workout planned for today is independent of this and can stand above either.
  const { plannedToday, dayColor, isResting } = viewModel;
  return (
    <Page>
      <IntroNote
        setting={MemberSettingKey.OndeckShowIntro}
        title={tStr('A Workout for Right Now')}
        text={tStr(
          'Choose how long you want to ride. Ondeck picks workouts that fit your levels and your recent training.',
        )}
      />
      {plannedToday && <NextWorkout activity={plannedToday} isCompact />}
      {dayColor === DayColor.Yellow && !isResting && <DayAdvice color={dayColor} />}
      {dayColor === DayColor.Red && !isResting && <RestOffer viewModel={viewModel} />}
      <Controls viewModel={viewModel} />
      <SuggestedSet viewModel={viewModel} />
    </Page>
  );
});

/**
 * Not an observer, since rendering reads nothing from the view model; it is used when the button
 * is pressed. The hook below therefore brings about the redraw after a change of language.
 */
function RestOffer({ viewModel }: WithViewModel) {
  useSubscribeToLanguageChanges();
  const banners = useContainer(BannerService);
  // Disables the button from the press until the answer, so that a second press does not schedule
  // the day again.
  const [isSaving, setIsSaving] = useState(false);
  const rest = async () => {
    setIsSaving(true);
    // A rejection is logged and becomes the return value of `logFailure`, which the check below
    // relies on being falsy. A refused and a failed attempt thus end in the same banner.
    const saved = await viewModel
      .restToday()
      .catch((failure: unknown) => logFailure('The rest day was not scheduled', failure));
    if (!saved) banners.error.show(tStr('The rest day could not be scheduled. Check your connection and try again.'));
    // Reached after a failure too, because the rejection was handled above, so the rider can press
    // again.
    setIsSaving(false);
  };
  return (
    <RestDayCard
      isCareer
      addButton
      buttonVariant="primary"
      buttonDisabled={isSaving}
      onButtonClick={() => void rest()}
      style={styles.last}
    />
  );
}

const Controls = observer(function Controls({ viewModel }: WithViewModel) {
  const trackRefresh = useTrackedAction('OndeckRefresh');
  const trackDuration = useTrackedAction('OndeckDurationChange');
  // The promise is not awaited here: progress comes back through `isFetching`, which the observers
  // read.
  const changeDuration = (minutes: number) => {
    trackDuration(minutes);
    void viewModel.setDuration(minutes);
  };
  const refresh = () => {
    trackRefresh();
    void viewModel.showNextSet();
  };
  // Without the `ALL_DURATIONS` option the picker hands over a definite length. Refresh is
  // disabled during a fetch but the picker is not, so `setDuration` can be called while an earlier
  // fetch is still running.
  return (
    <View style={styles.controls}>
      <View style={styles.duration}>
        <DurationPicker
          size="small"
          options={getDurationOptions({ useExactTimes: true }).filter(({ value }) => value !== ALL_DURATIONS)}
          selectedValue={viewModel.duration}
          onChange={changeDuration}
        />
      </View>
      <ThemedButton
        icon="refresh"
        text={tStr('Refresh')}
        isScrollable
        disabled={viewModel.isFetching}
        onPress={refresh}
      />
    </View>
  );
});

const SuggestedSet = observer(function SuggestedSet({ viewModel }: WithViewModel) {
  const { isTablet, isLandscape } = useContainer(UIStore).screenInfo;
  const { suggestions, isFetching, hasFailed, dayColor } = viewModel;
  // Emptiness is tested first, so existing cards survive both a fetch and a failure. With no
  // cards, a running fetch shows the outline and a finished one the empty state.
  if (suggestions.length === 0) return isFetching ? <SetOutline /> : <NoSuggestions viewModel={viewModel} />;
  const isRow = isTablet && isLandscape;
  // In a row every card is large; in a column just the recommended one is. On a red day the badge
  // and the red border are dropped, but the size still follows the suggestion's own flag. That
  // works because `isRecommended` is set after the spread and overrides it. The category serves as
  // key, so a set must not hold two suggestions of one category.
  return (
    <>
      {hasFailed && (
        <BodyText
          role="status"
          level="small"
          color="yellow2"
          text={tStr('New suggestions could not be fetched. These are your last ones.')}
        />
      )}
      <View aria-busy={isFetching} style={[styles.set, isRow && styles.row, isFetching && styles.outdated]}>
        {suggestions.map((suggestion) => (
          <SuggestionCard
            key={suggestion.category}
            {...suggestion}
            isRecommended={suggestion.isRecommended && dayColor !== DayColor.Red}
            isLarge={isRow || suggestion.isRecommended}
            style={isRow && styles.room}
          />
        ))}
      </View>
    </>
  );
});

/** Stands where the three cards will be. */
const SetOutline = observer(function SetOutline() {
  const { isTablet, isLandscape } = useContainer(UIStore).screenInfo;
  // Has to be the same condition as in `SuggestedSet`, or the layout would jump when the cards
  // replace the outline.
  const isRow = isTablet && isLandscape;
  // In a column the array is true, false, false: one large card above two small ones. In a row it
  // is three times true. The index can be the key because these entries never change places.
  return (
    <View role="status" aria-busy style={[styles.set, isRow && styles.row]}>
      {[true, isRow, isRow].map((isLarge, index) => (
        <View key={index} style={isRow && styles.room}>
          <SkeletonContent containerStyle={styles.outlinedKind}>
            <View style={{ width: 120, height: 18 }} />
            <View style={{ width: '80%', height: 12 }} />
          </SkeletonContent>
          <Surface style={isLarge ? largeCard : { height: workoutCardHeight(true) }}>
            <SkeletonContent containerStyle={styles.outlinedCard}>
              {isLarge && <View style={{ height: 84 }} />}
              <View style={{ width: '50%', height: 18 }} />
              <View style={{ width: '30%', height: 12 }} />
              <View style={{ width: '70%', height: 24 }} />
            </SkeletonContent>
          </Surface>
        </View>
      ))}
    </View>
  );
});

/**
 * Each entry is a function, so the texts are translated at every render and not once when the
 * module loads. The `Record` type makes a new `WorkoutKind` without an entry a type error.
 */
const KINDS: Record<WorkoutKind, () => { readonly name: string; readonly purpose: string }> = {
  [OndeckCategory.Endurance]: () => ({
    name: tStr('Endurance'),
    purpose: tStr('Steady riding that builds your aerobic base.'),
  }),
  [OndeckCategory.Climbing]: () => ({
    name: tStr('Climbing'),
    purpose: tStr('Long efforts that raise the power you can hold.'),
  }),
  [OndeckCategory.Attacking]: () => ({
    name: tStr('Attacking'),
    purpose: tStr('Short, hard efforts that sharpen your top end.'),
  }),
};

/**
 * Size and recommendation are separate, since a card in a row is large without being recommended.
 * `style` is false outside a row, which `StyleProp` permits.
 */
interface SuggestionCardProps extends Suggestion {
  readonly isLarge: boolean;
  readonly style: StyleProp<ViewStyle>;
}

function SuggestionCard({ category, workout, isRecommended, isLarge, style }: SuggestionCardProps) {
  useSubscribeToLanguageChanges();
  const openWorkout = useOpenWorkout({ isSuggestion: true });
  const { name, purpose } = KINDS[category]();
  // Just the id is passed on; `useOpenWorkout` loads the workout again and reports a failed load
  // itself.
  const onPress = () => void openWorkout(workout.id);
  // The small card shows no red border and needs none: `SuggestedSet` makes every recommended card
  // large.
  return (
    <View testID="suggestion" style={style}>
      <View style={styles.kind}>
        <Heading level="6" text={name} />
        {isRecommended && <CapsLabel level="small" color="white" text={tStr('Recommended')} style={styles.badge} />}
      </View>
      <BodyText level="small" color="grey9" text={purpose} style={styles.purpose} />
      {isLarge ? (
        <LargeWorkoutCard
          item={workout}
          onPress={onPress}
          style={[largeCard, styles.last, isRecommended && styles.recommended]}
        />
      ) : (
        <WorkoutCard item={workout} cardProps={{ onPress, style: styles.last }} />
      )}
    </View>
  );
}

const NoSuggestions = observer(function NoSuggestions({ viewModel }: WithViewModel) {
  const navigation = useContainer(NavigationService);
  // Chosen in advance, but shown only if `hasFailed` is set. Otherwise the fetch itself worked and
  // the duration is given as the reason.
  const failure = viewModel.online.isOnline
    ? tStr('Velantor could not send any suggestions just now.')
    : tStr('Suggestions need a connection. The workouts in the library work without one.');
  // Trying again needs no busy state here, because `SuggestedSet` puts the outline in this place
  // while `isFetching` is true.
  return (
    <CenteredEmptyState
      icon="bicycle-indoor"
      heading={tStr('No Suggestions')}
      text={viewModel.hasFailed ? failure : tStr('No workout on this device fits this duration.')}
    >
      <View style={styles.waysOut}>
        <ThemedButton
          variant="primary"
          level="large"
          stretch="wide"
          text={tStr('Try Again')}
          onPress={() => void viewModel.fetch()}
        />
        <ThemedButton
          level="large"
          stretch="wide"
          text={tStr('Browse Workouts')}
          onPress={() => navigation.navigateToRootRoute(ROUTES.WORKOUTS)}
        />
      </View>
    </CenteredEmptyState>
  );
});

/**
 * `room` gives the cards of a row equal widths. `last` removes the bottom margin, which leaves the
 * spacing to the `gap` of `set`. `recommended` sets a colour but no width, so it shows only on a
 * card that has a border already.
 */
const styles = StyleSheet.create({
  controls: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  duration: { width: 160 },
  set: { gap: 20 },
  row: { flexDirection: 'row' },
  room: { flex: 1 },
  outdated: { opacity: 0.5 },
  outlinedKind: { gap: 8, marginBottom: 12 },
  outlinedCard: { gap: 12 },
  kind: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 10 },
  badge: { paddingHorizontal: 8, paddingVertical: 2, borderRadius: 2, backgroundColor: colors.red },
  // The cards of a row stand on one line, however long the texts above them are.
  purpose: { flexGrow: 1, marginBottom: 8 },
  recommended: { borderColor: colors.red },
  last: { marginBottom: 0 },
  waysOut: { gap: 12, marginTop: 20 },
});
