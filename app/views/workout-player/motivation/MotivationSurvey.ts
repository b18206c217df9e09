import { Roles } from '@app/domain/member/Roles';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { motivationSettingKey } from '@app/player/recording/RideRecords';
import { isKeyboardInUse } from '@platform/touch/secondPress';
import { makeAutoObservable, reaction, when } from 'mobx';
import { interval, type Subscription, timer } from 'rxjs';
import type { WorkoutPlayerViewModel } from '../model/WorkoutPlayerViewModel';

export enum MotivationSurveyResponse {
  Dismissed = 0,
  NoMotivation = 1,
  LowMotivation = 2,
  SomeMotivation = 3,
  HeightenedMotivation = 4,
  HighMotivation = 5,
}

const AUTO_CLOSE_SECONDS = 15;
/** The survey stays open for this long after the count has reached zero, so that the rider sees the zero. */
const LINGER_MS = 200;
const CONFIRMATION_MS = 3000;

/** Asks before a ride how motivated the rider is. The answer goes to the web service with the ride. Observable. */
export class MotivationSurvey {
  step: 'asking' | 'storing' | 'confirming' | 'closed' = 'asking';
  /** Null while the question waits: without a touch, it takes longer to reach and to answer. */
  secondsLeft: number | null = AUTO_CLOSE_SECONDS;

  private countdown: Subscription | undefined;

  constructor(private readonly player: WorkoutPlayerViewModel) {
    makeAutoObservable(this, {}, { deep: false });
    // The count also runs where the question cannot be seen, and such a ride is recorded as dismissed.
    const isCounting = () => this.showMotivationSurvey && player.hasStartedAtLeastOnce && this.step === 'asking';
    player.disposers.add(reaction(isCounting, (counts) => this.setCounting(counts), { fireImmediately: true }));
    player.disposers.add(() => this.setCounting(false));
  }

  get showMotivationSurvey(): boolean {
    const { isFTPTest, isResumedRide, isWorkoutEndedByAnyMeans } = this.player.controller;
    if (isFTPTest || isResumedRide || isWorkoutEndedByAnyMeans) return false;
    return this.player.services.settings.value(MemberSettingKey.ShowMotivationSurvey);
  }

  get isMotivationVisible(): boolean {
    const { isPortrait, services, tour } = this.player;
    const hasMotivationSurveyRole = services.members.roles.has(Roles.MotivationSurvey);
    return (
      this.showMotivationSurvey && hasMotivationSurveyRole && isPortrait && !tour.isActive && this.step !== 'closed'
    );
  }

  /** The question stays up when the answer cannot be stored. */
  async answer(response: MotivationSurveyResponse): Promise<void> {
    if (this.step !== 'asking') return;
    this.moveTo('storing');
    if (!(await this.updateMotivation(response))) return this.moveTo('asking');
    this.moveTo('confirming');
    this.player.disposers.add(timer(CONFIRMATION_MS).subscribe(() => this.moveTo('closed')));
  }

  private setCounting(isCounting: boolean): void {
    this.countdown?.unsubscribe();
    if (isCounting) this.countdown = interval(1000).subscribe(() => this.countDown());
  }

  private countDown(): void {
    if (this.isMotivationVisible && (this.player.isScreenReaderEnabled || isKeyboardInUse())) {
      this.secondsLeft = null;
      return;
    }
    this.secondsLeft = Math.max(0, (this.secondsLeft ?? AUTO_CLOSE_SECONDS) - 1);
    if (this.secondsLeft > 0) return;
    this.countdown?.unsubscribe();
    this.countdown = timer(LINGER_MS).subscribe(() => {
      this.moveTo('closed');
      void this.updateMotivation(MotivationSurveyResponse.Dismissed);
    });
  }

  private async updateMotivation(response: MotivationSurveyResponse): Promise<boolean> {
    const { controller, services } = this.player;
    try {
      await when(() => controller.rideGuid !== null);
      await services.settings.addOrUpdate(motivationSettingKey(controller.rideGuid!), response);
      return true;
    } catch (failure) {
      services.logger.logWithIndexing('The motivation was not stored:', failure);
      return false;
    }
  }

  private moveTo(step: MotivationSurvey['step']): void {
    this.step = step;
  }
}
