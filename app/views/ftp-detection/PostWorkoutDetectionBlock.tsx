/*
 * Shows after a ride what the detection check has found and leads the rider onwards. The result
 * and the stored delay are first reduced to a few flags, and these decide which notes, countdowns
 * and buttons appear. A detection starts from the offer or, when it is forced, from the main
 * button; both hand it to the orchestrator together with onNext. In the other cases the main
 * button calls onNext itself. Postponing changes the flags, so the offer gives way to a reminder
 * and a "Finish" button.
 */
import { PrimaryButton } from '@app/components/modal/fullscreenBlocks';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import {
  CannotUseKestrelReason,
  hasInvalidBiometrics,
  isForcedDetection,
  PostWorkoutFtpDetectionAvailableReason as Available,
  PostWorkoutFtpDetectionUnavailableReason as Unavailable,
} from '@app/core/training/ftpDetection';
import { tStr } from '@app/core/translation/tStr';
import { KestrelWorkflowOrchestrator } from '@app/domain/ftp-detection/KestrelWorkflowOrchestrator';
import type { PostWorkoutDetectionBlockProps } from '@app/slots/ftpDetection';
import { KestrelDelayOption, useKestrelDelay } from '@app/widgets/ftp-detection/kestrelDelay';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DetectionAvailable } from './DetectionAvailable';
import { DetectionCountdown, getCountdownTooltip, useCountdownM } from './DetectionCountdown';
import { getPostWorkoutProgressTooltip, Note, WorkoutProgress } from './detectionNotes';

export const PostWorkoutDetectionBlock = observer(function PostWorkoutDetectionBlock(
  props: PostWorkoutDetectionBlockProps,
) {
  const { check, projectedLevels, onNext } = props;
  const orchestrator = useContainer(KestrelWorkflowOrchestrator);
  const { kestrelDelay, shouldShowKestrelDelayPrompt: hasDelayPassed, clearDelay } = useKestrelDelay();
  // Held in state because this choice has no date to store. It lasts as long as the block is
  // mounted.
  const [isAfterNextWorkout, setDelayAfterNextWorkout] = useState(false);

  // The outer object may come without a detection inside, and that counts as nothing found.
  const found = check?.detection?.detection ? check.detection : null;
  const isSpecialtyTime = found?.reason === Available.SpecialtyPhaseItWasTime;
  const isInSpecialtyPhase = isSpecialtyTime || check?.detectionUnavailableReason === Unavailable.InSpecialtyPhase;
  const isForced = isForcedDetection(found?.reason);
  // A forced detection is not a choice, and in the specialty phase none is suggested, so neither
  // gets the offer or the reminder countdown.
  const mayOffer = !isSpecialtyTime && !isForced;
  // Stays true for a stored delay that has run out, until it is cleared. A returning offer
  // therefore has "Finish" above it, whereas a first offer has no main button.
  const isDelayed = kestrelDelay !== null || isAfterNextWorkout;
  // With a delay until midnight and the time now 15:00 that day, the delay has passed and the
  // offer is back. Choosing "after the next workout" hides it again at once.
  const isOffered = found !== null && mayOffer && (!kestrelDelay || hasDelayPassed) && !isAfterNextWorkout;
  // The counts default to 0 and the date stays undefined when the check has no additional data,
  // which also hides the countdown.
  const { nextKestrelAvailability, currentCount = 0, requiredCount = 0 } = check?.details?.additionalData ?? {};

  // Passes onNext on instead of calling it, so the rider is led onwards when the workflow ends.
  // The delay is cleared because the detection that it postponed has now been taken up.
  const startDetection = () => {
    if (found) orchestrator.initPostWorkoutKestrelWorkflow(found, projectedLevels, onNext);
    clearDelay();
  };
  // The main button wraps onNext in an arrow function, which keeps the press event from reaching
  // it as an argument.
  return (
    <View style={styles.block}>
      {isInSpecialtyPhase && <SpecialtyPhaseKestrelInfo />}
      {(!isOffered || isDelayed) && (
        <PrimaryButton
          text={isDelayed ? tStr('Finish') : tStr('Next')}
          onPress={isForced ? startDetection : () => onNext()}
        />
      )}
      {nextKestrelAvailability && !isInSpecialtyPhase && (
        <DetectionCountdown nextKestrelAvailability={nextKestrelAvailability} tooltipText={getCountdownTooltip()} />
      )}
      {isAfterNextWorkout && (
        <Note text={tStr('Kestrel Detection is available. We will remind you after your next workout.')} />
      )}
      {kestrelDelay && mayOffer && !hasDelayPassed && <KestrelDelayCountdown until={kestrelDelay} />}
      {check?.details?.reason === CannotUseKestrelReason.InsufficientData && (
        <WorkoutProgress
          currentCount={currentCount}
          requiredCount={requiredCount}
          tooltipText={getPostWorkoutProgressTooltip(currentCount, requiredCount)}
        />
      )}
      {hasInvalidBiometrics(check) && (
        <Note
          text={tStr(
            'Kestrel Detection needs your weight and date of birth for accurate results. Please verify this information on the next step.',
          )}
        />
      )}
      {isOffered && (
        <DetectionAvailable
          isWide={isTablet}
          onShowFtp={startDetection}
          onDelay={(option) => setDelayAfterNextWorkout(option === KestrelDelayOption.NextWorkout)}
        />
      )}
    </View>
  );
});

const KestrelDelayCountdown = observer(function KestrelDelayCountdown({ until }: { readonly until: DateTime }) {
  // The countdown rounds days down, so one is added to count the day that has begun: 6 days and 9
  // hours show as 7, and 9 hours as 1, which reads "tomorrow".
  const displayDays = useCountdownM(until).days + 1;
  const when =
    displayDays === 1
      ? tStr('We will remind you tomorrow.')
      : tStr({ id: 'We will remind you in {displayDays} days.', values: { displayDays } });
  return <Note text={`${tStr('Kestrel Detection is available.')} ${when}`} />;
});

/**
 * Takes the place of the countdown: the block leaves that out during this phase even if the check
 * names a date.
 */
const SpecialtyPhaseKestrelInfo = observer(function SpecialtyPhaseKestrelInfo() {
  return (
    <Note
      weight="semibold"
      color="white"
      text={tStr("Tidewise guides you to peak fitness in the Specialty Phase and won't use Kestrel Detection.")}
      tooltipText={tStr(
        "We don't recommend updating your FTP in the Specialty Phase so we can fine-tune your fitness for your main goal. If you want to use Kestrel Detection, you can find it in the Account section.",
      )}
    />
  );
});

const styles = StyleSheet.create({
  block: { alignSelf: 'stretch', alignItems: 'center', gap: 16 },
});
