import { deviceTime } from '@app/core/dates/clock';
import { activeLanguage } from '@app/core/translation/activeLanguage';
import { MomentLocale } from '@app/core/translation/locales';
import { secondsToMilliseconds } from '@app/core/units/conversions';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { PreviewInterval } from '@app/player/controller/previewIntervals';
import type { WorkoutPlayerController } from '@app/player/controller/WorkoutPlayerController';
import { action, computedStruct, makeAutoObservable } from 'mobx';
import moment from 'moment';
import { interval } from 'rxjs';
import type { WorkoutPlayerViewModel } from './WorkoutPlayerViewModel';

/** The figures on the screen. A live one is null while it is zero or unknown, and in the background. Observable. */
export class RideReadings {
  /** Counts the seconds while the ride is paused, because the time at which it will end then moves on. */
  private timePoll = 0;
  private readonly ride: WorkoutPlayerController;

  constructor(
    private readonly player: WorkoutPlayerViewModel,
    private readonly is24HourTimeFormat: boolean,
  ) {
    this.ride = player.controller;
    makeAutoObservable(this, { extendedStats: computedStruct }, { deep: false });
    player.disposers.add(interval(1000).subscribe(action(() => this.ride.isInPausableState || this.timePoll++)));
  }

  get power(): number | null {
    return this.live(() => this.ride.deviceState.smoothedPower);
  }

  get heartRate(): number | null {
    return this.live(() => this.ride.deviceState.heartRate);
  }

  get cadence(): number | null {
    return this.live(() => this.ride.deviceState.cadence);
  }

  get targetPower(): number | null {
    return this.live(() => this.ride.display.targetPowerSameAsRedIve.rightWatts);
  }

  /** The seconds left in the interval. */
  get intervalDuration(): number | null {
    return this.live(() => this.ride.display.displayedTicksLeftInInterval);
  }

  /** The seconds until the next piece of the course begins. */
  get timeToNext(): number | null {
    return this.hasPreviewIntervals ? this.live(() => this.ride.display.ticksUntilNextPreview) : null;
  }

  get nextTargetPower(): number | null {
    return this.hasPreviewIntervals ? this.live(() => this.ride.display.nextTargetPower) : null;
  }

  /** The seconds ridden. */
  get totalDuration(): number | null {
    return this.live(() => this.ride.tickToDisplay);
  }

  get showEndTime(): boolean {
    return !this.ride.isRampTest;
  }

  get endTime(): string | null {
    void this.timePoll;
    const remaining = this.live(() => this.ride.display.remainingTicks);
    if (remaining === null) return null;
    // The rider compares this with the device's clock, whereas `moment()` follows the web service's.
    const end = moment(deviceTime()).add(remaining, 'seconds').locale(MomentLocale[activeLanguage().locale]);
    return end.format(this.is24HourTimeFormat ? 'HH:mm' : 'LT');
  }

  /** The first three are averages of the current interval, the others figures of the whole ride. */
  get extendedStats() {
    const current = this.ride.currentIntervalSummary;
    const whole = this.ride.figures.workoutSummary.summary;
    return {
      power: current?.averagePower,
      heartRate: current?.averageHeartRate,
      cadence: current?.averageCadence,
      tss: whole?.tss,
      kj: whole?.totalKJ,
      np: whole?.normalizedPower,
      averagePower: whole?.avgPower,
    };
  }

  get memberFtp(): number {
    return this.player.services.members.current?.ftp ?? this.ride.ftp;
  }

  get courseFtp(): number {
    return this.ride.course?.basedOnFtp ?? 0;
  }

  /** In milliseconds. */
  get currentTime(): number {
    return secondsToMilliseconds(this.ride.tickToDisplay ?? 0);
  }

  get previewIntervals(): readonly PreviewInterval[] {
    return this.ride.display.previewIntervals;
  }

  get hasPreviewIntervals(): boolean {
    return this.previewIntervals.some(({ ftpRange }) => ftpRange.some((fraction) => fraction !== 0));
  }

  get shouldDrawCadenceInWorkoutPlayerCharts(): boolean {
    return this.player.services.settings.value(MemberSettingKey.DrawCadenceInWorkoutPlayerChartsMobile);
  }

  /** The value is not read in the background, so that nothing is recomputed or drawn there. */
  private live(read: () => number | null | undefined): number | null {
    return this.player.isBackgrounded ? null : read() || null;
  }
}
