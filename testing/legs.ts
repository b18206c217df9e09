import { SurveyOptionKind as Answer } from '@app/core/enumerations';

const HOUR = 3600;
/** How many seconds a rested rider can hold twice the FTP. It is as hard as about seven minutes at 110 %. */
const RESERVE = 40;
/** At half the FTP, half of the spent reserve comes back in about five minutes. */
const SECONDS_TO_REFILL = 200;
const SHARE_WHEN_SPENT = 0.8;

/** The answer to the survey, by the smallest share of strength that was left at any moment of the ride. */
const FEELINGS = [
  { left: 0.8, answer: Answer.Easy },
  { left: 0.6, answer: Answer.Moderate },
  { left: 0.35, answer: Answer.Hard },
  { left: 0.1, answer: Answer.VeryHard },
  { left: 0, answer: Answer.AllOut },
];

/**
 * The power that a rider with this FTP produces for the targets, both in watts. The rider can hold the FTP for an hour
 * in all, and has a small reserve for efforts above it. Once either is spent, the rider eases off until the interval is
 * over, and answers that the workout was too intense.
 */
export function ride(ftp: number, targets: readonly number[]): { readonly watts: number[]; readonly answer: Answer } {
  let [hour, reserve, least] = [1, 1, 1];
  let failedAt = Infinity;
  let answer: Answer | undefined;
  const watts = targets.map((target) => {
    if (target < failedAt) failedAt = Infinity;
    const ridden = failedAt < Infinity ? SHARE_WHEN_SPENT * ftp : target;
    const effort = ridden / ftp;
    hour -= Math.min(1, effort) ** 8 / HOUR;
    reserve += effort > 1 ? (1 - effort) / RESERVE : ((1 - effort) * (1 - reserve)) / SECONDS_TO_REFILL;
    least = Math.min(least, hour, reserve);
    if (Math.min(hour, reserve) <= 0 && target > SHARE_WHEN_SPENT * ftp) {
      failedAt = target;
      answer = Answer.Intensity;
    }
    return Math.round(ridden);
  });
  return { watts, answer: answer ?? FEELINGS.find(({ left }) => least >= left)!.answer };
}
