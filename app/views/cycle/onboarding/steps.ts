import { messageId } from '@app/core/translation/tStr';

export enum MctView {
  Period = 0,
  Tracking = 1,
  BirthControl = 2,
  Symptoms = 3,
  Overview = 4,
}

/** In the order of the steps. */
export const STEP_TITLES = [
  messageId('Period'),
  messageId('Tracking'),
  messageId('Birth Control'),
  messageId('Symptoms'),
  messageId('Overview'),
] as const;

/** What the first three steps ask. */
export const QUESTIONS = [
  { name: 'periodType', title: messageId('Period Type'), placeholder: messageId('Select Period Type') },
  { name: 'trackingType', title: messageId('Tracking Type'), placeholder: messageId('Select Type of Tracking') },
  { name: 'birthControl', title: messageId('Birth Control'), placeholder: messageId('Find Your Birth Control') },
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
