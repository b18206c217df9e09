/*
 * Picks the wording of a survey question from the outcome of the ride, its kind, and whether the
 * follow-up options are showing. kindOfRide also serves the missed-survey prompt, so a change to
 * it alters titles, messages and buttons there too. The two headline functions belong to the older
 * and the newer surveys. After a failed indoor ride they ask in opposite order: the older for the
 * reason and then the feeling, the newer for the feeling and then the reason.
 */
import { WorkoutRecordMlClassificationType as Outcome } from '@app/core/enumerations';
import { SurveyType } from '@app/core/training/surveyTypes';
import { tStr } from '@app/core/translation/tStr';
import type { Classification } from '@app/domain/surveys/rideOutcomes';
import type { MissedSurvey } from '@app/domain/surveys/surveyEndpoints';

export interface SurveyHeadlines {
  readonly headline: string;
  readonly subhead?: string;
  /** Stands above the field for the rider's own words. */
  readonly headlineOther?: string;
}

type RideFacts = Pick<MissedSurvey, 'isOutside' | 'hasAssociatedWorkout' | 'isRace'>;

const cutShort = (): SurveyHeadlines => ({
  headline: tStr('It looks like you ended today’s workout early.'),
  subhead: tStr('Please choose the option that best explains why you cut the workout short.'),
  headlineOther: tStr('Why did you decide to cut short this workout today?'),
});
const challenging = (): SurveyHeadlines => ({
  headline: tStr('Nice job on pushing through!'),
  subhead: tStr("Help us understand the primary reason why today's ride was challenging."),
  headlineOther: tStr("What's the primary reason today's ride was challenging?"),
});
/**
 * Has no headlineOther, so a text field reached from here stands without a heading in the side
 * panel.
 */
const overall = (): SurveyHeadlines => ({
  headline: tStr('How did this ride feel?'),
  subhead: tStr('Choose the option that describes how the work you completed felt overall.'),
});
const effort = (): SurveyHeadlines => ({ headline: tStr('How did this effort feel?') });
const structured = (): SurveyHeadlines => ({ headline: tStr('How did the structured part of this ride feel?') });

/** An outdoor ride that is matched counts as a planned workout or a race, unless the rider has denied that. */
export function kindOfRide(ride?: RideFacts | null, isUnassociated = false): 'indoor' | 'workout' | 'race' | 'ride' {
  // No ride at all also counts as 'indoor'.
  if (!ride?.isOutside) return 'indoor';
  // Must come before the race test: a race that is unmatched, or whose match was denied, is a
  // plain 'ride'.
  if (!ride.hasAssociatedWorkout || isUnassociated) return 'ride';
  return ride.isRace ? 'race' : 'workout';
}

export function getSurveyHeadlineText(
  survey: SurveyType | null,
  showsChildren: boolean,
  ride?: RideFacts | null,
): SurveyHeadlines {
  // A null survey is neither cut short nor failed, so it ends at effort(), or at challenging() for
  // the follow-up.
  const wasCutShort = survey === SurveyType.CutShortFail || survey === SurveyType.CutShortPass;
  const hasFailed = survey === SurveyType.Fail || survey === SurveyType.OutsideWorkoutFail;
  if (showsChildren) return wasCutShort || hasFailed ? overall() : challenging();
  // Stands before the outcome, so a matched outdoor workout gets this headline even if it was cut
  // short or failed. A race goes on to the lines below.
  if (kindOfRide(ride) === 'workout') return structured();
  if (wasCutShort) return cutShort();
  return hasFailed ? challenging() : effort();
}

/** The newer surveys ask first how a ride felt, and only then why it went wrong. */
export function getSurveyHeadlineTextRGv2(
  classification: Pick<Classification, 'type' | 'isCutShort'> | null,
  showsChildren: boolean,
  ride?: RideFacts | null,
  isUnassociated?: boolean,
): SurveyHeadlines {
  // Either sign of an early end is enough. Without a classification the follow-up reads as
  // challenging().
  if (showsChildren)
    return classification?.isCutShort || classification?.type === Outcome.CutShort ? cutShort() : challenging();
  const kind = kindOfRide(ride, isUnassociated);
  if (kind === 'indoor') return effort();
  if (kind === 'workout') return structured();
  return { headline: kind === 'race' ? tStr('How did this race feel?') : tStr('How did this ride feel?') };
}
