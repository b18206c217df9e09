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

/** Routes on which the menu cannot be swiped open. */
export const LOCKED_DRAWER_ROUTE_NAMES = (): RouteName[] => [
  ROUTES.PLANS_OVERVIEW,
  ROUTES.SPECIALTY_PHASE,
  ROUTES.PLAN_DETAILS,
  ROUTES.WORKOUT_PLAYER,
  ROUTES.BLUEPRINT,
];
