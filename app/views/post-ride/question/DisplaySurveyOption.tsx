/*
 * Draws the question of a SurveyFlow: the headline, a list of options or a text field, and a
 * footer with the buttons that apply. Presses go to the flow's survey, which holds the choice and
 * the listed options, while submitting and skipping go to the flow itself. A running screen reader
 * changes both how an answer is submitted and which buttons appear.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import type { SurveyOption } from '@app/domain/surveys/SurveyOptionService';
import { SURVEY } from '@app/navigation/BackHandlerService';
import { useBackWhileOpen } from '@app/navigation/backHooks';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import type { SurveyFlow } from '../SurveyFlow';
import { PageButton, SurveyPage } from '../SurveyPage';
import { SurveyHeadline } from './SurveyHeadline';
import { OtherInputOption, SurveyOptionList, useSurveyHeadlines } from './surveyInputs';

/** The question after a ride. With a screen reader, choosing an answer also submits it. */
export const DisplaySurveyOption = observer(function DisplaySurveyOption({ flow }: { readonly flow: SurveyFlow }) {
  const { survey } = flow;
  const { isScreenReaderEnabled } = useContainer(AccessibilityService);
  const [adaptsPlan] = useMemberSetting(MemberSettingKey.ShowAdaptPlan);
  // No missed survey is passed, so the headline is chosen as for an indoor ride.
  const { headline, subhead } = useSurveyHeadlines(survey, flow.ride.controller.rideGuid);

  // The back press and the Back button share one condition and one handler, so they stay in step.
  useBackWhileOpen(SURVEY, survey.showBackButton(), () => survey.handleBackPress());
  const press = (option: SurveyOption) => {
    // The press comes first because otherSelected is read after it and must reflect the new
    // choice. An option that leads to a text field or to further options is not submitted yet, as
    // the answer is still incomplete.
    survey.press(option);
    if (isScreenReaderEnabled && !survey.otherSelected && !survey.hasChildren(option)) void flow.submit();
  };
  const canGoBack = survey.showBackButton();
  // Skip gives way to Back, and it is withheld while the setting for adapting the plan is on.
  const canSkip = !canGoBack && !adaptsPlan;
  // With a screen reader, a typed answer still needs the button, because no press on an option
  // ends it.
  const canSubmit = !isScreenReaderEnabled || survey.otherSelected;
  // The footer is false, not an empty fragment, when no button applies: with a screen reader, on a
  // list without Back, while adaptsPlan is on.
  const footer = (canGoBack || canSkip || canSubmit) && (
    <>
      {canGoBack && <PageButton text={tStr('Back')} onPress={() => survey.handleBackPress()} />}
      {canSkip && <PageButton text={tStr('Skip')} onPress={() => void flow.skip()} />}
      {canSubmit && (
        <PageButton
          type="primary"
          text={tStr('Submit')}
          isDisabled={!survey.answer}
          onPress={() => void flow.submit()}
        />
      )}
    </>
  );
  const instruction = tStr({ id: '{headline}, swipe to select a response.', values: { headline } });
  return (
    // The key scrolls each new question to its top.
    <SurveyPage key={headline} footer={footer}>
      <SurveyHeadline
        text={headline}
        subhead={subhead}
        surveyOptions={survey.listedOptions}
        accessibilityLabel={survey.otherSelected ? undefined : instruction}
      />
      {flow.hasSaveFailed && (
        <BodyText
          role="alert"
          color="red3"
          text={tStr('Your answer could not be saved. Please try again.')}
          style={styles.failure}
        />
      )}
      {survey.otherSelected ? (
        <OtherInputOption question={survey} />
      ) : (
        <SurveyOptionList question={survey} label={headline} onPress={press} />
      )}
    </SurveyPage>
  );
});

const styles = StyleSheet.create({
  failure: { textAlign: 'center', marginBottom: 16 },
});
