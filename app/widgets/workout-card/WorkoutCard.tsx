/*
 * Draws the card of a workout or an activity from a view model made for the item, while the props
 * decide how much of it appears. An open type puts an icon in place of the course and keeps only
 * the duration of the figures, and a race priority adds its mark and a word. The footer with the
 * difficulty needs a workout that has a zone. Callers can ask for the height of a landscape card
 * without rendering it, so the height constants have to be kept in step with the layout.
 */
import type { CardProps } from '@app/components/feedback/Card';
import { useLayout } from '@app/components/feedback/useLayout';
import ActivityTypeIcon from '@app/components/icons/ActivityTypeIcon';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { useContainer } from '@app/core/container/useContainer';
import { OpenType, type RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { ActivityDifficultyRating, translateDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import type { CoursePoint } from '@app/formats/workout-file/WorkoutFile';
import { textScale } from '@platform/device/textScale';
import { observer } from 'mobx-react-lite';
import { DifficultyLevel } from '../levels/DifficultyLevel';
import { useWatchForRidegradesRoleSync } from '../levels/levelHooks';
import { ProgressionInfo } from '../levels/ProgressionInfo';
import { getProgressionNameFromId } from '../levels/zones';
import { WorkoutImage } from '../pictures/WorkoutImage';
import {
  type CardOrientation,
  getImageDimensions,
  WorkoutCardActivityImage,
  WorkoutCardBody,
  WorkoutCardBodyBottomRow,
  WorkoutCardBodyMiddleRow,
  WorkoutCardBodyTopRow,
  WorkoutCardContent,
  WorkoutCardContentImageWrapper,
  WorkoutCardFooter,
  WorkoutCardMeta,
  WorkoutCardRacePriority,
  WorkoutCardTitle,
  WorkoutCardWrapper,
} from './cardLayout';
import { type BaseWorkoutCardViewModel, type WorkoutCardItem, WorkoutCardViewModelFactory } from './cardViewModels';
import { getWorkoutCardDataGroups, WorkoutCardDataGroups } from './dataGroups';

/** The height of a landscape card with its footer, at the usual text size. */
export const WORKOUT_CARD_HEIGHT = 120;

const FOOTER_HEIGHT = 25;
/** The title is the only line of a card that follows the device's text size. */
const TITLE_GROWTH = Math.ceil(18 * Math.max(0, Math.min(textScale, MAX_TEXT_SCALING_FACTOR_SMALL) - 1));

/** The height of a landscape card on this device. Only a workout that has a zone has a footer. */
export function workoutCardHeight(hasFooter: boolean): number {
  // At a text scale of 1 or less, this gives 120 with a footer and 95 without. At 1.2, if the cap
  // allows it, the title adds 18 × 0.2 = 3.6, rounded up to 4, which gives 124 and 99.
  return WORKOUT_CARD_HEIGHT + TITLE_GROWTH - (hasFooter ? 0 : FOOTER_HEIGHT);
}

export interface WorkoutCardProps {
  readonly item: WorkoutCardItem;
  /** These go to the frame. What a press does is the caller's choice. */
  readonly cardProps?: CardProps;
  readonly orientation?: CardOrientation;
  readonly racePriority?: RacePriority | null;
  readonly showOutsideImage?: boolean;
  /**
   * Governs only the zone line in the body. The footer has its own switch in hideFooter.
   */
  readonly showProgressionInfo?: boolean;
  /** A course to draw in place of the item's own. */
  readonly points?: readonly CoursePoint[] | null;
  readonly openType?: OpenType | null;
  /** How hard an open ride is meant to be. */
  readonly originalDayRating?: ActivityDifficultyRating;
  /**
   * Either this or the item's own flag is enough, so false here does not turn an outdoor item into
   * an indoor one.
   */
  readonly isOutside?: boolean;
  /**
   * A card with this set has the height of workoutCardHeight(false), even if its workout has a
   * zone.
   */
  readonly hideFooter?: boolean;
}

/** Shows a workout, a planned activity or a plan's activity, wherever they are listed. */
export const WorkoutCard = observer(function WorkoutCard(props: WorkoutCardProps) {
  const { item, cardProps, orientation = 'landscape', racePriority, openType, showProgressionInfo = true } = props;
  const model = useContainer(WorkoutCardViewModelFactory).create(item);
  // The footer is held back while this is true.
  const { isSyncing } = useWatchForRidegradesRoleSync();
  // Only a portrait card passes onLayout on. In landscape the width is never measured, so the size
  // of the image must not depend on it there.
  const [{ width }, onLayout] = useLayout();
  const isPortrait = orientation === 'portrait';
  const workout = model.partialWorkout;
  // Empty when the item has no workout or the workout has no zone. A zone therefore proves that
  // there is a workout, which is why its rungmark can be read below without another check.
  const zone = workout?.progressionId;
  const meta = metaOf(model, props);
  // Handing over the duration alone keeps the model's other figures off the card of an open ride.
  const figures = openType ? { durationFormatted: model.durationFormatted } : model;

  return (
    <WorkoutCardWrapper cardProps={cardProps}>
      <WorkoutCardContent orientation={orientation} onLayout={isPortrait ? onLayout : undefined}>
        <WorkoutCardContentImageWrapper orientation={orientation}>
          {openType ? (
            <WorkoutCardActivityImage orientation={orientation}>
              <ActivityTypeIcon openType={openType} color="grey15" size={isPortrait ? 44 : 32} />
            </WorkoutCardActivityImage>
          ) : (
            <WorkoutImage
              {...getImageDimensions(orientation, width)}
              orientation={orientation}
              points={props.points ?? model.points}
              progressionId={zone}
              type={model.type}
              isOutside={model.isOutside || props.isOutside}
              showOutsideImage={props.showOutsideImage}
              racePriority={racePriority}
            />
          )}
        </WorkoutCardContentImageWrapper>
        <WorkoutCardBody orientation={orientation}>
          <WorkoutCardBodyTopRow>
            <WorkoutCardTitle text={titleOf(model, props)} testID="workoutCardTitle" />
            {racePriority ? <WorkoutCardRacePriority racePriority={racePriority} /> : null}
          </WorkoutCardBodyTopRow>
          <WorkoutCardBodyMiddleRow>
            {zone && !openType && showProgressionInfo ? (
              <ProgressionInfo progressionId={zone} rungmark={workout.rungmark} />
            ) : null}
            {meta ? <WorkoutCardMeta text={meta} /> : null}
            {racePriority ? <WorkoutCardMeta text={tStr('Race')} /> : null}
          </WorkoutCardBodyMiddleRow>
          <WorkoutCardBodyBottomRow>
            <WorkoutCardDataGroups data={getWorkoutCardDataGroups(figures)} testID="displayMetric" />
          </WorkoutCardBodyBottomRow>
        </WorkoutCardBody>
      </WorkoutCardContent>
      {zone && !props.hideFooter && !isSyncing ? (
        <WorkoutCardFooter>
          <DifficultyLevel workout={workout} />
        </WorkoutCardFooter>
      ) : null}
    </WorkoutCardWrapper>
  );
});

/**
 * Only group and solo rides replace the name. With another open type, or none, the item's own name
 * stays.
 */
function titleOf({ name }: BaseWorkoutCardViewModel, { openType }: WorkoutCardProps): string {
  if (openType === OpenType.GroupRide) return tStr('Group Ride');
  return openType === OpenType.SoloRide ? tStr('Solo Ride') : name;
}

/**
 * Chooses the line under the title, or undefined for no line. The order counts: a fitness test is
 * named as such whatever the open type is, and a plan's item shows no rating even when it has an
 * open type.
 */
function metaOf({ partialWorkout, isPlan }: BaseWorkoutCardViewModel, props: WorkoutCardProps): string | undefined {
  if (partialWorkout?.isTest) return tStr('Fitness Assessment');
  if (!props.openType || isPlan) return undefined;
  const rating = translateDifficultyRating(props.originalDayRating ?? ActivityDifficultyRating.None);
  // The operator is || and not ??, so that an empty translation also falls back to the name of the
  // workout's zone. A day rated EasyRide reads "Easy Ride" and needs no fallback.
  return rating || getProgressionNameFromId(partialWorkout?.progressionId);
}
