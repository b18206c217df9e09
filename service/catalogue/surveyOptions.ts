/*
 * Builds the fixed table of answers for the surveys after a workout. For each survey type, a tree
 * of at most two levels says which answers it offers, and each node becomes a row with its text
 * and an id computed from type, parent and kind. Follow-up answers point to their parent's id.
 * Nothing is built per request: the table is complete once the module has loaded.
 */
import { SurveyOptionKind as Kind, SurveyWorkoutType } from '@app/core/enumerations';
import { SurveyType, surveyWorkoutTypeToSurveyType } from '@app/core/training/surveyTypes';
import { fixedRows, type Row } from '../synchronisation/rows';
import { PACKAGED } from './workouts';

export interface SurveyOption extends Row {
  readonly id: number;
  readonly parentId: number | null;
  readonly type: SurveyWorkoutType;
  readonly kind: Kind;
  readonly text: string;
  readonly description: string;
}

/**
 * The key type demands a text for each kind but None, so a new kind does not compile until it has
 * one here.
 */
const TEXTS: Record<Exclude<Kind, Kind.None>, readonly [text: string, description: string]> = {
  [Kind.Easy]: ['Easy', 'It took little effort or focus. You could do it all again right now.'],
  [Kind.Moderate]: ['Moderate', 'It took some focus but was comfortable. You had plenty left at the end.'],
  [Kind.Hard]: ['Hard', 'It took real effort and focus. You could have done one more interval.'],
  [Kind.VeryHard]: ['Very Hard', 'It was difficult to finish. One more interval would have been too much.'],
  [Kind.AllOut]: ['All Out', 'It took everything you had.'],
  [Kind.Time]: ['Time', 'You ran out of time or were interrupted.'],
  [Kind.Intensity]: ['Intensity', 'You felt fine, but the targets were too high to hold.'],
  [Kind.Fatigue]: ['Training Fatigue', 'You had not recovered from earlier training.'],
  [Kind.Nutrition]: ['Nutrition', 'You ate or drank too little before or during the ride.'],
  [Kind.Sleep]: ['Sleep', 'You slept too little or badly.'],
  [Kind.Stress]: ['Stress or Motivation', 'Your mind was elsewhere, or your heart was not in it.'],
  [Kind.Sick]: ['Sick', 'You are ill, or are just getting over an illness.'],
  [Kind.Injured]: ['Injured', 'Pain or an injury held you back.'],
  [Kind.DeviceIssue]: ['Equipment', 'Your trainer, a sensor or your bike did not work as it should.'],
  [Kind.Other]: ['Other', 'Something else. Tell us in your own words.'],
  [Kind.DidNotPass]: ['I did not pass', 'You took extra breaks, or could not ride the workout as it was meant.'],
  [Kind.DidNotStruggle]: ['I did not struggle', 'The ride went better than its figures suggest.'],
};

type Offered = keyof typeof TEXTS;
type Tree = readonly [kind: Offered, children?: readonly Offered[]];

const EFFORTS = [Kind.Easy, Kind.Moderate, Kind.Hard, Kind.VeryHard, Kind.AllOut] as const;
export const REASONS: readonly Offered[] = [
  Kind.Time,
  Kind.Intensity,
  Kind.Fatigue,
  Kind.Nutrition,
  Kind.Sleep,
  Kind.Stress,
  Kind.Sick,
  Kind.Injured,
  Kind.DeviceIssue,
  Kind.Other,
];

const each = (kinds: readonly Offered[], children?: readonly Offered[]) => kinds.map((kind): Tree => [kind, children]);

/**
 * A ride that went well is asked how it felt, one that did not is asked why, and the rider may contradict the verdict.
 * The newer surveys always begin with how it felt. They are alike in all zones, so only those for threshold exist.
 */
function treesOf(type: SurveyWorkoutType): Tree[] {
  if (type === SurveyWorkoutType.ThresholdPassRMV3) return each(EFFORTS);
  // Each of the five efforts carries all ten reasons, which makes 5 + 50 = 55 rows.
  if (type === SurveyWorkoutType.ThresholdFailRMV3 || type === SurveyWorkoutType.ThresholdCutShortRMV3)
    return each(EFFORTS, REASONS);
  const survey = surveyWorkoutTypeToSurveyType(type);
  // A type without a matching survey gets no rows at all.
  if (survey === null) return [];
  if (survey === SurveyType.CutShortFail) return each(REASONS);
  // Sixteen rows: ten reasons, the contradiction and the five efforts beneath it.
  if (survey === SurveyType.Fail) return [...each(REASONS), [Kind.DidNotStruggle, EFFORTS]];
  return [...each(EFFORTS), [Kind.DidNotPass, REASONS]];
}

/** Stored answers name these ids, so they are made of what never changes. */
function optionOf(type: SurveyWorkoutType, kind: Offered, parent?: SurveyOption): SurveyOption {
  const [text, description] = TEXTS[kind];
  // Parent and kind take two decimal digits each: type 3, parent 16 and kind 2 give 31602, and
  // that parent's own id is 30016. The same kind can so appear under several parents, but ids stay
  // distinct only while kinds are below 100.
  const id = type * 10_000 + (parent?.kind ?? 0) * 100 + kind;
  return { id, parentId: parent?.id ?? null, type, kind, text, description, updated: PACKAGED };
}

export const surveyOptions = fixedRows(
  Object.values(SurveyWorkoutType)
    .filter((type) => typeof type === 'number')
    .flatMap((type) =>
      treesOf(type).flatMap(([kind, children = []]) => {
        // The parent is made first because its children take their parentId and part of their id
        // from it.
        const parent = optionOf(type, kind);
        return [parent, ...children.map((child) => optionOf(type, child, parent))];
      }),
    ),
);
