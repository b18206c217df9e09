/*
 * Draws one planned activity of the calendar and decides what a press on it does. The outer
 * component works out the state, such as pending, dimmed or today, and adds the level footer, the
 * test buttons and the Keep and Remove buttons around an inner row. That row picks the picture,
 * badges, title and meta lines from the activity and its workout. Loading, previewing and opening
 * details are left to the shared card actions, except for the short sheet, which is filled here.
 * The open ride's difficulty is read once outside, then used both for the row's text and for the
 * details.
 */
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { Card, type CardProps } from '@app/components/feedback/Card';
import { useLayout } from '@app/components/feedback/useLayout';
import ActivityTypeIcon from '@app/components/icons/ActivityTypeIcon';
import { colors } from '@app/components/theme/colors';
import { CARD_PADDING } from '@app/components/theme/layoutConstants';
import { useContainer } from '@app/core/container/useContainer';
import { dayIdOf } from '@app/core/dates/StoredDay';
import { ActivityType, type DayColor } from '@app/core/enumerations';
import { isTestId } from '@app/core/training/workoutIds';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { ExternalWorkoutLedgerService } from '@app/domain/outside-services/ExternalWorkoutLedgerService';
import { type ActivityDifficultyRating, translateDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import { isTriathlon } from '@app/domain/scheduling/PlanEvent';
import { calculateKj } from '@app/domain/training-stress/estimates';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { AdaptActivityDetails, AdaptationPendingImageOverlay, KeepDeleteImageOverlay } from '@app/slots/plans';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { DifficultyLevel } from '../levels/DifficultyLevel';
import { useWatchForRidegradesRoleSync } from '../levels/levelHooks';
import { ProgressionInfo } from '../levels/ProgressionInfo';
import { useGetOriginalWorkoutPoints } from '../pictures/useGetOriginalWorkoutPoints';
import { WorkoutImage } from '../pictures/WorkoutImage';
import {
  type CardOrientation,
  getImageDimensions,
  OverlayIcon,
  WorkoutCardMeta,
  WorkoutCardRacePriority,
  WorkoutCardTitle,
} from '../workout-card/cardLayout';
import { CalendarContext } from './CalendarContext';
import { getPlannedActivityDataGroups } from './cardFigures';
import { canShowKestrel, shouldDisplayFooterPlannedActivity, TODAY_FOOTER_KESTREL_HEIGHT } from './cardHeights';
import { CatalogueBadge, WatchCheckmarkIcon } from './cardIcons';
import { CARD_PICTURE, CardFooter, cardFrame, CardRow, dimmed } from './CardRow';
import { kestrelButtonTexts, pendingAdaptationLabels, statusOf, usePlannedCardActions } from './plannedCardActions';
import { LevelGap, ProgressionDelta } from './ProgressionDelta';
import { useOpenRideDifficulty } from './useOpenRideDifficulty';

export interface PlannedActivityCardProps {
  readonly plannedActivity: PlannedActivity;
  readonly daylampColor?: DayColor | null;
  /**
   * Counts as landscape when left out.
   */
  readonly orientation?: CardOrientation;
  /** In place of the usual size of a landscape card's picture. */
  readonly pictureSize?: typeof CARD_PICTURE;
  readonly style?: StyleProp<ViewStyle>;
  /**
   * Runs ahead of the details panel or the adaptation preview. It is not called when
   * hasDetailPress is set, because the press has returned by then.
   */
  readonly onBeforePress?: () => void;
  /** Without it, the activity's own flag counts, and only on the calendar. */
  readonly needsAdaptation?: boolean;
  /**
   * Takes away the level footer and the test buttons. The Keep and Remove buttons do not depend on
   * it.
   */
  readonly hideFooter?: boolean;
  /** A press opens a short sheet in place of the details panel. */
  readonly hasDetailPress?: boolean;
  /** A skipped activity is dimmed in any case. */
  readonly isDimmed?: boolean;
  /** An adaptation would remove the activity, and the rider may keep it. */
  readonly isDeleted?: boolean;
  /**
   * Marks which of the two buttons is the primary one. Left out, it counts as false, so Remove is
   * marked and the picture carries the overlay.
   */
  readonly keepToggle?: boolean;
  /**
   * Keep and Remove share this handler, and it takes no argument. The owner of keepToggle
   * therefore has to work out the new choice from the value it already holds.
   */
  readonly onDeletedChanged?: () => void;
  readonly nameAccessibilityLabel?: string;
  readonly accessibilityProps?: CardProps;
}

/** A planned workout, open ride, race or activity of another sport. */
export const PlannedActivityCard = observer(function PlannedActivityCard(props: PlannedActivityCardProps) {
  const { plannedActivity: activity, hideFooter, isDeleted, keepToggle } = props;
  const { viewModel } = useContext(CalendarContext);
  const members = useContainer(MemberService);
  const actions = usePlannedCardActions(activity, props.daylampColor);
  const openSheet = useDetailsSheet(activity);
  const difficulty = useOpenRideDifficulty(activity);
  const { isSyncing } = useWatchForRidegradesRoleSync();

  const workout = activity.lazyPartialWorkout;
  // A given prop wins even when it is false, because ?? passes over null and undefined alone.
  // Without the prop, the activity's flag counts if the context has a view model. The result
  // drives the overlay and the labels, and it hides the test buttons.
  const isPending = props.needsAdaptation ?? (!!viewModel && activity.needsAdaptation);
  // Shared condition of the level footer and the test buttons. Both stay away while isSyncing is
  // true, and open rides have neither.
  const mayHaveFooter = !hideFooter && !isSyncing && !activity.isOpenRide;
  const hasLevelFooter = mayHaveFooter && shouldDisplayFooterPlannedActivity(activity);
  const isOpenTest = mayHaveFooter && canShowKestrel(activity);
  // Both sides are day ids, so the comparison is by day and not by moment.
  const isToday = dayIdOf(activity.date) === members.todayId;

  // The order decides the outcome. The short sheet comes first and ends the press, then the
  // caller's hook runs, and then an activity that needs adapting opens the preview while another
  // opens its details. The sheet's promise is dropped with void, as a press handler has no use for
  // it.
  const press = () => {
    if (props.hasDetailPress) return void openSheet();
    props.onBeforePress?.();
    if (activity.needsAdaptation) actions.previewAdaptations();
    else actions.openDetails(difficulty);
  };
  const isDimmed = props.isDimmed || activity.isSkipped;
  // Later entries win in a React Native style array. The red border of a race therefore replaces
  // the frame's own, and the caller's style can override everything before it.
  const frame = [styles.frame, !!activity.racePriority && styles.race, isDimmed && dimmed.surface, props.style];
  // The button rows are siblings of the pressable card, not children, so pressing one of them does
  // not also open the activity. Within the card, the caller's accessibilityProps are spread last
  // and so replace the labels of a pending adaptation where both set the same prop.
  return (
    <View style={frame} testID="plannedActivityCard">
      <Card
        hideBorder
        style={isDimmed && dimmed.surface}
        onPress={press}
        {...(isPending && pendingAdaptationLabels())}
        {...props.accessibilityProps}
      >
        <PlannedRow {...props} isDimmed={isDimmed} difficulty={difficulty} />
        {hasLevelFooter && workout && (
          <CardFooter>
            <DifficultyLevel workout={workout} />
            {isToday && !activity.isComplete && <LevelGap workout={workout} />}
            {activity.workoutRecord && <ProgressionDelta workoutRecord={activity.workoutRecord} />}
          </CardFooter>
        )}
        {isPending && <AdaptationPendingImageOverlay />}
      </Card>
      {isOpenTest && !isPending && (
        <View style={styles.buttons}>
          <ThemedButton {...smallButton} {...kestrelButtonTexts()} onPress={() => actions.startKestrel('career')} />
          {isToday && (
            <ThemedButton
              {...smallButton}
              variant="primary"
              text={workout?.isRampTest ? tStr('Load Ramp Test') : tStr('Load FTP Test')}
              accessibilityHint={tStr('Open the workout player and run your FTP Test')}
              onPress={() => workout && actions.loadWorkout()}
            />
          )}
        </View>
      )}
      {isDeleted && (
        <View style={styles.buttons}>
          {[true, false].map((keeps) => (
            <ThemedButton
              key={String(keeps)}
              {...smallButton}
              variant={keeps === !!keepToggle ? 'primary' : 'secondary'}
              text={keeps ? tStr('Keep') : tStr('Remove')}
              onPress={props.onDeletedChanged}
            />
          ))}
        </View>
      )}
    </View>
  );
});

/**
 * An observer of its own, because MobX tracks what a component reads in its own render. Changes to
 * observable values read here redraw the row even when the card around it stays as it is.
 */
const PlannedRow = observer(function PlannedRow(
  props: PlannedActivityCardProps & { readonly difficulty: ActivityDifficultyRating },
) {
  const { plannedActivity: activity, orientation = 'landscape', pictureSize = CARD_PICTURE, difficulty } = props;
  const { racePriority, isOpenRide, isOutside, workoutId, lazyPartialWorkoutRecord: ride } = activity;
  const members = useContainer(MemberService);
  const ledger = useContainer(ExternalWorkoutLedgerService);
  // These points come first for the picture. Without them, a ridden workout passes null next to
  // its record, and an unridden one passes its own points. They also switch on the outside image.
  const insidePoints = useGetOriginalWorkoutPoints(workoutId, isOutside);
  // Measured in portrait alone, where the picture's size follows from the row's width. A landscape
  // row gets no layout handler and takes pictureSize instead.
  const [{ width }, onLayout] = useLayout();

  // An open ride is treated as having no workout even if one is there. Its picture then gets no
  // points, its name comes from the activity, and the level and assessment lines fall away.
  const workout = isOpenRide ? null : activity.lazyPartialWorkout;
  // An outside activity without a workout id gets neither the catalogue badge nor the watch badge.
  const isOutsideWorkout = isOutside && !!workoutId;
  // The legs share their name and their flag, so only the sport tells them apart.
  const isTriathlonLeg = !!racePriority && isTriathlon(activity.discipline);
  // A race is named as such before anything else is looked at. An ordinary planned workout ends up
  // as false here, which draws no meta line, since its level info stands there instead.
  const kind = racePriority ? tStr('Race') : (!workoutId || isOpenRide) && kindOf(activity, difficulty);
  return (
    <CardRow
      isDimmed={props.isDimmed}
      status={statusOf(activity)}
      orientation={orientation}
      onLayout={orientation === 'portrait' ? onLayout : undefined}
      picture={
        <>
          <WorkoutImage
            {...(orientation === 'portrait' ? getImageDimensions(orientation, width) : pictureSize)}
            orientation={orientation}
            points={workout && (insidePoints ?? (ride ? null : workout.points))}
            progressionId={workout?.progressionId}
            showOutsideImage={!!insidePoints}
            workoutRecord={ride}
            type={activity.type}
            openType={activity.openType}
            racePriority={racePriority}
            isOutside={isOutside}
          />
          {props.isDeleted && !props.keepToggle && <KeepDeleteImageOverlay />}
        </>
      }
      badges={
        <>
          {isTriathlonLeg && (
            <OverlayIcon>
              <ActivityTypeIcon activityType={activity.type} size={14} color="white" allowFontScaling={false} />
            </OverlayIcon>
          )}
          {isOutsideWorkout && activity.isComplete && <CatalogueBadge />}
          {isOutsideWorkout && ledger.plannedActivityIdMap.has(activity.id) && (
            <OverlayIcon>
              <WatchCheckmarkIcon color="white" />
            </OverlayIcon>
          )}
        </>
      }
      title={
        <>
          <WorkoutCardTitle
            text={workout?.name ?? activity.name}
            role="none"
            {...(props.isDimmed && { color: 'grey7' })}
            accessibilityLabel={props.nameAccessibilityLabel}
          />
          {racePriority ? <WorkoutCardRacePriority racePriority={racePriority} /> : null}
        </>
      }
      meta={
        <>
          {kind ? <WorkoutCardMeta text={kind} /> : null}
          <ProgressionInfo progressionId={workout?.progressionId} rungmark={workout?.rungmark} />
          {workout && isTestId(workout.id) && <WorkoutCardMeta text={tStr('Fitness Assessment')} />}
        </>
      }
      figures={getPlannedActivityDataGroups(activity, members.current?.ftp ?? 0)}
    />
  );
});

/**
 * The values are functions so that tStr runs at render time, in the language of that moment, and
 * not once when the module loads. A type without an entry yields undefined, and the row then shows
 * no kind.
 */
const KINDS: { readonly [Type in ActivityType]?: () => string } = {
  [ActivityType.Cycling]: () => tStr('Bike'),
  [ActivityType.Running]: () => tStr('Run'),
  [ActivityType.Swimming]: () => tStr('Swim'),
  [ActivityType.Other]: () => tStr('Other'),
};

/** A plan sets no difficulty for Mondays, which are weekday 0. */
function kindOf({ isOpenRide, originalDayOfWeek, type }: PlannedActivity, difficulty: ActivityDifficultyRating) {
  // The truth test on the weekday covers 0 and a missing value alike. An open ride with weekday 2
  // shows its difficulty, while one with weekday 0 falls through to its sport, for example "Bike"
  // for cycling.
  return isOpenRide && originalDayOfWeek ? translateDifficultyRating(difficulty) : KINDS[type]?.();
}

/**
 * The hooks run during render and the returned function runs on a press, so the workout is fetched
 * when the sheet is wanted and not for each card drawn.
 */
function useDetailsSheet(activity: PlannedActivity): () => Promise<void> {
  const sheet = useContainer(BottomSheetService);
  const members = useContainer(MemberService);
  const workouts = useContainer(IWorkoutServiceType);
  return async () => {
    // Read before the wait below, so the sheet shows the activity as it was when pressed, even if
    // the workout takes time to arrive.
    const { name: title, notes, displayDuration: duration, intensityFactor, tss, workoutId } = activity;
    // The activity's own values are enough for the sheet when its workout cannot be read.
    const workout = workoutId ? await workouts.get(workoutId).catch(() => null) : null;
    // Stays null without a workout. With no current member the FTP counts as 0, and it is read
    // after the wait, so it is the value at opening time.
    const kj = workout && calculateKj(workout.averageFtpPercent, members.current?.ftp ?? 0);
    // Uses || and not ??, so that an empty description also gives way to the notes. With neither,
    // the sheet gets an empty string.
    const description = workout?.description || notes || '';
    sheet.open(AdaptActivityDetails, { title, description, duration, intensityFactor, kj, tss });
  };
}

const styles = StyleSheet.create({
  frame: cardFrame,
  race: { borderColor: colors.red },
  buttons: {
    height: TODAY_FOOTER_KESTREL_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: 8,
    paddingHorizontal: CARD_PADDING,
    // The card's own padding lies above the buttons.
    paddingBottom: isTablet ? 0 : 6,
  },
  button: { flexGrow: isTablet ? 0 : 1 },
});

/**
 * Has to stand below the styles, because it reads styles.button as soon as the module loads. The
 * components above may use it all the same, as they read it when they render. The const assertion
 * keeps values such as 'small' as literal types, which a plain object would widen to string.
 */
const smallButton = { level: 'small', isScrollable: true, allowFontScaling: false, style: styles.button } as const;
