import { Token } from '@app/core/container/Token';
import type { LinkedSection, LinkedWorkout } from './matchLaunchLink';

export type InitialRoute =
  | 'login'
  | 'web-account-onboarding-flow'
  | 'onboarding'
  | 'getting-started'
  | 'ondeck'
  | 'career';

/** What the choice of the first screen needs of the navigation. */
export interface IRouteNavigator {
  navigate(route: 'workout-player', params: LinkedWorkout): void;
  navigateToRootRoute(route: InitialRoute | LinkedSection): void;
  resetNavigationState(state: {
    readonly index: number;
    readonly routes: [
      { readonly name: InitialRoute },
      { readonly name: 'workout-player'; readonly params: LinkedWorkout },
    ];
  }): void;
}

export const IRouteNavigatorType = Token.for<IRouteNavigator>('RouteNavigator');

/** Whether a panel, a question or another layer lies over the screens. Observable. */
export const IsScreenCoveredType = Token.for<() => boolean>('IsScreenCovered');
