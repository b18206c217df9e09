/*
 * Shows the body of the missed-survey prompt: a sentence asking for the survey, the name of the
 * ride or its workout, and the time it started. The kind returned by kindOfRide picks both the
 * sentence and the name, so a change of isUnassociatedWorkout alone can reword the message.
 */
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { tStr } from '@app/core/translation/tStr';
import type { MissedSurvey } from '@app/domain/surveys/surveyEndpoints';
import { observer } from 'mobx-react-lite';
import moment from 'moment-timezone';
import { StyleSheet, View } from 'react-native';
import { kindOfRide } from '../question/surveyHeadlines';

/**
 * The entries are functions so that tStr runs at each render and not once when the module loads.
 */
const MESSAGES = {
  indoor: () => tStr('Looks like you missed a survey for your recently completed activity.'),
  workout: () =>
    tStr(
      'To help us optimize your training, please let us know how difficult the Velantor workout felt during your ride.',
    ),
  race: () => tStr('To help us optimize your training, please complete the difficulty survey for your recent race.'),
  ride: () => tStr('To help us optimize your training, please complete the difficulty survey for your recent ride.'),
};

interface MissedSurveyMessageProps {
  readonly pendingSurvey: MissedSurvey;
  readonly isUnassociatedWorkout: boolean;
}

export const MissedSurveyMessage = observer(function MissedSurveyMessage(props: MissedSurveyMessageProps) {
  const { pendingSurvey, isUnassociatedWorkout } = props;
  const kind = kindOfRide(pendingSurvey, isUnassociatedWorkout);
  // A matched outdoor ride goes by its workout's name; an indoor ride, an unmatched one or one
  // whose match was denied goes by its own.
  const name = kind === 'workout' || kind === 'race' ? pendingSurvey.associatedWorkoutName : pendingSurvey.name;
  const { withLocale } = useDateFormatter();
  // The date is read as UTC and then moved to the device's zone: 23:30 UTC appears as 01:30 on the
  // next day in a zone two hours ahead.
  const start = moment.utc(pendingSurvey.date).local();
  const values = { workoutDate: withLocale(start, 'ddd, ll'), workoutTime: withLocale(start, 'LT') };
  return (
    <View>
      <BodyText text={MESSAGES[kind]()} style={[styles.centred, styles.message]} />
      <BodyText level="large" weight="bold" color="white" text={name ?? ''} style={styles.centred} />
      <BodyText color="grey10" text={tStr({ id: '{workoutDate} at {workoutTime}', values })} style={styles.centred} />
    </View>
  );
});

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  message: { marginBottom: 16 },
});
