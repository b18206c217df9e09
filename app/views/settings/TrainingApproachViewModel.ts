/*
 * Keeps the slider's position in step with a setting that lives in the web service. The setting is
 * loaded whenever the device is or comes online, and a moved position is sent after a rest of
 * SAVE_DELAY. Loads and saves pass through one queue, and storedPosition remembers the service's
 * last answer. A failed save puts the slider back there, unless the rider has moved it again
 * meanwhile. init has to run first, and dispose ends the following and sends what still waits.
 */
import { OnlineService } from '@app/api/OnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import { inject } from '@app/core/container/inject';
import { ColorThresholdSetting } from '@app/core/enumerations';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import { DaylampService } from '@app/domain/day-colors/DaylampService';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { action, makeObservable, observable, reaction, runInAction } from 'mobx';

/** The slider must rest this many milliseconds before its position is sent. */
export const SAVE_DELAY = 4000;
/**
 * Positions run from -2 to 2, which makes five, one for each entry of SETTINGS. Changing it means
 * changing that list and the slider's sentences too.
 */
export const FARTHEST_POSITION = 2;

/** The settings from the slider's left end to its right. */
const SETTINGS = [
  ColorThresholdSetting.VeryLow,
  ColorThresholdSetting.Low,
  ColorThresholdSetting.Default,
  ColorThresholdSetting.High,
  ColorThresholdSetting.VeryHigh,
];
/**
 * High has index 3 and becomes position 1. A setting that is not in the list becomes 0, the
 * middle.
 */
const toPosition = (setting: ColorThresholdSetting) =>
  SETTINGS.includes(setting) ? SETTINGS.indexOf(setting) - FARTHEST_POSITION : 0;
const toSetting = (position: number) => SETTINGS[position + FARTHEST_POSITION] ?? ColorThresholdSetting.Default;

/** How readily the days turn yellow and red. The web service alone keeps this setting. */
export class TrainingApproachViewModel {
  position = 0;
  private isLoading = false;
  private failed: 'load' | 'save' | null = null;

  /**
   * Null until the first answer arrives. It is compared with the position before sending, and
   * restored after a failed save.
   */
  private storedPosition: number | null = null;
  /**
   * Undefined means that no position is waiting, which load and dispose rely on. save must
   * therefore reset it and not just clear the timer.
   */
  private saveTimer: ReturnType<typeof setTimeout> | undefined;
  private stopFollowing: (() => void) | undefined;
  private isClosed = false;
  /** An older position must not reach the web service after a newer one. */
  private readonly requests = new OneAtATime();

  constructor(
    private readonly dayColors = inject(DaylampService),
    private readonly online = inject(OnlineService),
    private readonly banners = inject(BannerService),
    private readonly logger = inject(TaggedLogger, 'TrainingApproach'),
  ) {
    makeObservable<this, 'isLoading' | 'failed'>(this, {
      position: observable,
      isLoading: observable,
      failed: observable,
      move: action,
    });
  }

  init(): void {
    // Fires at once for a device that is already online, and again after each return of the
    // connection, so a failed load gets another chance.
    this.stopFollowing = reaction(
      () => this.online.isOnline,
      (isOnline) => isOnline && void this.load(),
      { fireImmediately: true },
    );
  }

  /** A waiting position is sent at once: the rider may sign out, or open the panel again. */
  dispose(): void {
    this.isClosed = true;
    this.stopFollowing?.();
    if (this.saveTimer !== undefined) void this.save();
  }

  get isDisabled(): boolean {
    return this.isLoading || !this.online.isOnline;
  }

  get error(): string | null {
    // Being offline comes before a failed request, because it explains the disabled slider.
    if (!this.online.isOnline) return tStr('You must be online to change this setting.');
    if (this.failed === 'load') return tStr('Failed to retrieve Training Approach setting. Please try again later.');
    return this.failed && tStr('Failed to update Training Approach setting. Please try again later.');
  }

  /**
   * Each movement restarts the wait, so a drag across several positions sends the last one.
   */
  move(position: number): void {
    this.position = position;
    this.failed = null;
    clearTimeout(this.saveTimer);
    this.saveTimer = setTimeout(() => void this.save(), SAVE_DELAY);
  }

  private async load(): Promise<void> {
    runInAction(() => {
      this.isLoading = true;
      this.failed = null;
    });
    try {
      const position = toPosition(await this.requests.run(() => this.dayColors.fetchMemberConfig()));
      runInAction(() => {
        this.storedPosition = position;
        // A position that the rider has just chosen is not overwritten by the answer.
        // storedPosition is still updated, so send compares with the fresh value.
        if (this.saveTimer === undefined) this.position = position;
      });
    } catch (failure) {
      this.fail('load', failure);
    } finally {
      runInAction(() => (this.isLoading = false));
    }
  }

  private save(): Promise<void> {
    clearTimeout(this.saveTimer);
    this.saveTimer = undefined;
    return this.requests.run(() => this.send());
  }

  private async send(): Promise<void> {
    // Read when the request's turn comes, not when it was queued, and kept to notice a later
    // movement. Moving from 0 to 2 and back to 0 within the delay sends nothing.
    const { position } = this;
    if (position === this.storedPosition) return;
    try {
      // The service's answer counts as stored, not the position that was sent. The day colours
      // depend on this setting, so they are refreshed afterwards.
      this.storedPosition = toPosition(await this.dayColors.updateMemberConfig(toSetting(position)));
      this.dayColors.refreshInBackground();
    } catch (failure) {
      // The rider has moved the slider again, and that position is sent next.
      if (position !== this.position) return this.logger.log('could not save an earlier position:', String(failure));
      this.fail('save', failure);
      // Goes back to the last known setting, or to the middle if none was ever loaded.
      runInAction(() => (this.position = this.storedPosition ?? 0));
      // After dispose the slider can no longer show the error, so a banner does.
      if (this.isClosed && this.error) this.banners.error.show(this.error);
    }
  }

  private fail(request: 'load' | 'save', failure: unknown): void {
    this.logger.log(`could not ${request}:`, String(failure));
    runInAction(() => (this.failed = request));
  }
}
