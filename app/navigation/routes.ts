import type { StoredDay } from '@app/core/dates/StoredDay';
import type { Moment } from 'moment';
import type { WorkoutCategory } from './WorkoutsNavigationStateService';

export const ROUTES = {
  GETTING_STARTED: 'getting-started',
  CAREER: 'career',
  ONDECK: 'ondeck',
  CALENDAR: 'calendar',
  DEVICES: 'devices',
  ACCOUNT: 'account',
  RIDE_SYNC: 'rideSync',
  UI_LIBRARY: 'ui-library',
  WORKOUT_PLAYER: 'workout-player',
  WORKOUTS: 'workouts',
  TRAINING_PLANS: 'training-plans',
  PLANS_OVERVIEW: 'plans-overview',
  SPECIALTY_PHASE: 'specialty-phase',
  PLAN_DETAILS: 'plan-details',
  BLUEPRINT: 'blueprint',
  LOGIN: 'login',
  ONBOARDING: 'onboarding',
  MCT_ONBOARDING: 'mct-onboarding',
  CUSTOM_PLAN_OVERVIEW: 'custom-plan-overview',
  WEB_ACCOUNT_ONBOARDING_FLOW: 'web-account-onboarding-flow',
  INITIAL_URL_CHECK: 'initial-url-check',
} as const;

export type RouteName = (typeof ROUTES)[keyof typeof ROUTES];

/** With these parameters, a route that replaces the whole stack can animate as if the rider had gone back to it. */
export interface ReplacementParams {
  readonly withoutFade?: boolean;
  readonly animationTypeForReplace?: 'push' | 'pop';
}

export interface WorkoutPlayerWorkoutIdParams {
  readonly id: number;
  /** The new ride is matched with this planned activity. */
  readonly plannedActivityId?: string | null;
  /** The ride is simulated, at this multiple of the target power. */
  readonly shouldMockRide?: { readonly multiplier: number };
}

/** A number is the id of a workout to ride, a text the id of a ride to resume. */
export type WorkoutPlayerParams = WorkoutPlayerWorkoutIdParams | { readonly id: string };

export function isWorkoutPlayerWorkoutIdParams(params: WorkoutPlayerParams): params is WorkoutPlayerWorkoutIdParams {
  return typeof params.id === 'number';
}

/** A phase of the catalogue of training plans. */
export type CategoryType = 'base' | 'build' | 'specialty';

/** The parameters of each route. A route that is not listed takes none. */
interface ParamsByRoute {
  [ROUTES.GETTING_STARTED]: ReplacementParams;
  [ROUTES.TRAINING_PLANS]: ReplacementParams;
  [ROUTES.CALENDAR]: ReplacementParams & { initialFocusDate?: StoredDay; hasInvalidBiometrics?: boolean };
  [ROUTES.WORKOUTS]: { workoutCategory?: WorkoutCategory };
  [ROUTES.WORKOUT_PLAYER]: WorkoutPlayerParams;
  [ROUTES.DEVICES]: { gestureEnabled?: boolean };
  [ROUTES.ACCOUNT]: { gestureEnabled?: boolean };
  [ROUTES.PLANS_OVERVIEW]: {
    categoryType: CategoryType;
    subCategoryType?: string;
    isMasters?: boolean;
  };
  [ROUTES.SPECIALTY_PHASE]: { title?: string; isMasters?: boolean };
  [ROUTES.BLUEPRINT]: {
    customPlanId?: string;
    startDate?: Moment;
    addedEventId?: string;
    deletedEventId?: string;
    addedStageEventId?: string;
    deletedStageEventId?: string;
    handleNavigateBack?: () => void;
  };
}

export type RouteParams = {
  [Name in RouteName]: Name extends keyof ParamsByRoute ? Readonly<ParamsByRoute[Name]> : Record<string, never>;
};

/** The parameters may be left out only where the route requires none. */
export type ParamsArgument<Name extends RouteName> =
  Record<never, never> extends RouteParams[Name] ? [params?: RouteParams[Name]] : [params: RouteParams[Name]];

/** A route of the stack, with its parameters. */
export type Route = {
  [Name in RouteName]: Record<never, never> extends RouteParams[Name]
    ? { readonly name: Name; readonly params?: RouteParams[Name] }
    : { readonly name: Name; readonly params: RouteParams[Name] };
}[RouteName];

/** Routes on which the menu cannot be swiped open. */
export const LOCKED_DRAWER_ROUTE_NAMES = (): RouteName[] => [
  ROUTES.PLANS_OVERVIEW,
  ROUTES.SPECIALTY_PHASE,
  ROUTES.PLAN_DETAILS,
  ROUTES.WORKOUT_PLAYER,
  ROUTES.BLUEPRINT,
];
