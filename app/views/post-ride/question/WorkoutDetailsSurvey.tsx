/*
 * Shows a ride's survey inside a side panel, for a missed survey as well as for a ride that brings
 * its own option stubs. The outer component creates the view model and decides between question,
 * spinner and failure; Question then draws the headline with the options or the text field. Both
 * work on the same view model, which also goes to renderFooter, so the panel's buttons act on the
 * choice made here.
 */
import { InlineFailure } from '@app/components/failures/loadFailures';
import Spinner from '@app/components/feedback/Spinner';
import { useLeaveQuestion } from '@app/components/forms/useLeaveQuestion';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { SurveyViewModel } from '@app/domain/surveys/SurveyViewModel';
import { SURVEY } from '@app/navigation/BackHandlerService';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import type { SurveySubject, WorkoutDetailsSurveyProps } from '@app/slots/rides';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SurveyHeadline } from './SurveyHeadline';
import { OtherInputOption, SurveyOptionList, useSurveyHeadlines } from './surveyInputs';

/** The survey in a ride's details. The footer is the panel's. */
export const WorkoutDetailsSurvey = observer(function WorkoutDetailsSurvey(props: WorkoutDetailsSurveyProps) {
  const { renderFooter, ...subject } = props;
  const { workoutRecord, missedSurvey, surveyOptionStubs } = subject;
  // The missed survey's options come first, and because of `??` even an empty list there wins over
  // the stubs.
  const stubs = missedSurvey?.surveyOptions ?? surveyOptionStubs;
  const { viewModel, loading, error, retry } = useViewModel(SurveyViewModel, workoutRecord, stubs, missedSurvey?.type);
  // Listed options are tested first, so a question already on show is not replaced by a spinner or
  // a failure. An empty list that is no longer loading counts as a failure and offers a retry. The
  // footer is rendered in all three cases.
  return (
    <>
      {viewModel.listedOptions.length > 0 ? (
        <Question {...subject} survey={viewModel} />
      ) : (
        <View style={styles.empty}>
          {viewModel.isLoadingOptions || (loading && !error) ? (
            <Spinner />
          ) : (
            <InlineFailure text={tStr('The survey could not be loaded.')} onRetry={retry} />
          )}
        </View>
      )}
      {renderFooter(viewModel)}
    </>
  );
});

const Question = observer(function Question(props: SurveySubject & { readonly survey: SurveyViewModel }) {
  const { survey, workoutRecord, missedSurvey, isUnassociatedWorkout } = props;
  // headlineOther is missing for some questions; the empty string then makes SurveyHeadline leave
  // out its heading above the text field.
  const { headline, subhead, headlineOther } = useSurveyHeadlines(
    survey,
    workoutRecord.id,
    missedSurvey,
    isUnassociatedWorkout,
  );
  useBackWhileOpen(SURVEY, survey.showBackButton(), () => survey.handleBackPress());
  // While the text field is open, these options still feed "Learn More".
  const options = survey.listedOptions;
  // A choice is made again in a moment, but not a text.
  useLeaveQuestion(
    tStr('Post Workout Survey'),
    survey.otherSelected && !!survey.tempOtherText && survey.didSurveyOptionsChange,
  );
  return (
    // The key scrolls each new question to its top.
    <ScrollView key={headline} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.survey}>
      {survey.otherSelected ? (
        <>
          <SurveyHeadline isSidePanel text={headlineOther ?? ''} surveyOptions={options} />
          <OtherInputOption question={survey} />
        </>
      ) : (
        <>
          <SurveyHeadline isSidePanel text={headline} subhead={subhead} surveyOptions={options} />
          <SurveyOptionList isSidePanel question={survey} label={headline} onPress={(option) => survey.press(option)} />
        </>
      )}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  survey: { padding: 24 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
