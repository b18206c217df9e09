/*
 * Shows the wizard around one BlueprintViewModel that is made for the route's parameters. The
 * outer component deals with failure and loading, then passes the view model down through the
 * context. The inner one reads the steps from it and draws the stepper and the form at the current
 * index.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Loading } from '@app/components/feedback/Loading';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { Transitioner } from '@app/components/wizard/Transitioner';
import { WizardStepper } from '@app/components/wizard/WizardStepper';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { BLUEPRINT } from '@app/navigation/BackHandlerService';
import { useBackWhileFocused } from '@app/navigation/backHooks';
import { ROUTES } from '@app/navigation/routes';
import { useRouteParams } from '@app/navigation/useRouteParams';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { BlueprintContext, useBlueprint } from './BlueprintContext';
import { BlueprintViewModel } from './BlueprintViewModel';
import { EventsFormManager } from './steps/EventsForm';
import { ExperienceForm } from './steps/ExperienceForm';
import { OverviewForm } from './steps/OverviewForm';
import { PlanNameForm } from './steps/PlanNameForm';
import { ScheduleForm } from './steps/ScheduleForm';
import { StartDateForm } from './steps/StartDateForm';
import { TrainingLoadForm } from './steps/TrainingLoadForm';
import { VolumeForm } from './steps/VolumeForm';

/** Builds a custom plan in eight steps, or changes one. */
export function BlueprintView() {
  useSubscribeToLanguageChanges();
  const { viewModel, loading, error, retry } = useViewModel(BlueprintViewModel, useRouteParams(ROUTES.BLUEPRINT));
  // The hook stands above the early returns because React needs the same hooks in each render.
  // Hardware back therefore also reaches the view model from the failure and loading screens.
  useBackWhileFocused(BLUEPRINT, () => viewModel.handleHardwareBack());

  if (error) {
    const title = tStr('Your plan could not be loaded');
    return <FailureScreen title={title} failure={error} onRetry={retry} onClose={() => viewModel.leave()} />;
  }
  if (loading) return <Loading />;
  return (
    <BlueprintContext value={viewModel}>
      <Wizard />
    </BlueprintContext>
  );
}

/**
 * A component of its own, since useBlueprint needs the provider above it. As an observer it
 * renders again when the step or isSaving changes.
 */
const Wizard = observer(function Wizard() {
  const { steps, isSaving } = useBlueprint();
  useSendScreenViewEvent(steps.screenName);
  const stepTo = (index: number) => {
    // A press on the stepper does nothing during a save, so the rider stays on the step from which
    // the plan is sent.
    if (!isSaving) steps.stepTo(index);
  };
  // Transitioner is told a bare index, so the order of the forms has to match the order of the
  // steps.
  return (
    <View style={styles.screen}>
      <WizardStepper steps={steps.records} currentIndex={steps.currentStepIndex} onStepPress={stepTo} />
      <Transitioner view={steps.currentStepIndex}>
        <PlanNameForm />
        <TrainingLoadForm />
        <VolumeForm />
        <ExperienceForm />
        <StartDateForm />
        <EventsFormManager />
        <ScheduleForm />
        <OverviewForm />
      </Transitioner>
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.grey1 },
});
