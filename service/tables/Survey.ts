import { SurveyWorkoutType, type WorkoutRecordMlClassificationType } from '@app/core/enumerations';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import type { surveyResponseTable } from '@app/data/tables/surveyTables';
import { calendarTime, integer, orNull, type ReadersOf, record, text, textId } from '../server/input';
import { type Owner, tablePerMember } from '../store/Store';
import { answerArrivalsOf } from './arrivals';

/** How a ride went, under the ride's id. */
export interface Classification {
  readonly id: string;
  readonly workoutRecordId: string;
  readonly type: WorkoutRecordMlClassificationType;
  readonly isCutShort: boolean;
  /** How the part that was ridden went. Devices are told this one, beside the flag. */
  readonly typeAsRidden?: WorkoutRecordMlClassificationType;
  /** Whether the power alone shows that the targets were too high. Data of earlier releases doesn't tell. */
  readonly wasTooHard?: boolean;
  readonly modelName: string;
  readonly modelVersion: number;
  readonly updated: string;
}

/** The rider's answer, under the ride's id. It may arrive before the ride does. */
export const readSurveyResponse = record({
  id: textId,
  created: calendarTime,
  surveyOptionId: integer(),
  text: orNull(text(20_000)),
  type: integer(),
} satisfies ReadersOf<RowOf<typeof surveyResponseTable>>);

export const classificationsOf = tablePerMember<Classification>('Classification');
export const surveyResponsesOf = tablePerMember<ReturnType<typeof readSurveyResponse> & { readonly updated: string }>(
  'SurveyResponse',
);

/** Since when the web service has known the rider's answer. Data of earlier releases tells only when it was given. */
export const answerKnownSince = (owner: Owner, rideId: string): string =>
  answerArrivalsOf(owner).get(rideId) ?? surveyResponsesOf(owner).get(rideId)?.updated ?? '';

const SURVEYS_OF_CUT_SHORT: readonly SurveyWorkoutType[] = [
  SurveyWorkoutType.EnduranceCutShort,
  SurveyWorkoutType.SweetSpotCutShort,
  SurveyWorkoutType.ThresholdCutShort,
  SurveyWorkoutType.ThresholdCutShortRMV3,
];

/** The rider's answer, unless it tells why they stopped a ride that they have resumed and finished since. */
export function validResponseOf(owner: Owner, rideId: string) {
  const response = surveyResponsesOf(owner).get(rideId);
  const isFinished = classificationsOf(owner).get(rideId)?.isCutShort === false;
  return response && isFinished && SURVEYS_OF_CUT_SHORT.includes(response.type) ? undefined : response;
}
