/*
 * Draws one planned activity of a week as a card, with its difficulty and its length. The
 * activity's type picks the layout: runs and swims are display only, while a ride also lets the
 * rider change its place or type and, in some plans, its duration. The cards keep no state of
 * their own. A choice leaves through the callbacks of RideChanges, and shows once the parent
 * passes in a changed activity.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import Button from '@app/components/buttons/Button';
import type { GlyphName } from '@app/components/icons/unicodes';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { ActivityType, RideType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { Roles } from '@app/domain/member/Roles';
import { ActivityDifficultyRating } from '@app/domain/plans/ActivityDifficultyRating';
import type { SchedulingActivity } from '@app/domain/plans/custom/SchedulingBlock';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  SchedulingCardContainer,
  SchedulingCardData,
  SchedulingCardDataLabel,
  SchedulingCardDifficulty,
  SchedulingCardIcon,
} from './cardPieces';
import { formatDistances, formatDurationRangeDisplay } from './cardTexts';
import { PreferredDurationPicker, RideTypePicker } from './ridePickers';
import { openTypeToRideType, reportRideType, type RideChanges } from './rideTypes';

export interface ActivitySchedulingCardProps extends RideChanges {
  readonly activity: SchedulingActivity;
  readonly isDragging: boolean;
  /**
   * Where this is true, the rider may go back to the prescribed duration; otherwise the picker
   * lists it as the current one and disables it.
   */
  readonly isInBlueprint: boolean;
  /** The rides of a catalogue plan keep their durations. */
  readonly isAdhocPlan: boolean;
}

/**
 * Whatever is neither a ride nor a run is drawn as a swim, so a further activity type needs a
 * branch of its own here. The ride gets all the props because it reports changes; the other two
 * need just the activity's fields.
 */
export function ActivitySchedulingCard(props: ActivitySchedulingCardProps) {
  const { activity, isDragging } = props;
  return (
    <SchedulingCardContainer isDragging={isDragging}>
      {activity.type === ActivityType.Cycling ? (
        <CyclingSchedulingCard {...props} />
      ) : activity.type === ActivityType.Running ? (
        <RunningSchedulingCard {...activity} />
      ) : (
        <SwimmingSchedulingCard {...activity} />
      )}
    </SchedulingCardContainer>
  );
}

function CyclingSchedulingCard({ activity, isInBlueprint, isAdhocPlan, ...changes }: ActivitySchedulingCardProps) {
  useSubscribeToLanguageChanges();
  // Without the default, an activity that has no isOutside would match neither false nor true
  // below, and neither radio button would be checked.
  const { difficulty, duration, isOutside = false, openType } = activity;
  const prescribed = duration ? formatDurationRangeDisplay(duration) : '';
  const place = (outside: boolean) =>
    ({
      size: 'small',
      role: 'radio',
      'aria-checked': outside === isOutside,
      isActive: outside === isOutside,
      // This changes isOutside alone and leaves openType as it was, whereas a choice in
      // RideTypePicker reports both fields.
      onPress: () => changes.onIsOutsideChange(outside),
      style: styles.half,
    }) as const;
  // Members whom RequireRole lets through choose among four ride types, others between two
  // buttons. For the picker isOutside wins over openType: true gives VLOutdoor even beside a
  // GroupRide, and openType decides only when it is false. The durations above 2 hours are offered
  // for EasyRide and Endurance alone.
  return (
    <>
      <Summary icon="bicycle" difficulty={difficulty}>
        {isAdhocPlan ? (
          <Figure value={prescribed} label={tStr('Duration')} />
        ) : (
          <PreferredDurationPicker
            emptyLabel={prescribed}
            selectedDuration={activity.preferredDuration}
            onSelected={changes.onPreferredDurationChange}
            onClear={() => changes.onPreferredDurationChange(null)}
            showCurrent={!isInBlueprint}
            extendedDurations={
              difficulty === ActivityDifficultyRating.EasyRide || difficulty === ActivityDifficultyRating.Endurance
            }
          />
        )}
      </Summary>
      <RequireRole
        roles={Roles.BPOpenRide}
        fallback={
          <RadioGroup style={styles.places}>
            <Button text={tStr('Inside')} {...place(false)} />
            <Button text={tStr('Outside')} {...place(true)} />
          </RadioGroup>
        }
      >
        <RideTypePicker
          selectedType={isOutside ? RideType.VLOutdoor : openTypeToRideType(openType)}
          onSelected={(rideType) => reportRideType(rideType, changes)}
        />
      </RequireRole>
    </>
  );
}

function RunningSchedulingCard({ difficulty, duration }: SchedulingActivity) {
  useSubscribeToLanguageChanges();
  return (
    <Summary icon="run" difficulty={difficulty}>
      <Figure value={duration ? formatDurationRangeDisplay(duration) : ''} label={tStr('Duration')} />
    </Summary>
  );
}

/**
 * A distance of 800 to 1500 metres reads "0.8-1.5km". Without a distance, or with a minimum of 0,
 * the figure is blank and its label stays.
 */
function SwimmingSchedulingCard({ difficulty, distance }: SchedulingActivity) {
  useSubscribeToLanguageChanges();
  return (
    <Summary icon="swim" difficulty={difficulty}>
      <Figure value={distance ? formatDistances(distance.min, distance.max) : ''} label={tStr('Distance')} />
    </Summary>
  );
}

function Summary(props: { icon: GlyphName; difficulty: ActivityDifficultyRating; children: ReactNode }) {
  useSubscribeToLanguageChanges();
  return (
    <View style={styles.summary}>
      <SchedulingCardIcon name={props.icon} />
      <View style={styles.difficulty}>
        <SchedulingCardDifficulty difficulty={props.difficulty} />
        <SchedulingCardDataLabel text={tStr('Intensity')} />
      </View>
      {props.children}
    </View>
  );
}

function Figure({ value, label }: { value: string; label: string }) {
  return (
    <View style={styles.figure}>
      <SchedulingCardData text={value} />
      <SchedulingCardDataLabel text={label} />
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  difficulty: { minWidth: 64 },
  figure: { flexShrink: 1 },
  places: { flexDirection: 'row', gap: 8 },
  half: { flex: 1 },
});
