/*
 * Shows the content of one onboarding step: its title, an explanation, and either a picker or the
 * list of symptoms. Which of the two appears depends on whether QUESTIONS has an entry for the
 * step. The parent owns the answers; a pick is reported through onAnswer, and leaving that out
 * turns the same content into a smaller, disabled version for the overview.
 */
import { Checkbox } from '@app/components/inputs/Checkbox';
import { PickerField } from '@app/components/picker/PickerField';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { messageId, textOf, tStr } from '@app/core/translation/tStr';
import type { Symptom } from '@app/data/tables/storedRecords';
import { formatSymptomOptions, symptomName } from '@app/domain/cycle/symptoms';
import { lowerCaseKeysToEntity, symptomOptions } from '@app/domain/member/symptomOptions';
import { StyleSheet, View } from 'react-native';
import { SymptomGroups } from '../SymptomGroups';
import { type Answers, type MctView, QUESTIONS, STEP_TITLES } from './steps';

/**
 * Built once when the module loads, as the symptom options are fixed data and don't depend on
 * props.
 */
const OPTIONS = formatSymptomOptions(symptomOptions.map(lowerCaseKeysToEntity));
/**
 * Holds message ids, not texts. textOf turns them into text at render, so the options follow a
 * change of language.
 */
const ANSWERS = [messageId('Placeholder 1'), messageId('Placeholder 2'), messageId('Placeholder 3')];

/**
 * Changes the first letter only and leaves an empty text empty. Symptoms applies it to each word
 * of a subcategory, so "mood changes" would become "Mood Changes", but only once to a symptom's
 * name, giving "Mood changes".
 */
const capitalised = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

function Symptoms({ isDisabled }: { readonly isDisabled: boolean }) {
  // Shared by the subcategory boxes and the symptom boxes, so both are disabled together in the
  // overview.
  const box = { disabled: isDisabled, labelSize: 'small' } as const;
  const renderSubcategory = (name: string, symptoms: readonly Symptom[]) => (
    <View>
      <Checkbox {...box} label={name.split(' ').map(capitalised).join(' ')} style={styles.subcategory} />
      <View style={styles.symptoms}>
        {symptoms.map((symptom) => (
          <Checkbox key={symptom.id} {...box} label={capitalised(symptomName(symptom))} style={styles.symptom} />
        ))}
      </View>
    </View>
  );
  return <SymptomGroups options={OPTIONS} backgroundColor="grey1" renderSubcategory={renderSubcategory} />;
}

export interface StepContentProps {
  readonly step: MctView;
  readonly answers: Answers;
  /** Without it, the step is only shown. */
  readonly onAnswer?: (answer: Answers) => void;
}

/** One of the steps before the overview. */
export function StepContent({ step, answers, onAnswer }: StepContentProps) {
  useSubscribeToLanguageChanges();
  // The step's number is the index into QUESTIONS. A step past the end of the list gives
  // undefined, and that is what selects the symptoms below.
  const question = QUESTIONS.at(step);
  // Option values start at 1, so picking "Placeholder 2" in the step for periodType reports {
  // periodType: 2 }. The key comes from the question, which lets one picker serve all the
  // questions; the parent merges the object into its answers.
  return (
    <View style={styles.step}>
      <Heading level={onAnswer ? '5' : '7'} text={textOf(STEP_TITLES[step])} />
      <BodyText
        level="small"
        color="grey9"
        text={tStr(
          'Whether or not you have a period, and whether or not it adheres to a predictable schedule, logging hormone-related experiences can help you learn how monthly hormone fluctuations affect your training.',
        )}
      />
      {question ? (
        <PickerField
          title={textOf(question.title)}
          placeholder={textOf(question.placeholder)}
          options={ANSWERS.map((text, index) => ({ value: index + 1, label: textOf(text) }))}
          value={answers[question.name]}
          isDisabled={!onAnswer}
          onChange={(value) => onAnswer?.({ [question.name]: value })}
        />
      ) : (
        <Symptoms isDisabled={!onAnswer} />
      )}
    </View>
  );
}

/**
 * Half the width for each symptom puts two in a row, and the padding on the right keeps a long
 * label off its neighbour.
 */
const styles = StyleSheet.create({
  step: { gap: 16 },
  subcategory: { minHeight: 44, borderBottomWidth: 1, borderBottomColor: colors.grey5 },
  symptoms: { flexDirection: 'row', flexWrap: 'wrap' },
  symptom: { width: '50%', minHeight: 44, paddingRight: 8 },
});
