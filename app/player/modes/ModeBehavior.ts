import { PlayerStageType } from '@app/core/training/playerStage';
import { tStr } from '@app/core/translation/tStr';
import { Subscription } from 'rxjs';
import type { WorkoutPlayerController } from '../controller/WorkoutPlayerController';
import type { LiveIntervalSummary } from '../figures/liveIntervals';

export type RideMode = 'default' | 'group';

/** What happens when the rider ends the workout. */
export interface WorkoutEnd {
  readonly modalTitle: string;
  readonly pause: boolean;
  /** If false, a rider who ends a ramp test is not asked whether the test is over. */
  readonly requiresRampTestEndHandling: boolean;
  /** Runs when the rider has confirmed. */
  readonly finalize: () => void;
}

export interface ModeBehaviorFactory {
  init(): Promise<void>;
  create(controller: WorkoutPlayerController): ModeBehavior;
}

/**
 * Everything that differs between riding alone and riding in a group. This base class restricts nothing.
 * A behaviour keeps none of the ride's state, and is activated at most once.
 */
export class ModeBehavior {
  readonly mode: RideMode = 'default';
  readonly canExtendWarmup: boolean = true;
  readonly isSeekAllowed: boolean = true;
  readonly isMinimalModeAllowed: boolean = true;
  readonly permitRampTestIntro: boolean = true;
  /** Null stands for a ride that has not started. */
  readonly stagesBlockingAppClose: readonly (PlayerStageType | null)[] = [
    PlayerStageType.Running,
    PlayerStageType.Paused,
  ];

  protected readonly cleanUps = new Subscription();

  constructor(protected readonly ride: WorkoutPlayerController) {}

  get entertainPlayPauseProposal(): boolean {
    return true;
  }

  get isPlayAllowed(): boolean {
    return true;
  }

  get isPauseAllowed(): boolean {
    return true;
  }

  get pausesDueToNavigation(): boolean {
    return true;
  }

  get isWorkoutTextSoundEnabled(): boolean {
    const { isWorkoutTextEnabled, isWorkoutTextSoundEnabled } = this.ride.member.settings;
    return isWorkoutTextEnabled && isWorkoutTextSoundEnabled;
  }

  activate(): void {
    this.ride.playPause.setIsP2pAllowedByBehavior(true);
  }

  inactivate(): void {
    this.cleanUps.unsubscribe();
  }

  /** The tick with which the next play begins. */
  getPlayProposalTick(): number {
    return (this.ride.tickToDisplay ?? -1) + 1;
  }

  debugSeekToEnd(): void {
    this.ride.requestSeek(this.tickBeforeEnd);
  }

  onEnd(): WorkoutEnd {
    return { modalTitle: tStr('End Workout'), pause: true, requiresRampTestEndHandling: true, finalize: () => {} };
  }

  /** Called when the application is to close before the ride has started. */
  closeApp(): void {}

  onDeviceStateChanged(): void {}

  onTick(_tick: number): void {}

  onUpdateIntervalSummary(_summary: LiveIntervalSummary): void {}

  onDiscardingIncompleteRampTest(): void {}

  protected get tickBeforeEnd(): number {
    return (this.ride.course?.lastTick ?? 0) - 1;
  }
}
