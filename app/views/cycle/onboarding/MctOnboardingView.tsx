/*
 * Leads the rider through the steps of the cycle tracking introduction, from the first question to
 * an overview of the answers. One progress state holds the current step, the furthest one and the
 * answers. The step bar and the Back and Next buttons all change steps through moveTo, which may
 * refuse. Answers flow from StepContent into that state and come back to the steps and the
 * overview as props.
 */
import Button from '@app/components/buttons/Button';
import { useFirstPress } from '@app/components/buttons/useFirstPress';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { Transitioner } from '@app/components/wizard/Transitioner';
import { WizardStepper } from '@app/components/wizard/WizardStepper';
import { useContainer } from '@app/core/container/useContainer';
import { textOf, tStr } from '@app/core/translation/tStr';
import { NavigationService } from '@app/navigation/NavigationService';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { StepContent } from './StepContent';
import { type Answers, isCompleted, MctView, moveTo, type Progress, STEP_TITLES } from './steps';

/**
 * The order must match the numbers of MctView: the buttons go to step - 1 and step + 1, and the
 * current view is passed to the step bar as an index.
 */
const ASKING_STEPS = [MctView.Period, MctView.Tracking, MctView.BirthControl, MctView.Symptoms];
const STEPS = [...ASKING_STEPS, MctView.Overview];

/** Introduces cycle tracking in five steps. The answers are not stored. */
export function MctOnboardingView() {
  useSubscribeToLanguageChanges();
  // View, furthest step and answers share one state because moveTo needs all three to decide
  // whether a step may be shown.
  const [progress, setProgress] = useState<Progress>({ view: MctView.Period, furthest: MctView.Period, answers: {} });
  const navigation = useContainer(NavigationService);
  // Only the first press goes back, so a double tap can't leave two screens.
  const complete = useFirstPress(() => navigation.goBack());
  const { view, answers } = progress;
  const show = (step: MctView) => setProgress((last) => moveTo(last, step));
  // Merges the new answer into the earlier ones: with periodType 2 given, a trackingType of 1
  // leaves both in place. Updating from the last state keeps answers that were set just before.
  const answer = (given: Answers) => setProgress((last) => ({ ...last, answers: { ...last.answers, ...given } }));

  // Built for each step, not just the current one, so the buttons are judged by the page's own
  // step rather than by view. The overview passes no onAnswer, which makes the repeated steps
  // read-only.
  const page = (step: MctView) => (
    <ScrollView key={step} contentContainerStyle={styles.page}>
      {step === MctView.Overview ? (
        <>
          <Heading level="5" text={tStr('Overview')} />
          {ASKING_STEPS.map((asked) => (
            <StepContent key={asked} step={asked} answers={answers} />
          ))}
        </>
      ) : (
        <StepContent step={step} answers={answers} onAnswer={answer} />
      )}
      <View style={styles.actions}>
        <Button size="small" text={tStr('Back')} isDisabled={step === MctView.Period} onPress={() => show(step - 1)} />
        {step === MctView.Overview ? (
          <Button size="small" type="primary" text={tStr('Complete (verb)')} onPress={complete} />
        ) : (
          <Button
            size="small"
            type="primary"
            text={tStr('Next')}
            isDisabled={!isCompleted(progress, step)}
            onPress={() => show(step + 1)}
          />
        )}
      </View>
    </ScrollView>
  );
  // A press in the step bar goes through show as well, so a step that can't be reached yet leaves
  // the view where it is.
  return (
    <View style={styles.screen}>
      <WizardStepper
        steps={STEPS.map((step) => ({ title: textOf(STEP_TITLES[step]), isCompleted: isCompleted(progress, step) }))}
        currentIndex={view}
        onStepPress={show}
      />
      <Transitioner view={view}>{STEPS.map(page)}</Transitioner>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.grey1 },
  page: { width: '100%', maxWidth: 640, alignSelf: 'center', padding: 24, gap: 32 },
  actions: { flexDirection: 'row', justifyContent: 'space-between' },
});
