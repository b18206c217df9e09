import { clamp } from '@app/core/tools/numbers';
import { HIGHEST_INTENSITY, LOWEST_INTENSITY } from '@app/player/controller/WorkoutPlayerController';
import { makeAutoObservable } from 'mobx';
import { asyncScheduler, Subject, throttleTime } from 'rxjs';
import type { WorkoutPlayerViewModel } from './WorkoutPlayerViewModel';

/** Each change makes a new course and a new target for the trainer, so a held button sends only some of its steps. */
const CHANGE_SPACING_MS = 500;

/** The intensity panel. Observable. */
export class IntensityControl {
  isIntensityOverlayOpen = false;
  /** The intensity that the rider has chosen, in percent. The ride follows within half a second. */
  pending: number;

  private readonly steps = new Subject<void>();

  constructor(private readonly player: WorkoutPlayerViewModel) {
    const { controller, disposers } = player;
    this.pending = controller.intensity;
    makeAutoObservable(this, {}, { autoBind: true, deep: false });
    const spaced = this.steps.pipe(throttleTime(CHANGE_SPACING_MS, asyncScheduler, { leading: true, trailing: true }));
    disposers.add(
      spaced.subscribe(() => {
        if (this.pending !== controller.intensity) controller.intensityChange(this.pending - controller.intensity);
      }),
    );
  }

  get isIntensityControlEnabled(): boolean {
    return !this.player.controller.isRampTest;
  }

  toggleOverlay(): void {
    this.isIntensityOverlayOpen = !this.isIntensityOverlayOpen;
  }

  handleIntensityIncrease(): void {
    this.step(1);
  }

  handleIntensityDecrease(): void {
    this.step(-1);
  }

  step(points: number): void {
    this.pending = clamp(this.pending + points, LOWEST_INTENSITY, HIGHEST_INTENSITY);
    this.steps.next();
  }
}
