import { Token } from '@app/core/container/Token';
import type { RouteParameters } from './matchLaunchLink';

/** What the choice of the first screen needs of the navigation. */
export interface IRouteNavigator {
  navigate(route: string, params?: RouteParameters): void;
  navigateToRootRoute(route: string, params?: RouteParameters): void;
  resetNavigationState(state: {
    readonly index: number;
    readonly routes: { readonly name: string; readonly params?: RouteParameters }[];
  }): void;
}

export const IRouteNavigatorType = Token.for<IRouteNavigator>('RouteNavigator');
