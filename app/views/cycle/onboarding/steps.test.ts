/*
 * Checks which step moveTo shows after a press, given the current step, the furthest one and the
 * answers.
 */
import { expect, it } from 'vitest';
import { MctView, moveTo } from './steps';

const { Period, Tracking, BirthControl, Symptoms, Overview } = MctView;
const all = { periodType: 1, trackingType: 2, birthControl: 3 };

// Going back works, and so does moving on by one once the current step is answered. Skipping ahead
// is refused and leaves the view unchanged: even with all answers given, the overview opens from
// the first step only if it was reached before.
it.each([
  [{ view: Period, furthest: Period, answers: {} }, Tracking, Period],
  [{ view: Period, furthest: Period, answers: { periodType: 2 } }, Tracking, Tracking],
  [{ view: Period, furthest: Period, answers: { periodType: 2 } }, BirthControl, Period],
  [{ view: Tracking, furthest: Tracking, answers: { periodType: 2 } }, Period, Period],
  [{ view: Period, furthest: Symptoms, answers: all }, Overview, Period],
  [{ view: Period, furthest: Overview, answers: all }, Overview, Overview],
])('from %j, a press on step %i shows step %i', (progress, pressed, shown) => {
  expect(moveTo(progress, pressed).view).toBe(shown);
});
