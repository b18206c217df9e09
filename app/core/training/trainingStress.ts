import type { Duration } from '../dates/DateTime';

/** The levels of perceived intensity, each with the intensity factor that stands for it. */
export const intensities = [0.55, 0.6, 0.65, 0.7, 0.75, 0.8, 0.85, 0.9, 0.95, 1].map((computed, index) => ({
  value: index + 1,
  computed,
}));

const HOUR = 3600;

/** Beyond an hour, a ride scores at most 95 % of what the formula gives, and less with every second after `start`. */
const TAPERS = [
  { until: 1.5 * HOUR, start: HOUR, perSecond: 1 / 36_000, share: 1 },
  { until: 15 * HOUR, start: 1.5 * HOUR, perSecond: 1 / 120_000, share: 1 },
  { until: Infinity, start: 9600, perSecond: 1 / 270_000, share: 0.7 },
];

/** The training stress score, not rounded. An hour at the threshold is 100. */
export function calculateTss(intensityFactor: number, seconds: number): number {
  return (intensityFactor ** 2 * seconds) / 36;
}

/** The training stress score of an intensity level from 1 to 10, held for the duration; 0 for anything else. */
export function estimateTss(level: number | null | undefined, duration: Duration): number {
  const intensity = intensities.find(({ value }) => value === level);
  return intensity ? estimateTssFromIntensity(intensity.computed, duration) : 0;
}

export function estimateTssFromIntensity(intensityFactor: number, duration: Duration): number {
  const seconds = duration.asSeconds();
  const base = calculateTss(intensityFactor, seconds);
  if (seconds <= HOUR) return Math.round(base);
  const { start, perSecond, share } = TAPERS.find(({ until }) => seconds < until)!;
  return Math.round(base * (0.95 - (seconds - start) * perSecond) * share);
}

/** How hard an intensity factor is to hold for the duration, in percent. */
export function calculateIntensity(intensityFactor: number, duration: Duration): number {
  return (intensityFactor / (1.96 * duration.asSeconds() ** -0.0841)) * 100;
}
