/*
 * Decides the short text that describes how a workout went. It combines three sources in a fixed
 * order: the rider's survey answer, a reminder that an answer is due, and the automatic
 * classification.
 */
import {
  actionableWorkoutRecordMlClassificationTypes,
  SurveyOptionKind,
  WorkoutRecordMlClassificationType,
} from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';

export interface Outcome {
  readonly type: WorkoutRecordMlClassificationType;
  readonly isCutShort: boolean;
}

/**
 * The labels are functions so that tStr runs when a label is needed and not when the module loads.
 * The table is partial: a kind without an entry, such as None, counts as no answer.
 */
const ANSWERS: Partial<Record<SurveyOptionKind, () => string>> = {
  [SurveyOptionKind.Easy]: () => tStr('Easy'),
  [SurveyOptionKind.Moderate]: () => tStr('Moderate'),
  [SurveyOptionKind.Hard]: () => tStr('Hard'),
  [SurveyOptionKind.VeryHard]: () => tStr('Very Hard'),
  [SurveyOptionKind.AllOut]: () => tStr('All Out'),
  [SurveyOptionKind.Time]: () => tStr('Time Constraint'),
  [SurveyOptionKind.Intensity]: () => tStr('Too Intense'),
  [SurveyOptionKind.Fatigue]: () => tStr('Fatigued'),
  [SurveyOptionKind.Nutrition]: () => tStr('Under-fueled'),
  [SurveyOptionKind.Sleep]: () => tStr('Poor Sleep'),
  [SurveyOptionKind.Stress]: () => tStr('Stressed/Unmotivated'),
  [SurveyOptionKind.Sick]: () => tStr('Sick'),
  [SurveyOptionKind.Injured]: () => tStr('Injured'),
  [SurveyOptionKind.DeviceIssue]: () => tStr('Device issue'),
  [SurveyOptionKind.Other]: () => tStr('Other'),
  [SurveyOptionKind.DidNotPass]: () => tStr('I Did Not Pass'),
  [SurveyOptionKind.DidNotStruggle]: () => tStr('I Did Not Struggle'),
};

/** The words are kinder than the classes: a struggle counts as a success, and a failure as a struggle. */
function getDisplayNameForMlClassificationType(type: WorkoutRecordMlClassificationType): string {
  if (type === WorkoutRecordMlClassificationType.CutShort) return tStr('Cut Short');
  if (type === WorkoutRecordMlClassificationType.Fail) return tStr('Struggle');
  return type === WorkoutRecordMlClassificationType.NotStarted ? tStr('Not Started') : tStr('Success');
}

/** The rider's answer, else a reminder while one can still be given, else the web service's classification. */
export function outcomeDisplay(
  { type, isCutShort }: Outcome,
  surveyKind: SurveyOptionKind | undefined,
  isOlderThanAWeek: boolean,
): string {
  // An undefined answer is looked up as None, which has no entry, and so falls through to the
  // checks below.
  const answer = ANSWERS[surveyKind ?? SurveyOptionKind.None];
  if (answer) return answer();
  // Take an unanswered Fail, assuming it is among the actionable types: within the first week it
  // reads "Missing Response", and later "Struggle".
  if (!isOlderThanAWeek && actionableWorkoutRecordMlClassificationTypes.includes(type)) return tStr('Missing Response');
  // The flag outranks the type, so a ride classed as Fail that was also cut short reads "Cut
  // Short".
  return isCutShort ? tStr('Cut Short') : getDisplayNameForMlClassificationType(type);
}
