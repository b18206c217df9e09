// The messages between the riders of a group. The keys are short because most messages are sent every second.

import { presentTime } from '@app/core/dates/clock';
import type { TargetPowerSample } from '@app/formats/workout-file/CourseReader';
import type { LiveIntervalSummary } from '../../figures/liveIntervals';
import type { UIPlayerStageType } from '../../messages';
import type { CountdownStatus } from '../../play-pause/RideCountdown';
import type { PlayerDeviceState } from '../../PlayerDeviceState';
import type { TestResult } from '../../prompts/FtpPrompt';

/**
 * The numbers go out as the `code` of a message, so renumbering a member changes what the other
 * riders' apps read.
 */
export enum EventCode {
  Data = 0,
  Tick = 1,
  IntervalSummary = 2,
  Status = 3,
  MicrophoneStatus = 4,
  CameraStatus = 5,
  HostPreferences = 6,
  HostDisableAudioVideo = 7,
  HostRemoveAthlete = 8,
  RiderRequestedLeaveWorkout = 9,
}

/** What the rider has agreed to show the group. */
export interface SharingSettings {
  readonly ftp: number;
  readonly powerInPercentFtp: boolean;
  readonly shareCadence: boolean;
  readonly shareHeartRate: boolean;
  readonly shareLiveFtp: boolean;
}

export interface PlayerStatus extends CountdownStatus {
  readonly stage: UIPlayerStageType | null;
  readonly nextTick: number | null;
  readonly testResult?: TestResult | null;
  readonly liveFtp?: number | null;
}

export interface TickWithTarget {
  readonly tick: number;
  readonly target: TargetPowerSample;
}

/**
 * Both types are taken from the functions that build the records, so a key added or dropped there
 * changes the type of the message too.
 */
export type RiderData = ReturnType<typeof toRiderData>;
export type TickRecord = ReturnType<typeof toTickRecord>;

/**
 * Checking `code` narrows `value` to the payload that belongs to it. A code without an entry here
 * cannot be raised as a GroupEvent.
 */
export type GroupEvent =
  | { readonly code: EventCode.Data; readonly value: RiderData }
  | { readonly code: EventCode.Tick; readonly value: TickRecord | null }
  | { readonly code: EventCode.IntervalSummary; readonly value: ReturnType<typeof toIntervalRecord> }
  | { readonly code: EventCode.Status; readonly value: PlayerStatus | null }
  | { readonly code: EventCode.HostDisableAudioVideo | EventCode.HostRemoveAthlete; readonly value: unknown }
  | { readonly code: EventCode.RiderRequestedLeaveWorkout; readonly value: null };

/**
 * A reading that is not shared leaves no key at all, because spreading `false` adds nothing. A
 * shared one without a sensor is still there as null, so the receiver can tell the two apart.
 */
export function toRiderData({ cadence, heartRate, smoothedPower }: PlayerDeviceState, settings: SharingSettings) {
  const { ftp, powerInPercentFtp, shareCadence, shareHeartRate } = settings;
  // Cut off after two decimals, not rounded: 200 W at an FTP of 300 gives 6666.67, then 6666, then
  // 66.66. An FTP of 0 gives null instead of a division by zero.
  const percent = smoothedPower === null || ftp === 0 ? null : Math.trunc((smoothedPower * 10_000) / ftp) / 100;
  return {
    ...(shareCadence && { c: cadence }),
    ...(shareHeartRate && { h: heartRate }),
    p: powerInPercentFtp ? { t: '%', v: percent } : { t: 'w', v: smoothedPower },
    sP: smoothedPower,
  };
}

export function toTickRecord({ tick, target }: TickWithTarget) {
  const { leftPercent, leftWatts, rightPercent, rightWatts } = target;
  return {
    t: tick,
    tLP: leftPercent,
    tLW: leftWatts,
    tRP: rightPercent,
    tRW: rightWatts,
    tm: Math.floor(presentTime() / 1000),
  };
}

export function toIntervalRecord(summary: LiveIntervalSummary) {
  return {
    sT: summary.startTick,
    eT: summary.endTick,
    aP: summary.averagePower,
    aTP: summary.averageTargetPower,
    aHR: summary.averageHeartRate,
    aC: summary.averageCadence,
    n: summary.name,
    i: summary.isCourseInterval,
    f: summary.isFake,
  };
}

/**
 * Taking both fields out of the rest leaves `status` without their keys, so nothing about them is
 * sent when sharing is off. The one setting `shareLiveFtp` covers the test result as well.
 */
export function toSharedStatus(
  { liveFtp, testResult, ...status }: PlayerStatus,
  settings: SharingSettings,
): PlayerStatus {
  return settings.shareLiveFtp ? { ...status, liveFtp, testResult } : status;
}
