/*
 * Describes the screens of the root stack as data: a route name, the component to show, optional
 * initial params and a function that yields the header and animation options. Apart from the
 * initial URL check, the screens are wrapped in `onDemand`, so their modules are imported when a
 * loader runs and not when this list is read. The small option builders in the middle serve the
 * list below them, and most entries differ only in which builder they call. A new route needs a
 * name in `ROUTES`, a component and an entry in the list.
 */
import { onDemand } from '@app/components/feedback/onDemand';
import { type MessageId, messageId, textOf, tStr } from '@app/core/translation/tStr';
import { type ReplacementParams, ROUTES, type RouteName, type RouteParams } from '@app/navigation/routes';
import { RideSyncHelpButton } from '@app/views/account/activity-sync/RideSyncHelpButton';
import { DeviceHelpButton } from '@app/views/devices/help/DeviceHelpButton';
import { isIOS } from '@platform/device/startFlags';
import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { InitialUrlCheck } from './InitialUrlCheck';

/**
 * Maps each route name to its own shape and then takes the union of these shapes. That ties the
 * fields of an entry together: an entry named `ROUTES.DEVICES` accepts only the params of that
 * route, which a plain interface with `name: RouteName` would not enforce.
 */
type RootRoute = {
  [Name in RouteName]: {
    readonly name: Name;
    /**
     * `preload` is optional because a component imported directly, such as `InitialUrlCheck`, has
     * nothing to load.
     */
    readonly component: ComponentType & { preload?(): Promise<void> };
    readonly initialParams?: Partial<RouteParams[Name]>;
    /**
     * The params are partial, since a route can be opened without them; an options function has to
     * cope with a missing value.
     */
    readonly options: (params: Partial<RouteParams[Name]>) => StackNavigationOptions;
  };
}[RouteName];

/**
 * The login view is a default export, unlike the views below, which are picked from their modules
 * by name.
 */
const LoginView = onDemand(async () => (await import('@app/views/login/LoginView')).default);
const CalendarScreen = onDemand(async () => (await import('@app/views/calendar/CalendarScreen')).CalendarScreen);
const WorkoutsScreen = onDemand(async () => (await import('@app/views/workouts/WorkoutsScreen')).WorkoutsScreen);
const AccountView = onDemand(async () => (await import('@app/views/account/AccountView')).AccountView);
const RideSyncView = onDemand(async () => (await import('@app/views/account/activity-sync/RideSyncView')).RideSyncView);
const DevicesView = onDemand(async () => (await import('@app/views/devices/DevicesView')).DevicesView);
const WorkoutPlayerView = onDemand(
  async () => (await import('@app/views/workout-player/WorkoutPlayerView')).WorkoutPlayerView,
);
const TrainingPlansView = onDemand(
  async () => (await import('@app/views/plans/browse/TrainingPlansView')).TrainingPlansView,
);
/**
 * This view and `SpecialtyPhaseView` share one module, which is evaluated once, whichever of them
 * is loaded first.
 */
const PlansOverviewView = onDemand(
  async () => (await import('@app/views/plans/browse/phaseScreens')).PlansOverviewView,
);
const SpecialtyPhaseView = onDemand(
  async () => (await import('@app/views/plans/browse/phaseScreens')).SpecialtyPhaseView,
);
const PlanDetailsScreen = onDemand(
  async () => (await import('@app/views/plans/browse/selectedPlanDetails')).PlanDetailsScreen,
);
const MctOnboardingView = onDemand(
  async () => (await import('@app/views/cycle/onboarding/MctOnboardingView')).MctOnboardingView,
);
export const CareerView = onDemand(async () => (await import('@app/views/home/career/CareerView')).CareerView);
const OndeckWorkouts = onDemand(async () => (await import('@app/views/home/ondeck/OndeckWorkouts')).OndeckWorkouts);
const GettingStartedView = onDemand(
  async () => (await import('@app/views/home/getting-started/GettingStartedView')).GettingStartedView,
);
const OnboardingView = onDemand(async () => (await import('@app/views/home/onboarding/OnboardingView')).OnboardingView);
const WebAccountOnboardingView = onDemand(
  async () => (await import('@app/views/home/onboarding/WebAccountOnboardingView')).WebAccountOnboardingView,
);
const BlueprintView = onDemand(async () => (await import('@app/views/plans/wizard/BlueprintView')).BlueprintView);

const withoutHeader = () => ({ headerShown: false });
/**
 * Returns a function, so the text is looked up each time the options are computed and not once at
 * import. `more` is spread last and could therefore replace the title.
 */
const titled = (id: MessageId, more?: StackNavigationOptions) => () => ({ title: textOf(id), ...more });
/**
 * The swipe is switched on for iOS and explicitly off elsewhere.
 */
const swipeBack: StackNavigationOptions = { gestureEnabled: isIOS };
/**
 * Where there is no fade the screen changes at once, not with the stack's default animation.
 */
const fade: StackNavigationOptions = { animation: isIOS ? 'fade' : 'none' };

/** A route that replaces the whole stack after a flow animates as if the rider had gone back to it. */
const replacing = ({ withoutFade, animationTypeForReplace }: ReplacementParams): StackNavigationOptions =>
  withoutFade ? { animationTypeForReplace } : fade;
/**
 * Like `titled`, but it reads the params: with `withoutFade` set, the entry gets only the
 * `animationTypeForReplace` it was passed; without it, that value is ignored and `fade` applies.
 */
const replacingTitled = (id: MessageId) => (params: ReplacementParams) => ({ title: textOf(id), ...replacing(params) });

/** Every screen of the stack; the first is where the application starts. */
export const rootRoutes: readonly RootRoute[] = [
  { name: ROUTES.INITIAL_URL_CHECK, component: InitialUrlCheck, options: withoutHeader },
  {
    name: ROUTES.CALENDAR,
    component: CalendarScreen,
    // Calls the builder by hand in order to add `headerShown`. The title is still set, although no
    // header displays it.
    options: (params) => ({ ...replacingTitled(messageId('Calendar'))(params), headerShown: false }),
  },
  { name: ROUTES.ONDECK, component: OndeckWorkouts, options: titled(messageId('Ondeck')) },
  { name: ROUTES.CAREER, component: CareerView, options: titled(messageId('Career'), fade) },
  { name: ROUTES.ONBOARDING, component: OnboardingView, options: withoutHeader },
  {
    name: ROUTES.GETTING_STARTED,
    component: GettingStartedView,
    options: replacingTitled(messageId('Getting Started')),
  },
  { name: ROUTES.WORKOUTS, component: WorkoutsScreen, options: titled(messageId('Workouts'), fade) },
  { name: ROUTES.TRAINING_PLANS, component: TrainingPlansView, options: replacingTitled(messageId('Tidewise Plans')) },
  {
    name: ROUTES.DEVICES,
    component: DevicesView,
    initialParams: { gestureEnabled: false },
    // The gesture follows the route's params. It starts as false through `initialParams`, and a
    // caller that passes `gestureEnabled: true` turns it on for that visit.
    options: ({ gestureEnabled }) => ({
      title: tStr('Devices'),
      gestureEnabled,
      // A function, as the stack expects, so the button is created when the header renders.
      headerRight: () => <DeviceHelpButton />,
      ...fade,
    }),
  },
  { name: ROUTES.ACCOUNT, component: AccountView, options: titled(messageId('Account'), fade) },
  {
    name: ROUTES.RIDE_SYNC,
    component: RideSyncView,
    options: titled(messageId('Activity Sync'), { headerRight: () => <RideSyncHelpButton />, ...swipeBack }),
  },
  {
    name: ROUTES.WORKOUT_PLAYER,
    component: WorkoutPlayerView,
    options: titled(messageId('Workout'), { headerShown: false, ...swipeBack }),
  },
  { name: ROUTES.PLANS_OVERVIEW, component: PlansOverviewView, options: () => ({ title: '', ...swipeBack }) },
  {
    name: ROUTES.SPECIALTY_PHASE,
    component: SpecialtyPhaseView,
    initialParams: { isMasters: false },
    // The title comes from whoever opens the route. Without one it is empty, which keeps the stack
    // from showing the route's name instead.
    options: ({ title = '' }) => ({ title, ...swipeBack }),
  },
  { name: ROUTES.PLAN_DETAILS, component: PlanDetailsScreen, options: titled(messageId('Plan Details'), swipeBack) },
  { name: ROUTES.BLUEPRINT, component: BlueprintView, options: titled(messageId('Blueprint'), swipeBack) },
  {
    name: ROUTES.MCT_ONBOARDING,
    component: MctOnboardingView,
    options: titled(messageId('Menstrual Cycle Tracking'), swipeBack),
  },
  { name: ROUTES.LOGIN, component: LoginView, options: titled(messageId('Log In'), { headerShown: false }) },
  { name: ROUTES.WEB_ACCOUNT_ONBOARDING_FLOW, component: WebAccountOnboardingView, options: withoutHeader },
];
