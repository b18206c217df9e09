/*
 * Holds the steps of the player's tour, the position in them and the views that the cards point
 * at. The tour is active while steps remain and the member's settings do not mark it as complete.
 * Views report themselves through ref callbacks under a key, and a card looks its target up by the
 * same key when it measures. Moving past the last step stores the mark.
 */
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { actionBound, computed, makeObservable, observable } from 'mobx';
import type { View } from 'react-native';
import type { PlayerServices } from '../model/PlayerServices';

/**
 * A step names its target by one of these keys, and the view it means must register under the same
 * one.
 */
export type TourTarget = 'workout-name' | 'main-page-indicator';

export interface TourStep {
  readonly heading: string;
  readonly body: string;
  /** A screen reader reads this in place of the body. */
  readonly accessibilityBody?: string;
  readonly button: string;
  /** The intro has none. The offset is the card's distance from that edge of the tour's area. */
  readonly pointing?: { readonly element: TourTarget; readonly anchor: 'top' | 'bottom'; readonly offset: number };
}

const IS_COMPLETE = MemberSettingKey.WorkoutPlayerAccessibilityOnboardingComplete;

/**
 * A function, so the texts are translated when a tour is created and not when the module loads.
 */
const makeSteps = (): TourStep[] => [
  {
    heading: tStr('The Workout Player just got better!'),
    body: tStr(
      'Now you can preview workout details in the Workout Player, and view interval targets and duration with Interval Previews.',
    ),
    button: tStr('Show Me'),
  },
  {
    heading: tStr('Workout Details'),
    body: tStr('Tap the workout name to view workout details without leaving the Workout Player.'),
    button: tStr('Next'),
    pointing: { element: 'workout-name', anchor: 'top', offset: -16 },
  },
  {
    heading: tStr('Introducing Interval Previews'),
    body: tStr(
      'Now you can view Interval Previews during your workout. Swipe the bottom chart to view past, current, and upcoming interval targets and durations. To scrub forwards or backward instead of viewing Interval Previews, pause the workout.',
    ),
    accessibilityBody: tStr(
      'Get information on past, current, and upcoming interval targets and durations when a new interval begins.',
    ),
    button: tStr('Got it'),
    pointing: { element: 'main-page-indicator', anchor: 'bottom', offset: 16 },
  },
];

/** The cards that introduce the player, until the member has confirmed the last one. Observable. */
export class WorkoutPlayerTour {
  readonly steps = makeSteps();
  currentStep = 0;

  /**
   * Not observable: a view that mounts or unmounts renders nothing anew, and the map is read at
   * the moment of measuring.
   */
  private readonly views = new Map<TourTarget, View | null>();
  /**
   * Keeps one callback per key. React calls a changed ref callback with null and then with the
   * view again, so a new function per render would detach and attach the view each time.
   */
  private readonly reporters = new Map<TourTarget, (view: View | null) => void>();

  constructor(private readonly services: PlayerServices) {
    makeObservable(this, { currentStep: observable, isActive: computed, next: actionBound });
  }

  get isActive(): boolean {
    // Once the last step is passed this turns false by the index alone, without waiting for the
    // setting to be stored.
    return this.currentStep < this.steps.length && !this.services.settings.value(IS_COMPLETE);
  }

  get numSteps(): number {
    // The intro is not counted. As it sits at index 0, the index of a later step is also its
    // number, which gives "1 of 2" and "2 of 2".
    return this.steps.filter(({ pointing }) => pointing).length;
  }

  next(): void {
    const { services } = this;
    // With three steps, the third call brings the index to 3 and goes on to save. A further call
    // finds it past the end and does not save twice.
    if (++this.currentStep !== this.steps.length) return;
    // The save is not awaited. If it fails, the index stays at the end, so this tour remains
    // closed and only the stored mark is lacking.
    services.logFailureOf(services.settings.addOrUpdate(IS_COMPLETE, true), 'The tour will be shown again:');
  }

  /** The `ref` of a view that a card points at. */
  refReporter(key: TourTarget): (view: View | null) => void {
    const reporter = this.reporters.get(key) ?? ((view) => void this.views.set(key, view));
    this.reporters.set(key, reporter);
    return reporter;
  }

  getRef(key: TourTarget): View | null {
    // A view that never reported and one that has unmounted both give null.
    return this.views.get(key) ?? null;
  }
}
