export enum MctView {
  Period = 0,
  Tracking = 1,
  BirthControl = 2,
  Symptoms = 3,
  Overview = 4,
}

/** The English texts, in the order of the steps. */
export const STEP_TITLES = ['Period', 'Tracking', 'Birth Control', 'Symptoms', 'Overview'] as const;

/** What the first three steps ask. The texts are the English ones. */
export const QUESTIONS = [
  { name: 'periodType', title: 'Period Type', placeholder: 'Select Period Type' },
  { name: 'trackingType', title: 'Tracking Type', placeholder: 'Select Type of Tracking' },
  { name: 'birthControl', title: 'Birth Control', placeholder: 'Find Your Birth Control' },
] as const;

export type Answers = { readonly [name in (typeof QUESTIONS)[number]['name']]?: number };

export interface Progress {
  readonly view: MctView;
  /** The last step that was ever shown. */
  readonly furthest: MctView;
  readonly answers: Answers;
}

/** A step without a question is completed by being shown. */
export function isCompleted({ answers, furthest }: Progress, step: MctView): boolean {
  const question = QUESTIONS.at(step);
  return question ? answers[question.name] !== undefined : step <= furthest;
}

/** The rider can always go back, on from a completed step, and further ahead only to a completed one. */
export function moveTo(progress: Progress, step: MctView): Progress {
  const stepsAhead = step - progress.view;
  const isAllowed =
    stepsAhead <= 0 || (isCompleted(progress, progress.view) && (stepsAhead === 1 || isCompleted(progress, step)));
  return isAllowed ? { ...progress, view: step, furthest: Math.max(progress.furthest, step) } : progress;
}
