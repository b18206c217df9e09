/*
 * Draws the detection workflow as one page at a time, chosen by the name of the view model's
 * current step. The outer component builds the view model from the request and holds what outlasts
 * a single page: the focus, the screen event and the close control. The inner component maps a
 * step to its page and wires the buttons to the view model, which answers by putting another step
 * in place, and that makes both observers render again. Helpers at the end turn failures and
 * results into text.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import Spinner from '@app/components/feedback/Spinner';
import { useLayer } from '@app/components/layers/useLayer';
import { CloseControl } from '@app/components/modal/BasicModal';
import { PrimaryButton, SecondaryButton } from '@app/components/modal/fullscreenBlocks';
import { safeArea } from '@app/components/theme/safeArea';
import { type CannotUseDetails, CannotUseKestrelReason, isBiometricsRefusal } from '@app/core/training/ftpDetection';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { KestrelRequest } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import { DobOrWeightFormView } from '@app/slots/settings';
import { getReplaceTestsMessages } from '@app/widgets/ftp-detection/replaceTestsMessages';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Detecting } from './Detecting';
import { DetectionCountdown, getCountdownTooltip } from './DetectionCountdown';
import { getPostWorkoutProgressTooltip, WorkoutProgress } from './detectionNotes';
import { type Accepted, KestrelWorkflowViewModel, type Step } from './KestrelWorkflowViewModel';
import { Reveal } from './Reveal';
import { StepPage } from './StepPage';

/**
 * The request is passed along beside the view model because the view model keeps its own copy
 * private, and some pages need the planned test from it.
 */
interface StepProps {
  readonly viewModel: KestrelWorkflowViewModel;
  readonly request: KestrelRequest;
}

export const KestrelWorkflowSteps = observer(function KestrelWorkflowSteps({ request }: Pick<StepProps, 'request'>) {
  const { viewModel } = useViewModel(KestrelWorkflowViewModel, request);
  // Reading the step here subscribes the observer to it. The name is also the key of the page
  // below, so a change of step mounts a new page instead of reusing the state of the last one.
  const { name } = viewModel.step;
  const page = useRef<View>(null);
  // The button that led to a step had the focus and is gone, so the page takes the focus.
  useLayer(page, true, name);
  // The detecting page is reported under its own name; the other steps share one, so moving
  // between them does not change the name that is passed.
  useSendScreenViewEvent(name === 'detecting' ? 'kestrel_detecting' : 'kestrel_detect_my_ftp');
  return (
    <View style={[styles.fill, safeArea('Top', 'Right', 'Bottom', 'Left')]}>
      <View ref={page} tabIndex={-1} aria-live="polite" style={[styles.fill, styles.page]}>
        <CurrentStep key={name} viewModel={viewModel} request={request} />
        <View style={styles.close}>
          <CloseControl hasText onPress={viewModel.close} />
        </View>
      </View>
    </View>
  );
});

/**
 * Maps a step to its page. Testing the name narrows the union, so a case can read just the data
 * that its step carries.
 */
const CurrentStep = observer(function CurrentStep({ viewModel, request }: StepProps) {
  const { step } = viewModel;
  switch (step.name) {
    case 'checking':
      return <StepPage picture={<Spinner />} text={tStr('Checking your training…')} />;
    case 'saving':
      return <StepPage picture={<Spinner />} text={tStr('Saving…')} />;
    // The step brings its own retry, so the page needs to know what failed for the wording but not
    // for the button.
    case 'failed':
      return (
        <StepPage
          icon="error"
          {...describeFailure(step.what)}
          buttons={<PrimaryButton text={tStr('Try Again')} onPress={step.retry} />}
        />
      );
    case 'cannotUse':
      return <CannotUse viewModel={viewModel} details={step.details} />;
    // Nothing is requested between this page and the next: the detection is already known, and the
    // same object is handed on when the page reports that it is done.
    case 'detecting':
      return <Detecting onDone={() => viewModel.reveal(step.detection)} />;
    // Accepting works from this step alone; the view model ignores the call at any other, which
    // covers a second press while the first is being saved.
    case 'reveal':
      return (
        <Reveal
          request={request}
          detection={step.detection}
          currentFtp={viewModel.currentFtp}
          onAccept={() => void viewModel.accept(step.detection)}
          onKeep={() => viewModel.keep(step.detection)}
        />
      );
    // The label tests the same list as goOn does, so "Next" leads to the further tests and
    // "Finish" closes the workflow.
    case 'accepted':
      return (
        <StepPage
          icon="checkmark-thick"
          iconColor="green1"
          title={tStr({ id: 'Your FTP Is Now {ftp}', values: { ftp: step.ftp } })}
          text={describeAccepted(step, request)}
          buttons={
            <PrimaryButton
              text={step.further.length > 0 ? tStr('Next') : tStr('Finish')}
              onPress={() => viewModel.goOn(step)}
            />
          }
        />
      );
    // Declining just closes the workflow. The FTP was saved before this step, so nothing has to be
    // undone.
    case 'furtherTests': {
      const messages = getReplaceTestsMessages();
      return (
        <StepPage
          icon="calendar"
          title={messages.title}
          text={messages.subTitle}
          buttons={
            <>
              <PrimaryButton text={messages.gotItText} onPress={() => void viewModel.replaceTests(step.tests)} />
              <SecondaryButton text={messages.noThanksText} onPress={viewModel.close} />
            </>
          }
        />
      );
    }
  }
});

/**
 * Picks the page for a refusal. Biometrics come first, as the rider can mend those on the spot
 * with a form; then too few workouts, with a progress display; the remaining reasons share the
 * countdown page and differ in the title.
 */
const CannotUse = observer(function CannotUse(
  props: Pick<StepProps, 'viewModel'> & { readonly details: CannotUseDetails },
) {
  const { viewModel, details } = props;
  // Once the form is saved the check runs again, which leaves this page through "checking" and may
  // end in a detection or in another refusal.
  if (isBiometricsRefusal(details)) return <DobOrWeightFormView onUpdated={() => void viewModel.check()} />;

  // The additional data may be absent. The counts then fall back to 0, and without a date the
  // countdown below is left out.
  const { nextKestrelAvailability, currentCount = 0, requiredCount = 0 } = details.additionalData ?? {};
  const buttons = <PrimaryButton text={tStr('Got It!')} onPress={viewModel.close} />;
  if (details.reason === CannotUseKestrelReason.InsufficientData) {
    return (
      <StepPage
        icon="bicycle-indoor"
        title={tStr('Kestrel Detection Needs You to Complete a Few Workouts.')}
        text={getPostWorkoutProgressTooltip(currentCount, requiredCount)}
        buttons={buttons}
      >
        <WorkoutProgress currentCount={currentCount} requiredCount={requiredCount} />
      </StepPage>
    );
  }
  // The FTP in the title is the one read when the workflow began. It still holds here, since a
  // refusal comes before anything is saved.
  const title =
    details.reason === CannotUseKestrelReason.FtpChangedTooRecently
      ? tStr({ id: 'Your FTP of {ftp} Is Still Up to Date', values: { ftp: viewModel.currentFtp } })
      : tStr("You've Had a Detection Recently");
  return (
    <StepPage icon="timer" title={title} text={getCountdownTooltip()} buttons={buttons}>
      {nextKestrelAvailability && <DetectionCountdown nextKestrelAvailability={nextKestrelAvailability} />}
    </StepPage>
  );
});

function describeFailure(what: Extract<Step, { name: 'failed' }>['what']) {
  switch (what) {
    case 'offline':
      return { title: tStr('Kestrel Detection Needs a Connection'), text: tStr('Check your network, then try again.') };
    case 'check':
      return { title: tStr('Your FTP Could Not Be Detected'), text: tStr('Something went wrong, please try again.') };
    case 'save':
      return { title: tStr('Your New FTP Could Not Be Saved'), text: tStr('Something went wrong, please try again.') };
    // This text can promise that the FTP is saved, because the further tests are reached only from
    // the accepted step.
    case 'tests':
      return {
        title: tStr('Your Tests Could Not Be Replaced'),
        text: tStr('Your new FTP is saved. Check your network, then try again.'),
      };
  }
}

/**
 * Adds to the general sentence what became of the planned test. With "Ramp Test" and a null
 * workout name, it says that the Ramp Test could not be replaced and is still on the calendar.
 */
function describeAccepted({ workoutName }: Accepted, { test }: KestrelRequest): string {
  const lead = tStr('Your workouts use it from now on.');
  // Without a planned activity there was nothing to replace, so a null workout name must not be
  // reported as a failure.
  if (!test?.activityId) return lead;
  // The fallback uses || so that an empty name is covered too. For null it has no effect on the
  // text, as the sentence chosen then does not mention the workout.
  const values = { testName: test.name, workoutName: workoutName || tStr('a workout') };
  const outcome =
    workoutName === null
      ? tStr({ id: 'Your {testName} could not be replaced, and is still on your calendar.', values })
      : tStr({ id: 'We have replaced your {testName} with {workoutName}.', values });
  return `${lead} ${outcome}`;
}

/**
 * The page view receives the focus from code through its tabIndex of -1, and its outline is given
 * no width so that no frame is drawn around the whole page.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  // A banner lies over the top edge of the modal.
  close: { position: 'absolute', top: 32, left: 0, right: 0 },
  page: { outlineWidth: 0 },
});
