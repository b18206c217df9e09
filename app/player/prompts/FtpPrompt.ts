import { getTestIdPersonalRecordType } from '@app/core/training/workoutIds';
import { tStr } from '@app/core/translation/tStr';
import { makeAutoObservable } from 'mobx';
import type { ControllerServices } from '../controller/ControllerServices';
import type { WorkoutPlayerController } from '../controller/WorkoutPlayerController';
import { calculateFtpFromNonRampTest } from '../figures/testFtp';
import { WorkoutPlayerControlMessageType } from '../messages';

export interface TestResult {
  /** The FTP after the rider's answer, and before it. */
  readonly ftp: number;
  readonly originalFtp: number;
  readonly kg: number | null;
}

/** Offers the FTP that a test has yielded, and acts on the rider's answer. Observable. */
export class FtpPrompt {
  /** Set while the offer waits for its answer. */
  recommendedFtp: number | null = null;
  testResult: TestResult | null = null;

  constructor(
    private readonly ride: WorkoutPlayerController,
    private readonly services: Pick<ControllerServices, 'loggerFactory' | 'reviewService'>,
  ) {
    makeAutoObservable(this, {}, { deep: false });
  }

  get isShowingFtpPrompt(): boolean {
    return this.recommendedFtp !== null;
  }

  /** Offers nothing for a workout without test intervals. */
  offerResultOfTestIntervals(ftpMultiplier: number): void {
    const testIntervals = this.ride.intervals.filter(({ isTest }) => isTest);
    const { ftpRec, log } = calculateFtpFromNonRampTest(ftpMultiplier, testIntervals, this.ride.recordedTicks);
    if (log) this.services.loggerFactory.makeTaggedLogger('calculateFtpFromNonRampTest').logWithoutIndexing(log);
    if (ftpRec !== null) this.offer(ftpRec);
  }

  offer(recommendedFtp: number): void {
    this.recommendedFtp = recommendedFtp;
    this.displayFtpPrompt(recommendedFtp);
  }

  private displayFtpPrompt(suggestedFtp: number): void {
    const { ride } = this;
    ride.logger.logWithoutIndexing('displayFtpPrompt');
    ride.modal.close();
    // The prompt that led here has to close before the full-screen one opens.
    ride.onNextTurn(() =>
      ride.modal.revealNewFtp({
        currentFtp: ride.ftp,
        suggestedFtp,
        acceptNewFtp: () => void this.respondToFtpPrompt(true, suggestedFtp),
        rejectNewFtp: () => void this.respondToFtpPrompt(false, suggestedFtp),
      }),
    );
  }

  private async respondToFtpPrompt(accept: boolean, suggestedFtp: number): Promise<void> {
    const { logger, course, workoutId, member } = this.ride;
    logger.logWithoutIndexing(accept ? 'Update' : 'New FTP Keep Current');
    logger.logWithoutIndexing('User responded to FTP prompt', {
      accept,
      originalFtp: course?.basedOnFtp,
      suggestedFtp,
    });
    // The FTP is stored before anything else changes, so that after a failure the rider still has both choices.
    if (accept) {
      try {
        const source = getTestIdPersonalRecordType(workoutId);
        if (source === null) throw new Error('ftpSourceType lookup failed');
        await member.setMemberFtp(suggestedFtp, source);
      } catch (failure) {
        logger.logWithIndexing('Storing the new FTP failed.', failure);
        return this.askAgain(suggestedFtp);
      }
    }
    this.conclude(accept, suggestedFtp);
  }

  private askAgain(suggestedFtp: number): void {
    const again = () => this.displayFtpPrompt(suggestedFtp);
    this.ride.modal.ask({
      title: tStr('Unable to save FTP'),
      text: tStr('Your new FTP could not be saved. You can try again or keep your current FTP.'),
      primaryActionText: tStr('Okay'),
      primaryAction: again,
      onBack: again,
    });
  }

  private conclude(accept: boolean, recommendedFtp: number): void {
    const { ride } = this;
    const originalFtp = ride.ftp;
    const ftp = accept ? recommendedFtp : originalFtp;
    ride.ftp = ftp;
    this.testResult = { ftp, originalFtp, kg: ride.member.weightKg };
    this.recommendedFtp = null;
    ride.figures.rollingFtpSuggestionCalculator?.setFinalFtp(ftp);

    // A ramp test gets its record with the cool-down, and the answer is written into that record.
    if (ride.isRampTest) ride.rampTest.appendRampTestCooldown(ftp);
    ride.send({ type: WorkoutPlayerControlMessageType.FtpPromptResponse, accept, recommendedFtp });
    if (!ride.isRampTest) return;
    if (originalFtp > 0 && ftp > originalFtp) void this.services.reviewService.report({ type: 'ramp-test-successful' });
    ride.rampTest.offerCooldown();
  }
}
