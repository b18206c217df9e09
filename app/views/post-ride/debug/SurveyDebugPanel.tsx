/*
 * Gives access to every outcome of the survey and to the three completion screens without
 * finishing a ride in that way. The outcome buttons act on the real flow and its ride, while the
 * previews show sample data, with the ride's FTP and name and the member's watts per kilogram
 * mixed in for the levels screen. The checkboxes shape only that last preview, so they have to be
 * set before it is opened.
 */
import { Checkbox } from '@app/components/inputs/Checkbox';
import { DebugButton, DebugButtons } from '@app/components/modal/fullscreenBlocks';
import { WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { toSurveyWorkoutType } from '@app/core/training/surveyTypes';
import { useFitnessMetrics } from '@app/domain/member/fitnessMetrics';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SurveyCompleteCelebration } from '../completion/SurveyCompleteCelebration';
import { SurveyCompleteEducation } from '../completion/SurveyCompleteEducation';
import { SurveyCompleteInfo } from '../completion/SurveyCompleteInfo';
import type { SurveyFlow } from '../SurveyFlow';
import { PageButton, SurveyPage } from '../SurveyPage';
import { type DebugChoices, sampleInfo, seedData } from './debugSamples';

const OUTCOMES = [
  ['Super Pass', Outcome.SuperPass],
  ['Pass', Outcome.Pass],
  ['Struggle', Outcome.Struggle],
  ['Fail', Outcome.Fail],
  ['Cut Short', Outcome.CutShort],
] as const;

/**
 * Each second entry is a key of DebugChoices; `as const` keeps it a literal type, so that it can
 * index the choices. The last two have an effect only while the first is ticked, because
 * sampleInfo otherwise passes no detection check.
 */
const CHOICES = [
  ['Has Kestrel', 'hasFtpChange'],
  ['Show Countdown', 'showCountdown'],
  ['Show Not Enough Rides', 'showNotEnoughRides'],
] as const;

const NO_CHOICES: DebugChoices = { hasFtpChange: false, showCountdown: false, showNotEnoughRides: false };

/** Lets staff preview every screen of the survey. An answer that is given here is saved for the ride. */
export function SurveyDebugPanel({ flow }: { readonly flow: SurveyFlow }) {
  const { progressionId, ftp, workoutName } = flow.ride.controller;
  const { wattsPerKg } = useFitnessMetrics();
  const [choices, setChoices] = useState(NO_CHOICES);
  // Null shows the panel itself. Nothing sets it back to null, so a preview is left by closing the
  // whole flow.
  const [preview, setPreview] = useState<'celebration' | 'education' | 'debug-rungmarks' | null>(null);
  // No workout record is passed, so the shared card is drawn without its picture.
  if (preview === 'celebration') return <SurveyCompleteCelebration animationData={seedData} closeClick={flow.close} />;
  // Without advice, even an administrator sees only the plain message here.
  if (preview === 'education') return <SurveyCompleteEducation closeClick={flow.close} />;
  if (preview === 'debug-rungmarks') {
    return <SurveyCompleteInfo info={sampleInfo(choices, { ftp, workoutName, wattsPerKg }, flow.close)} />;
  }

  // The same outcome can lead to a different survey depending on the ride's zone. Where the pair
  // has no survey type the press does nothing. The promise is deliberately not awaited, as a press
  // handler has no use for its result.
  const ask = (outcome: Outcome) => {
    const type = toSurveyWorkoutType(progressionId, outcome);
    if (type !== null) void flow.survey.setSurveyOptionsByWorkoutType(type);
  };
  return (
    <SurveyPage footer={<PageButton text="Close" onPress={flow.close} />}>
      <DebugButtons>
        {OUTCOMES.map(([text, outcome]) => (
          <DebugButton key={text} text={text} onPress={() => ask(outcome)} />
        ))}
      </DebugButtons>
      <DebugButtons>
        <DebugButton text="💥 Celebration" onPress={() => setPreview('celebration')} />
        <DebugButton text="📚 Education" onPress={() => setPreview('education')} />
        <DebugButton text="📊 Rungmarks" onPress={() => setPreview('debug-rungmarks')} />
      </DebugButtons>
      <View style={styles.choices}>
        {CHOICES.map(([label, key]) => (
          <Checkbox
            key={key}
            label={label}
            isChecked={choices[key]}
            onChange={(isChecked) => setChoices({ ...choices, [key]: isChecked })}
          />
        ))}
      </View>
    </SurveyPage>
  );
}

const styles = StyleSheet.create({
  choices: { alignSelf: 'center', gap: 22, marginTop: 24 },
});
