import type { CourseReader } from '@app/formats/workout-file/CourseReader';
import type { PlayerDeviceState } from '../PlayerDeviceState';
import type { MockRideOptions } from '../rideArguments';

/** The tick shortly before the cool-down, or undefined when the course has no such tick. */
export function getTicksBeforeCooldown({ lastTick, intervals }: CourseReader, margin = 5): number | undefined {
  if (!lastTick) return undefined;
  const tick = (intervals.find(({ isFake, end }) => isFake && end === lastTick)?.start ?? 60) - margin;
  return tick > 0 && tick <= lastTick ? tick : undefined;
}

/** An administrator's tool: simulates a rider up to shortly before the cool-down. */
export function writeMockRideData(
  { multiplier }: MockRideOptions,
  course: CourseReader,
  onTick: (tick: number, deviceState: PlayerDeviceState) => void,
): void {
  const lastTick = getTicksBeforeCooldown(course);
  if (lastTick === undefined || course.isRampTest || course.isFreeRide) return;
  for (let tick = 0; tick <= lastTick; tick++) {
    const power = (course.targetPowerAtTickUnrounded(tick).leftWatts ?? 0) * multiplier;
    onTick(tick, {
      cadence: 90,
      heartRate: 120,
      instantaneousPower: power,
      smoothedPower: power,
      speed: null,
      isPowerAvailable: true,
      isPedalingAvailable: true,
      powerSource: 'Mock Power',
    });
  }
}
