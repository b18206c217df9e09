import { Token } from '@app/core/container/Token';
import type { DateTime } from '@app/core/dates/DateTime';
import type { PlannedActivity } from '../calendar/PlannedActivity';

export enum AdaptationCheckNotification {
  Checking = 0,
  AdaptationsPending = 1,
  NoAdaptations = 2,
  NoCheckRequired = 3,
}

/** The notice that nothing needs adapting fades after this many milliseconds. */
export const ADAPTATION_FADE_DELAY = 3100;

/** The check whether the member's plan should change, as screens follow it. `IPlanAdaptationService` changes the plan. */
export interface IPlanAdaptation {
  /** Observable. */
  readonly status: AdaptationCheckNotification;
  resetStatus(): void;
  checkForAdaptations(force?: boolean): Promise<void>;
}

/** No plan adapts while this is unbound. */
export const IPlanAdaptationType = Token.for<IPlanAdaptation>('PlanAdaptationViewModel');

interface AdaptationPair {
  readonly date: DateTime;
  readonly fromActivity: Pick<PlannedActivity, 'tss' | 'intensity' | 'duration' | 'name'> | null;
}

/** Orders pairs by date, and within a day puts the hardest original activity first. */
export function pairSort(a: AdaptationPair, b: AdaptationPair): number {
  const [one, other] = [a.fromActivity, b.fromActivity];
  return (
    a.date.diff(b.date) ||
    greaterFirst(one?.tss ?? 0, other?.tss ?? 0) ||
    greaterFirst(one?.intensity ?? 0, other?.intensity ?? 0) ||
    greaterFirst(one?.duration.asMilliseconds() ?? -1, other?.duration.asMilliseconds() ?? -1) ||
    greaterFirst(one?.name.toLowerCase() ?? '', other?.name.toLowerCase() ?? '')
  );
}

const greaterFirst = <Value>(one: Value, other: Value) => Number(one < other) - Number(one > other);
