/*
 * Renders the date of the ride and, below it on a wrapping line, its difficulty rating and survey
 * outcome. OutcomeDetails settles on an outcome or null; SurveyOutcome turns it into text and, for
 * a recent ride, into a button that opens the survey through the view model's flag. With no
 * outcome a placeholder stands in while a sync runs, and without a sync the place stays empty.
 */
import { TouchTarget } from '@app/components/buttons/TouchTarget';
import { SkeletonContent } from '@app/components/feedback/SkeletonContent';
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { utcNow } from '@app/core/dates/DateTime';
import { WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import { WorkoutDetailsSubtitle, WorkoutDetailsSubtitleStatus } from '@app/widgets/details/detailsTexts';
import { DifficultyLevel } from '@app/widgets/levels/DifficultyLevel';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import type { RideSectionProps } from './CalendarCompletedWorkoutDetailsViewModel';
import { type Outcome, outcomeDisplay } from './outcomeDisplay';

/** An outside ride without a workout had no targets to miss. */
const UNSTRUCTURED: Outcome = { type: WorkoutRecordMlClassificationType.Pass, isCutShort: false };

/** When the ride was done, how hard it was for the rider then, and how it went. */
export const OutcomeDetails = observer(function OutcomeDetails({ ride, viewModel }: RideSectionProps) {
  const dates = useDateFormatter();
  // A stored classification wins. Without one, an outside ride with no workoutId counts as a pass,
  // and other rides have no known outcome.
  const known = ride.lazyClassification ?? (ride.isOutside && !ride.workoutId ? UNSTRUCTURED : null);
  const outcome = viewModel.isAwaitingAnswer ? null : known;
  // Difficulty needs power readings or a planned activity with a workout, and is left out for an
  // FTP test.
  const hasDifficulty = !ride.isFTPTest && (ride.hasPowerData || !!ride.matchedActivity?.workoutId);
  const rating = hasDifficulty && viewModel.activityProgression?.difficultyRating;
  const isSurveyed = !viewModel.isExcludedFromSurvey;
  // A tablet's narrow panel often breaks the line there.
  const hasSeparator = isSurveyed && outcome && !isTablet;
  return (
    <View style={styles.section}>
      <WorkoutDetailsSubtitle>
        <WorkoutDetailsSubtitleStatus status="completed" />
        {dates.withLocaleAndTz(ride.dateTime, 'lll (ddd)')}
      </WorkoutDetailsSubtitle>
      <View style={styles.line}>
        {rating ? (
          <DifficultyLevel difficultyRating={rating}>
            {hasSeparator && <BodyText aria-hidden text="•" level="micro" color="grey7" style={styles.dot} />}
          </DifficultyLevel>
        ) : null}
        {isSurveyed && outcome && <SurveyOutcome ride={ride} viewModel={viewModel} outcome={outcome} />}
        {isSurveyed && !outcome && viewModel.isAwaitingResults && (
          <SkeletonContent>
            <View style={styles.placeholder} />
          </SkeletonContent>
        )}
      </View>
    </View>
  );
});

const SurveyOutcome = observer(function SurveyOutcome(props: RideSectionProps & { readonly outcome: Outcome }) {
  const { ride, viewModel, outcome } = props;
  // The limit is the start of a day, not the exact hour. On 15 May at 10:00 it is 8 May at 00:00,
  // so a ride of 8 May at 06:00 can still be edited and one of 7 May at 23:59 cannot.
  const weekAgo = useDateFormatter().withTz(utcNow()).subtract(7, 'days').startOf('day');
  const isOld = ride.dateTime.isBefore(weekAgo);
  const text = outcomeDisplay(outcome, ride.lazySurveyResponse?.lazySurveyOption?.kind, isOld);
  // NotStarted stays plain text however recent the ride is, in line with canUpdateSurvey, which
  // rejects that type too.
  const isEditable = !isOld && outcome.type !== WorkoutRecordMlClassificationType.NotStarted;
  const line = (
    <WorkoutDetailsSubtitle>
      {'Survey: '}
      <WorkoutDetailsSubtitle text={text} testID={`${text.toLowerCase()}Subtitle`} style={isEditable && styles.link} />
    </WorkoutDetailsSubtitle>
  );
  if (!isEditable) return line;
  return (
    <TouchableOpacity role="button" activeOpacity={0.6} onPress={() => viewModel.setShowEditSurvey(true)}>
      <TouchTarget />
      {line}
    </TouchableOpacity>
  );
});

/**
 * On a phone the dot has a margin of 8 on either side; a tablet has no dot, and the column gap of
 * 16 takes over.
 */
const styles = StyleSheet.create({
  section: { paddingHorizontal: 24, paddingVertical: 12 },
  line: { flexDirection: 'row', flexWrap: 'wrap', columnGap: isTablet ? 16 : 0, alignItems: 'center' },
  dot: { marginHorizontal: 8 },
  placeholder: { width: 200, height: 18, marginVertical: 2 },
  link: { textDecorationLine: 'underline' },
});
