/*
 * Checks in two tables how a ride's outcome, zone and cut-short flag select a set of survey
 * options, how those options lead back to a survey, and which survey follows an indoor ride.
 */
import { expect, it } from 'vitest';
import {
  ProgressionId as Zone,
  SurveyWorkoutType as Options,
  WorkoutRecordMlClassificationType as Outcome,
} from '../enumerations';
import {
  getClassificationTypeToUse,
  SurveyType,
  surveyWorkoutTypeToSurveyType,
  toSurveyWorkoutType,
} from './surveyTypes';

// A null outcome gives ThresholdOutsidePass before the zone or the flag is read, while a null zone
// counts as threshold. Missing belongs to no family, so its index is -1 and both results are null.
it.each([
  [Zone.Tempo, Outcome.Pass, false, Options.SweetSpotPass, SurveyType.Pass],
  [Zone.VO2Max, Outcome.Fail, false, Options.ThresholdTooIntense, SurveyType.Fail],
  [Zone.Endurance, Outcome.OutsideWorkoutFail, false, Options.EnduranceTooIntense, SurveyType.Fail],
  [Zone.SweetSpot, Outcome.Struggle, true, Options.SweetSpotCutShort, SurveyType.CutShortFail],
  [Zone.Endurance, null, true, Options.ThresholdOutsidePass, SurveyType.OutsideWorkoutPass],
  [null, Outcome.SuperPass, false, Options.ThresholdSuperPass, SurveyType.SuperPass],
  [Zone.Missing, Outcome.Pass, false, null, null],
])(
  'zone %s with outcome %s, cut short %s, has options %s of survey %s',
  (zone, outcome, isCutShort, options, survey) => {
    expect(toSurveyWorkoutType(zone, outcome, isCutShort)).toBe(options);
    expect(surveyWorkoutTypeToSurveyType(options)).toBe(survey);
  },
);

// Of the rides cut short, only a Fail leads to CutShortFail; a struggle still counts as a pass.
// CutShort itself has no indoor survey, so it gives null whatever the flag.
it.each([
  [Outcome.Struggle, true, SurveyType.CutShortPass],
  [Outcome.Fail, true, SurveyType.CutShortFail],
  [Outcome.CutShort, true, null],
  [Outcome.OutsideWorkoutPass, false, null],
])('outcome %s, cut short %s, is followed by survey %s', (outcome, isCutShort, survey) => {
  expect(getClassificationTypeToUse(outcome, isCutShort)).toBe(survey);
});
