// Three enumerations name the outcome of a ride: the web service's verdict, the kind of survey, and its set of options.

import {
  ProgressionId,
  SurveyWorkoutType as Options,
  WorkoutRecordMlClassificationType as Outcome,
} from '../enumerations';

export enum SurveyType {
  Pass = 0,
  SuperPass = 1,
  Struggle = 2,
  Fail = 3,
  CutShortPass = 4,
  CutShortFail = 5,
  OutsideWorkoutPass = 6,
  OutsideWorkoutFail = 7,
}

/** Each survey has a set of options for endurance, one for sweet spot and one for threshold, in this order. */
const OPTION_SETS = new Map<SurveyType, readonly Options[]>([
  [SurveyType.Pass, [Options.EndurancePass, Options.SweetSpotPass, Options.ThresholdPass]],
  [SurveyType.SuperPass, [Options.EnduranceSuperPass, Options.SweetSpotSuperPass, Options.ThresholdSuperPass]],
  [SurveyType.Struggle, [Options.EnduranceStruggle, Options.SweetSpotStruggle, Options.ThresholdStruggle]],
  [SurveyType.Fail, [Options.EnduranceTooIntense, Options.SweetSpotTooIntense, Options.ThresholdTooIntense]],
  [SurveyType.CutShortFail, [Options.EnduranceCutShort, Options.SweetSpotCutShort, Options.ThresholdCutShort]],
  [
    SurveyType.OutsideWorkoutPass,
    [Options.EnduranceOutsidePass, Options.SweetSpotOutsidePass, Options.ThresholdOutsidePass],
  ],
]);

const FAMILIES: readonly (readonly ProgressionId[])[] = [
  [ProgressionId.Endurance],
  [ProgressionId.Tempo, ProgressionId.SweetSpot],
  [ProgressionId.Threshold, ProgressionId.VO2Max, ProgressionId.Anaerobic, ProgressionId.Sprint],
];

const OUTCOMES: Record<SurveyType, Outcome> = {
  [SurveyType.Pass]: Outcome.Pass,
  [SurveyType.SuperPass]: Outcome.SuperPass,
  [SurveyType.Struggle]: Outcome.Struggle,
  [SurveyType.Fail]: Outcome.Fail,
  [SurveyType.CutShortPass]: Outcome.CutShort,
  [SurveyType.CutShortFail]: Outcome.CutShort,
  [SurveyType.OutsideWorkoutPass]: Outcome.OutsideWorkoutPass,
  [SurveyType.OutsideWorkoutFail]: Outcome.OutsideWorkoutFail,
};

const INDOOR_SURVEYS: Partial<Record<Outcome, SurveyType>> = {
  [Outcome.Pass]: SurveyType.Pass,
  [Outcome.SuperPass]: SurveyType.SuperPass,
  [Outcome.Struggle]: SurveyType.Struggle,
  [Outcome.Fail]: SurveyType.Fail,
};

export function toClassificationType(survey: SurveyType): Outcome | null {
  return OUTCOMES[survey] ?? null;
}

/** The survey that follows an indoor ride with this outcome, if any does. */
export function getClassificationTypeToUse(outcome: Outcome, isCutShort = false): SurveyType | null {
  const survey = INDOOR_SURVEYS[outcome] ?? null;
  if (survey === null || !isCutShort) return survey;
  return survey === SurveyType.Fail ? SurveyType.CutShortFail : SurveyType.CutShortPass;
}

/** Null for a zone that has no levels. */
export function toSurveyWorkoutType(
  zone: ProgressionId | null | undefined,
  outcome: Outcome | null | undefined,
  isCutShort = false,
): Options | null {
  if (outcome === null || outcome === undefined) return Options.ThresholdOutsidePass;
  const family = FAMILIES.findIndex((zones) => zones.includes(zone ?? ProgressionId.Threshold));
  return OPTION_SETS.get(surveyWithOptionsFor(outcome, isCutShort))?.[family] ?? null;
}

function surveyWithOptionsFor(outcome: Outcome, isCutShort: boolean): SurveyType {
  if (isCutShort || outcome === Outcome.CutShort) return SurveyType.CutShortFail;
  if (outcome === Outcome.OutsideWorkoutFail) return SurveyType.Fail;
  return INDOOR_SURVEYS[outcome] ?? SurveyType.OutsideWorkoutPass;
}

/** The set of options does not tell whether a ride that was cut short had gone well until then. */
export function surveyWorkoutTypeToSurveyType(options: Options | null | undefined): SurveyType | null {
  return [...OPTION_SETS].find(([, sets]) => sets.some((each) => each === options))?.[0] ?? null;
}

/** A struggle counts as a failure here. */
export function fromSurveyWorkoutType(options: Options | null | undefined): Outcome | null {
  if (options === null || options === undefined) return null;
  const survey = surveyWorkoutTypeToSurveyType(options);
  if (survey === null || survey === SurveyType.CutShortFail) return Outcome.CutShort;
  return survey === SurveyType.Struggle || survey === SurveyType.Fail ? Outcome.Fail : Outcome.Pass;
}

/** The survey that members with early access to the newer levels get instead. It is the same for every zone. */
export function toNewerSurvey(options: Options): Options {
  if (surveyWorkoutTypeToSurveyType(options) === SurveyType.CutShortFail) return Options.ThresholdCutShortRMV3;
  return fromSurveyWorkoutType(options) === Outcome.Pass ? Options.ThresholdPassRMV3 : Options.ThresholdFailRMV3;
}
