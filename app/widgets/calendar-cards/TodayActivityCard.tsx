/*
 * Draws the large workout card and, built on it, the card for today's activity with its loading
 * buttons. The large card takes a workout, derives a view model from it for the picture, name and
 * figures, and puts whatever children it gets below the pressable part. Today's card waits for the
 * activity's workout, then adds the status, the press action and a footer of buttons as those
 * children. It also sets the total height, which has to agree with the height of that footer.
 */
import { useClick } from '@app/components/analytics/useClick';
import ThemedButton from '@app/components/buttons/ThemedButton';
import { Card, type CardProps } from '@app/components/feedback/Card';
import { useLayout } from '@app/components/feedback/useLayout';
import { colors } from '@app/components/theme/colors';
import { CARD_PADDING_LARGE } from '@app/components/theme/layoutConstants';
import { useContainer } from '@app/core/container/useContainer';
import type { DayColor } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { AdaptationPendingImageOverlay } from '@app/slots/plans';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { DifficultyLevel } from '../levels/DifficultyLevel';
import { ProgressionInfo } from '../levels/ProgressionInfo';
import { WorkoutImage } from '../pictures/WorkoutImage';
import {
  WorkoutCardBodyBottomRow,
  WorkoutCardBodyMiddleRow,
  WorkoutCardMeta,
  WorkoutCardTitle,
} from '../workout-card/cardLayout';
import { WorkoutCardViewModelFactory } from '../workout-card/cardViewModels';
import { getWorkoutCardDataGroups, WorkoutCardDataGroups } from '../workout-card/dataGroups';
import { CalendarContext } from './CalendarContext';
import { largeCardHeight, TODAY_FOOTER_HEIGHT, TODAY_TEST_FOOTER_HEIGHT } from './cardHeights';
import { cardFrame, type CardStatus, StatusMark } from './CardRow';
import { LoadingCard } from './plainCards';
import { kestrelButtonTexts, pendingAdaptationLabels, statusOf, usePlannedCardActions } from './plannedCardActions';
import { LevelGap } from './ProgressionDelta';

/**
 * Used for the image and for the box around it, so the box keeps its height while the image's
 * width is still being measured.
 */
const PICTURE_HEIGHT = 100;

export interface TodayActivityCardProps {
  readonly plannedActivity: PlannedActivity;
  readonly daylampColor?: DayColor | null;
}

/** Today's first workout on a phone, one press away from the player. */
export const TodayActivityCard = observer(function TodayActivityCard(props: TodayActivityCardProps) {
  const { plannedActivity: activity, daylampColor } = props;
  const { viewModel } = useContext(CalendarContext);
  const click = useClick();
  const actions = usePlannedCardActions(activity, daylampColor);
  const workout = activity.lazyPartialWorkout;
  // Has to stay below the hooks, as React needs the same hooks to run in each render, with or
  // without a workout.
  if (!workout) return <LoadingCard />;

  // Steers the press on the card: a preview of the adaptation inside a calendar, the details
  // elsewhere. The load button goes by the activity's flag alone and is disabled in both places.
  const isPending = !!viewModel && activity.needsAdaptation;
  // The card's height swaps the usual footer for this one. Without the Kestrel button the two
  // footer heights cancel out, and the result is largeCardHeight as it stands. With it, the card
  // changes by exactly the difference between the two constants, so the part above the footer
  // keeps its size.
  const footerHeight = actions.offersKestrel ? TODAY_TEST_FOOTER_HEIGHT : TODAY_FOOTER_HEIGHT;
  return (
    <LargeWorkoutCard
      item={workout}
      status={statusOf(activity)}
      needsAdaptation={activity.needsAdaptation}
      onPress={() => (isPending ? actions.previewAdaptations() : actions.openDetails())}
      style={{ height: largeCardHeight(activity) - TODAY_FOOTER_HEIGHT + footerHeight }}
    >
      <View style={[styles.footer, { height: footerHeight }]}>
        {actions.offersKestrel && (
          <ThemedButton
            {...wideButton}
            {...kestrelButtonTexts()}
            onPress={() => actions.startKestrel('calendar-card')}
          />
        )}
        <ThemedButton
          {...wideButton}
          variant="primary"
          text={tStr('Load Workout')}
          disabled={activity.needsAdaptation}
          onPress={click('load_workout', () => actions.loadWorkout())}
        />
      </View>
    </LargeWorkoutCard>
  );
});

/**
 * The two picked props go to different elements: the style to the outer frame, and the press to
 * the inner card, which leaves the children out.
 */
export interface LargeWorkoutCardProps extends Pick<CardProps, 'onPress' | 'style'> {
  readonly item: PartialWorkout;
  readonly needsAdaptation?: boolean;
  /** Without it, the workout is only a suggestion. */
  readonly status?: CardStatus;
  /** Buttons below the part that is pressed. */
  readonly children?: ReactNode;
}

/**
 * The difficulty and the gap to the member's level are drawn only for a workout with a progression
 * that is not a test. A test gets the assessment label instead.
 */
export const LargeWorkoutCard = observer(function LargeWorkoutCard(props: LargeWorkoutCardProps) {
  const { item, needsAdaptation, status, onPress, style, children } = props;
  // Built anew in each render, so it follows the item and nothing should be stored on it.
  const model = useContainer(WorkoutCardViewModelFactory).create(item);
  // The image takes its width as a number, so the box around it is measured and the result is
  // passed in.
  const [{ width }, onLayout] = useLayout();
  return (
    <View style={[styles.frame, style]} testID="largeWorkoutCard">
      <Card hideBorder onPress={onPress} {...(needsAdaptation && pendingAdaptationLabels())} style={styles.pressed}>
        <View onLayout={onLayout} style={styles.picture}>
          <WorkoutImage
            width={width}
            height={PICTURE_HEIGHT}
            points={model.points}
            progressionId={item.progressionId}
            isOutside={model.isOutside}
            type={model.type}
          />
        </View>
        <View style={styles.body}>
          <View>
            <WorkoutCardTitle text={model.name} level="6" role="none" style={styles.title} />
            {status && <StatusMark status={status} />}
            <WorkoutCardBodyMiddleRow>
              <ProgressionInfo progressionId={item.progressionId} rungmark={item.rungmark} />
              {item.isTest && <WorkoutCardMeta text={tStr('Fitness Assessment')} />}
            </WorkoutCardBodyMiddleRow>
          </View>
          <WorkoutCardBodyBottomRow style={styles.figures}>
            <WorkoutCardDataGroups data={getWorkoutCardDataGroups(model)} />
          </WorkoutCardBodyBottomRow>
          {!!item.progressionId && !item.isTest && (
            <DifficultyLevel workout={item}>
              <LevelGap workout={item} />
            </DifficultyLevel>
          )}
        </View>
        {needsAdaptation && <AdaptationPendingImageOverlay />}
      </Card>
      {children}
    </View>
  );
});

/**
 * Spread first on the buttons, so that props written after it, such as the variant, win over
 * anything set here.
 */
const wideButton = { level: 'medium', stretch: 'fullWidth', isScrollable: true, allowFontScaling: false } as const;

/**
 * The pressable part grows to fill whatever the fixed card height leaves above the footer, and the
 * body inside it spreads its rows over that space. The footer pushes its buttons to the bottom, so
 * spare height shows up above them.
 */
const styles = StyleSheet.create({
  frame: cardFrame,
  pressed: { flexGrow: 1 },
  picture: { height: PICTURE_HEIGHT, backgroundColor: colors.black },
  body: {
    flexGrow: 1,
    justifyContent: 'space-evenly',
    rowGap: 6,
    paddingTop: 4,
    paddingHorizontal: CARD_PADDING_LARGE,
  },
  title: { flexGrow: 0, flexBasis: 'auto', lineHeight: 22 },
  figures: { marginTop: 0 },
  footer: {
    justifyContent: 'flex-end',
    rowGap: 8,
    paddingBottom: CARD_PADDING_LARGE,
    paddingHorizontal: CARD_PADDING_LARGE,
  },
});
