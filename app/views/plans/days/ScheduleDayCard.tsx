/*
 * Draws one scheduled activity with its rating, its sport or ride type, a picture and its size. A
 * ride gets two pickers, for ride type and duration, and their choices leave through the
 * `RideChanges` callbacks, while runs and swims show plain text. The pickers take their current
 * values from `activity`, so the parent has to pass the changed activity back. `DurationPicker`
 * merges the current length into the lengths on offer, since the two need not overlap.
 */
import ActivityTypeIcon from '@app/components/icons/ActivityTypeIcon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerItem } from '@app/components/picker/PickerItem';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { ActivityType, OpenType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { durationAsTime } from '@app/core/units/clockTexts';
import {
  ActivityDifficultyRating,
  isExtendedDurationAvailable,
  translateDifficultyRating,
} from '@app/domain/plans/ActivityDifficultyRating';
import type { DurationRange, SchedulingActivity } from '@app/domain/plans/custom/SchedulingBlock';
import { asDurationOption, durationOptions, extraDurationOptions } from '@app/domain/plans/openRides';
import { OpenRidesPicker, SchedulePickerInput } from '@app/widgets/scheduling/OpenRidesPicker';
import { StyleSheet, View } from 'react-native';
import { SchedulingCardContainer, SchedulingCardData } from '../cards/cardPieces';
import { formatDistances, formatDurationRangeDisplay } from '../cards/cardTexts';
import { openTypeToRideType, reportRideType, type RideChanges } from '../cards/rideTypes';
import { WorkoutChartImage } from './WorkoutChartImage';

const [GREEN, ORANGE, RED] = ['#439F1F', '#ED8706', colors.red2];

/**
 * The `Record` type asks for a colour for each rating, so a new rating does not compile until it
 * is added here. An activity rated `None` shares the colour of the moderate ones.
 */
const RATING_COLORS: Record<ActivityDifficultyRating, string> = {
  Easy: GREEN,
  EasyRide: GREEN,
  None: ORANGE,
  Moderate: ORANGE,
  Endurance: ORANGE,
  Difficult: RED,
  HardIntervals: RED,
  HardRide: RED,
};

/**
 * The inherited callbacks are collected as `changes` in the component, which hands them to
 * `reportRideType` as a whole.
 */
export interface ScheduleDayCardProps extends RideChanges {
  readonly activity: SchedulingActivity;
  readonly isDragging: boolean;
}

/** The card of an activity for members who may plan open rides. */
export function ScheduleDayCard({ activity, isDragging, ...changes }: ScheduleDayCardProps) {
  useSubscribeToLanguageChanges();
  const { type, difficulty, isOutside, distance, duration } = activity;
  const [isRun, isSwim] = [type === ActivityType.Running, type === ActivityType.Swimming];
  // Whatever is neither a run nor a swim is given the pickers of a ride.
  const isRide = !isRun && !isSwim;
  // Runs and swims count as `None` whatever the activity holds, so an open type cannot alter their
  // rating text or icon.
  const openType = isRide ? activity.openType : OpenType.None;
  const isOpenRide = openType !== OpenType.None;
  // Serves two purposes: it adds the longer durations to the picker and selects the endurance
  // shape for the chart.
  const isEasy = isExtendedDurationAvailable(difficulty);
  return (
    <SchedulingCardContainer isDragging={isDragging}>
      <View style={styles.topRow}>
        <View style={styles.kind}>
          <BodyText
            level="micro"
            text={translateDifficultyRating(difficulty, isOpenRide)}
            style={{ color: RATING_COLORS[difficulty] }}
          />
          {isRide ? (
            <OpenRidesPicker
              isBlueprint
              isPrimary
              currentRideType={openTypeToRideType(openType, isOutside)}
              onSelectionChange={(rideType) => reportRideType(rideType, changes)}
            />
          ) : (
            <Heading level="8" text={isRun ? tStr('Run') : tStr('Swim')} />
          )}
        </View>
        <View style={styles.picture}>
          {isRide && !isOpenRide ? (
            <WorkoutChartImage variant={isOutside ? 'outside' : 'inside'} intervals={isEasy ? 'endurance' : 'hard'} />
          ) : (
            <ActivityTypeIcon activityType={type} openType={openType} size={24} color="grey15" />
          )}
        </View>
      </View>
      {isSwim && distance && <SchedulingCardData text={formatDistances(distance.min, distance.max)} />}
      {isRun && duration && <SchedulingCardData text={formatDurationRangeDisplay(duration)} />}
      {isRide && (
        <DurationPicker
          planned={duration}
          chosen={activity.preferredDuration}
          mayBeLong={isEasy}
          onChange={changes.onPreferredDurationChange}
        />
      )}
    </SchedulingCardContainer>
  );
}

/** The value of the lengths that the plan itself has. */
const AS_PLANNED = 0;

/** "01:45:00 - 02:30:00", or one length where the rides do not differ. */
const rangeText = ({ min, max }: DurationRange) => [...new Set([min, max].map(durationAsTime))].join(' - ');

interface DurationPickerProps {
  /**
   * Without a range, the entry for the plan's own length has an empty label.
   */
  readonly planned?: DurationRange;
  /** In minutes. */
  readonly chosen: number | null;
  /**
   * Adds `extraDurationOptions` to the usual choices.
   */
  readonly mayBeLong: boolean;
  /**
   * Not called when the current entry is picked again, so the plan's own length is never reported
   * as a choice of 0 minutes.
   */
  readonly onChange: (minutes: number) => void;
}

/**
 * With `chosen` at null, the current entry has the value 0 and the planned range as its label, and
 * it sorts ahead of any positive length. Once a length is chosen, that length is the current entry
 * and the planned one is no longer added.
 */
function DurationPicker({ planned, chosen, mayBeLong, onChange }: DurationPickerProps) {
  useSubscribeToLanguageChanges();
  const offered = mayBeLong ? [...durationOptions, ...extraDurationOptions] : durationOptions;
  // The plan's own lengths, or one chosen before the day became a hard one, must not leave the field empty.
  const current =
    chosen === null ? { value: AS_PLANNED, label: planned ? rangeText(planned) : '' } : asDurationOption(chosen);
  // The current value is taken out before it is added back below, so a length that is also on
  // offer appears once and the item keys stay unique.
  const others = offered.filter(({ value }) => value !== current.value);
  // Sorts a new array, which leaves the shared option lists as they are. The comparison is by
  // number, because the default sort would put 120 before 45.
  const options = [...others, current].sort((one, other) => one.value - other.value);
  return (
    <BasicPicker
      title={tStr('Change Duration')}
      testID="durationPicker"
      selectedValue={current.value}
      onSelectedValueChange={(value: number) => value !== current.value && onChange(value)}
      inputRenderer={({ selectedLabel }) => <SchedulePickerInput value={selectedLabel} />}
    >
      {options.map((option) => (
        <PickerItem key={option.value} {...option} />
      ))}
    </BasicPicker>
  );
}

/**
 * `picture` needs its fixed size: `WorkoutChartImage` is positioned absolutely and gives its
 * parent no size.
 */
const styles = StyleSheet.create({
  topRow: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  kind: { flex: 1 },
  picture: { width: 52, height: 34, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.black },
});
