/*
 * Asks the questions of a ramp test through ride.modal and turns the answers into play, save or
 * discard. A pause during the test leads to handleRampTestEnd, which picks its prompt by
 * hasAppendedRampTestCooldown. Ending the main effort computes an FTP and hands it to ftpPrompt,
 * which, once the rider has answered, calls appendRampTestCooldown and then offerCooldown. From
 * then on the end prompt saves the ride instead of computing an FTP. Where ask gets a second
 * argument, pedalling answers the prompt as well as a button does.
 */
import { PlayerMode } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import { makeAutoObservable } from 'mobx';
import type { WorkoutPlayerController } from '../controller/WorkoutPlayerController';
import { calculateFtpFromRampTest, isEnoughDataForRampTestCalculation, isFtpValid } from '../figures/testFtp';
import { WorkoutPlayerControlMessageType } from '../messages';

/** Leads the rider through a ramp test: the intro, the end of the effort, and the cool-down. Observable. */
export class RampTestPrompts {
  hasDisplayedRampTestIntro = false;
  hasAppendedRampTestCooldown = false;

  constructor(private readonly ride: WorkoutPlayerController) {
    // autoBind lets this.resume be passed as a bare callback in the cool-down prompt; unbound, it
    // would lose its "this" when the modal calls it.
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
  }

  displayRampTestIntroIfNeeded(onCancel: () => void): void {
    const { ride } = this;
    this.log('displayRampTestIntroIfNeeded');
    if (!ride.isRampTest || ride.stage !== null || this.hasDisplayedRampTestIntro) return;
    if (ride.layout.navigationTarget !== null || !ride.behavior.permitRampTestIntro) return;
    // Set only after the checks above, so an intro held back by open navigation can still appear
    // at a later call.
    this.hasDisplayedRampTestIntro = true;
    const begin = () => {
      ride.noPowerWarning.close();
      ride.play(true);
    };
    ride.modal.ask(
      {
        title: tStr('Assess Your Fitness'),
        text: tStr(
          'The Ramp Test assesses your Functional Threshold Power (FTP) to set a baseline for your training. Follow the target power as closely as possible until you can’t sustain the effort, then stop pedaling to receive your FTP. Good luck!',
        ),
        primaryActionText: tStr('Begin Test'),
        primaryAction: begin,
        secondaryActionText: tStr('Cancel'),
        secondaryAction: onCancel,
        onBack: onCancel,
      },
      begin,
    );
  }

  /** Asks whether the phase that the test is in has ended. */
  handleRampTestEnd(): void {
    if (this.hasAppendedRampTestCooldown) this.displayRampTestEndCooldownPrompt();
    else this.displayRampTestEndMainEffortPrompt();
  }

  /**
   * Runs after either answer to the FTP prompt: with 260 suggested and 250 current, accepting
   * passes 260 and refusing passes 250.
   */
  appendRampTestCooldown(cooldownFtp: number): void {
    this.log(`Appending ramp test cooldown based on FTP ${cooldownFtp}`);
    this.ride.send({ type: WorkoutPlayerControlMessageType.CreateRampTestCooldown, cooldownFtp });
    this.hasAppendedRampTestCooldown = true;
  }

  /**
   * The request to create the cool-down has been sent before this prompt opens, so starting it
   * only means playing on. Back has no action of its own here: the prompt closes, and the ride is
   * neither played nor saved.
   */
  offerCooldown(): void {
    const { ride } = this;
    const start = () => {
      ride.layout.restoreMinimalMode();
      ride.play(true);
    };
    ride.modal.ask(
      {
        title: tStr("Let's Cooldown"),
        text: tStr(
          "Congrats on completing the Ramp Test! After an effort like that, it's recommended to spin out any fatigue by performing a short cooldown.",
        ),
        primaryActionText: tStr('Start Cooldown'),
        primaryAction: start,
        secondaryActionText: tStr('End Test'),
        secondaryAction: () => ride.save(),
      },
      start,
    );
  }

  private displayRampTestEndMainEffortPrompt(): void {
    this.log('displayRampTestEndMainEffortPrompt');
    const resume = () => {
      this.log('Finished Testing? modal Resume');
      this.resume();
    };
    this.ride.modal.ask(
      {
        title: tStr('Finished Testing?'),
        text: tStr(
          'If you\'ve reached your limit and are ready to complete the test, simply click "End Test" below and your new FTP will be calculated.',
        ),
        primaryActionText: tStr('End Test'),
        primaryAction: () => {
          this.log('Finished Testing? modal End Test');
          // Minimal mode gives way before the result is shown; starting the cool-down restores it.
          this.ride.layout.suspendMinimalMode();
          this.endRampTestMainEffort();
        },
        secondaryActionText: tStr('Resume'),
        secondaryAction: resume,
      },
      resume,
    );
  }

  private displayRampTestEndCooldownPrompt(): void {
    this.log('displayRampTestEndCooldownPrompt');
    this.ride.modal.ask(
      {
        title: tStr('Finished Cooling Down?'),
        text: tStr('Feel accomplished at the work you put in today. You are on the path to getting faster!'),
        primaryActionText: tStr('End Cooldown'),
        primaryAction: () => this.ride.save(),
        secondaryActionText: tStr('Resume'),
        secondaryAction: this.resume,
      },
      this.resume,
    );
  }

  private endRampTestMainEffort(): void {
    const { recordedTicks, ftpPrompt, modal } = this.ride;
    this.log('endRampTestMainEffort');
    // Too few ticks and an invalid FTP both fall through to the question below; only a valid FTP
    // returns early.
    if (isEnoughDataForRampTestCalculation(recordedTicks)) {
      const ftp = calculateFtpFromRampTest(recordedTicks);
      if (isFtpValid(ftp)) return ftpPrompt.offer(ftp);
      this.log(`Ignoring ramp test calculated FTP because it is invalid. Calculated FTP: ${String(ftp)}`);
    } else {
      this.log('Not enough data to calculate ramp test FTP');
    }
    // No pedal answer is passed, so turning the pedals does not choose between continuing and
    // discarding.
    modal.ask({
      title: tStr('Unable to calculate FTP'),
      text: tStr('We were unable to calculate a valid FTP. Would you like to continue the test or discard?'),
      primaryActionText: tStr('Continue'),
      primaryAction: () => this.respondToNotEnoughDataForRampTestFtpPrompt('continue'),
      secondaryActionText: tStr('Discard'),
      secondaryAction: () => this.respondToNotEnoughDataForRampTestFtpPrompt('discard'),
    });
  }

  private respondToNotEnoughDataForRampTestFtpPrompt(answer: 'continue' | 'discard'): void {
    const { ride } = this;
    this.log(`respondToNotEnoughDataForRampTestFtpPrompt: ${answer}`);
    if (answer === 'continue') return this.resume();
    ride.behavior.onDiscardingIncompleteRampTest();
    ride.discard();
    ride.layout.toggleMinimalMode(PlayerMode.Normal);
    // isClosing is set when a request to close the application has led to the end of the test, and
    // discarding carries that request out.
    if (ride.ending.isClosing) ride.ending.closeApp();
  }

  private resume(): void {
    // Playing on withdraws a pending request to close. If isClosing stayed true, a later discard
    // of the same test would close the application.
    this.ride.ending.cancelClosing();
    this.ride.play(true);
  }

  private log(message: string): void {
    this.ride.logger.logWithoutIndexing(message);
  }
}
