import { tStr } from '@app/core/translation/tStr';
import { ROUTES, type RouteName } from '@app/navigation/routes';
import type { RouteParams } from '@app/navigation/TopLevelNavigator';
import LoginView from '@app/views/login/LoginView';
import { isIOS } from '@platform/device/startFlags';
import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { InitialUrlCheck } from './InitialUrlCheck';
import { OnboardingPlaceholder } from './OnboardingPlaceholder';
import { PlaceholderScreen } from './PlaceholderScreen';

export interface RootRoute {
  readonly name: RouteName;
  readonly component: ComponentType;
  readonly initialParams?: RouteParams;
  readonly options: (params: RouteParams) => StackNavigationOptions;
}

const withoutHeader = () => ({ headerShown: false });
const titled = (id: string, more?: StackNavigationOptions) => () => ({ title: tStr(id), ...more });
const swipeBack: StackNavigationOptions = { gestureEnabled: isIOS };
const fade: StackNavigationOptions = { animation: isIOS ? 'fade' : 'none' };

/** A route that replaces the whole stack after a flow enters as one that going back uncovers. */
const replacing = (params: RouteParams): StackNavigationOptions =>
  params['withoutFade'] === true
    ? {
        animationTypeForReplace: params['animationTypeForReplace'] as StackNavigationOptions['animationTypeForReplace'],
      }
    : fade;
const replacingTitled = (id: string) => (params: RouteParams) => ({ title: tStr(id), ...replacing(params) });

/** Every screen of the stack; the first is where the application starts. */
export const rootRoutes: readonly RootRoute[] = [
  { name: ROUTES.INITIAL_URL_CHECK, component: InitialUrlCheck, options: withoutHeader },
  { name: ROUTES.CALENDAR, component: PlaceholderScreen, options: replacingTitled('Calendar') },
  { name: ROUTES.ONDECK, component: PlaceholderScreen, options: titled('Ondeck') },
  { name: ROUTES.CAREER, component: PlaceholderScreen, options: titled('Career', fade) },
  { name: ROUTES.ONBOARDING, component: OnboardingPlaceholder, options: withoutHeader },
  { name: ROUTES.GETTING_STARTED, component: PlaceholderScreen, options: replacingTitled('Getting Started') },
  { name: ROUTES.WORKOUTS, component: PlaceholderScreen, options: titled('Workouts', fade) },
  { name: ROUTES.TRAINING_PLANS, component: PlaceholderScreen, options: replacingTitled('Tidewise Plans') },
  {
    name: ROUTES.DEVICES,
    component: PlaceholderScreen,
    initialParams: { gestureEnabled: false },
    options: (params) => ({ title: tStr('Devices'), gestureEnabled: params['gestureEnabled'] === true, ...fade }),
  },
  { name: ROUTES.ACCOUNT, component: PlaceholderScreen, options: titled('Account', fade) },
  { name: ROUTES.RIDE_SYNC, component: PlaceholderScreen, options: titled('Activity Sync', swipeBack) },
  { name: ROUTES.WORKOUT_PLAYER, component: PlaceholderScreen, options: () => ({ headerShown: false, ...swipeBack }) },
  { name: ROUTES.PLANS_OVERVIEW, component: PlaceholderScreen, options: () => swipeBack },
  {
    name: ROUTES.SPECIALTY_PHASE,
    component: PlaceholderScreen,
    initialParams: { isMasters: false },
    options: (params) => ({ title: String(params['title'] ?? ''), ...swipeBack }),
  },
  { name: ROUTES.PLAN_DETAILS, component: PlaceholderScreen, options: titled('Plan Details', swipeBack) },
  { name: ROUTES.BLUEPRINT, component: PlaceholderScreen, options: titled('Blueprint', swipeBack) },
  { name: ROUTES.MCT_ONBOARDING, component: PlaceholderScreen, options: titled('Menstrual Cycle Tracking', swipeBack) },
  { name: ROUTES.LOGIN, component: LoginView, options: withoutHeader },
  { name: ROUTES.WEB_ACCOUNT_ONBOARDING_FLOW, component: OnboardingPlaceholder, options: withoutHeader },
];
