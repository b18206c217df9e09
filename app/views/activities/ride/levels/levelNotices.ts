/*
 * Chooses at most one message about a ride's effect on the levels. The checks run from the
 * strongest reason to the weakest and the first match wins, so their order is part of the result.
 * It works on plain facts, which lets the caller decide where they come from.
 */
import { tStr } from '@app/core/translation/tStr';
import type { RideLevelRow } from '@app/widgets/levels/levelChartRows';
import { formatRungmark } from '@app/widgets/levels/zones';

/**
 * Each fact is optional, and one left out counts as false. Without hasPowerData, for example, the
 * ride is treated as having no power data.
 */
export interface LevelFacts {
  readonly isFitnessAssessment?: boolean;
  readonly levelDecreases?: readonly Pick<RideLevelRow, 'zoneName' | 'levelBeforeActivity' | 'levelAfterActivity'>[];
  readonly isOutside?: boolean;
  readonly hasPowerData?: boolean;
  readonly hasHeartRateData?: boolean;
  /** The ride is matched with a workout that has a level. */
  readonly hasMatchedActivity?: boolean;
  readonly isAssociatedWithRace?: boolean;
  readonly isRideExcludedFromProgressionHistory?: boolean;
}

export interface LevelNotice {
  readonly title: string;
  readonly text: string;
  readonly lines?: readonly string[];
  /** The text of a link to the ride's form. */
  readonly link?: string;
}

/** Why the ride did or did not change the rider's levels, if that needs saying. */
export function chooseLevelNotice(facts: LevelFacts): LevelNotice | null {
  // Tests come first, since the other explanations don't apply to them even if levels fell or
  // power data is absent.
  if (facts.isFitnessAssessment) {
    return {
      title: tStr('Fitness Assessment'),
      text: tStr(
        "Fitness assessments don't affect your Rungmarks, but they are considered by Tidewise and Kestrel Detection.",
      ),
    };
  }
  // An empty list is as good as none. Each decrease adds one line, such as "Threshold decreased
  // from 5.0 to 4.6."
  if (facts.levelDecreases?.length) {
    return {
      title: tStr('Rungmark Adjustments'),
      text: tStr(
        "Because this effort was so challenging, we've adjusted your Rungmarks to keep your training on track.",
      ),
      lines: facts.levelDecreases.map(({ zoneName, levelBeforeActivity: before, levelAfterActivity: after }) =>
        tStr({
          id: '{zoneName} decreased from {beforeRidegrade} to {afterRidegrade}.',
          values: { zoneName, beforeRidegrade: formatRungmark(before), afterRidegrade: formatRungmark(after) },
        }),
      ),
    };
  }
  // Without power data, only a match with a levelled workout can still explain a level change.
  // This check must precede the next one, which takes that match for granted.
  if (!facts.hasPowerData && !facts.hasMatchedActivity)
    return { title: tStr('No Power Data'), text: noPowerText(facts) };
  // An indoor ride that has a match but no power data passes through here and gets a notice only
  // if it was excluded.
  if (!facts.hasPowerData && facts.isOutside) {
    return {
      title: tStr('Outside Workout Without Power Data'),
      text: tStr(
        "This ride lacks power data, but since you associated it with a structured workout, we've given it that workout's Rungmarks.",
      ),
    };
  }
  // From here on the only thing left to explain is an exclusion. A race gets its own wording, and
  // both variants carry a link because the rider can undo the exclusion in the form.
  if (!facts.isRideExcludedFromProgressionHistory) return null;
  if (facts.isAssociatedWithRace) {
    return {
      title: tStr('Race'),
      text: tStr(
        'Races often include big efforts that can raise your Rungmarks unproductively high, so this workout has been excluded from Tidewise.',
      ),
      link: tStr('You can change this in the ride details.'),
    };
  }
  return {
    title: tStr('Excluded From Tidewise'),
    text: tStr("This workout won't affect your Rungmarks because you excluded it from Tidewise."),
    link: tStr('You can change this by editing the ride details.'),
  };
}

/**
 * Heart rate data changes the message because it still counts for Tidewise and Kestrel Detection.
 * Each case is a whole sentence, so that translators don't have to join fragments.
 */
function noPowerText({ isOutside, hasHeartRateData }: LevelFacts): string {
  if (!hasHeartRateData) {
    return isOutside
      ? tStr("Rides without power data don't affect your Rungmarks.")
      : tStr("Velantor workouts without power data don't affect your Rungmarks.");
  }
  return isOutside
    ? tStr(
        "Rides without power data don't affect your Rungmarks, but heart rate data is considered by Tidewise and Kestrel Detection.",
      )
    : tStr(
        "Velantor workouts without power data don't affect your Rungmarks, but heart rate data is considered by Tidewise and Kestrel Detection.",
      );
}
