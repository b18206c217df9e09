/*
 * Puts a React Navigation container behind the small interface that the navigation service works
 * with. Commands become dispatched actions, while states travel the other way through
 * `toNavigationState`, which keeps only the name and params of each route.
 */
import type { NavigationState, TopLevelNavigator } from '@app/navigation/TopLevelNavigator';
import { CommonActions, type NavigationContainerRef, type ParamListBase, StackActions } from '@react-navigation/native';

/** Lets the navigation service drive the library's container. */
export function adaptNavigationContainer(container: NavigationContainerRef<ParamListBase>): TopLevelNavigator {
  return {
    push: (route, params) => container.dispatch(StackActions.push(route, params)),
    // With `pop`, navigating to a route already in the stack goes back to it instead of adding a
    // second copy.
    navigate: (route, params) => container.dispatch(CommonActions.navigate(route, params, { pop: true })),
    reset: ({ index, routes }) =>
      container.dispatch(CommonActions.reset({ index, routes: routes.map((route) => ({ ...route })) })),
    getRootState: () => toNavigationState(container.getRootState()),
    canGoBack: () => container.isReady() && container.canGoBack(),
    goBack: () => container.goBack(),
    addStateListener: (listener) =>
      container.addListener('state', ({ data }) => listener(toNavigationState(data.state))),
  };
}

interface LibraryState {
  readonly index?: number;
  readonly routes: readonly { readonly name: string; readonly params?: object }[];
}

function toNavigationState(state: LibraryState | undefined): NavigationState | undefined {
  if (!state) return undefined;
  const routes = state.routes.map(({ name, params }) => ({ name, params }));
  // A partial state may lack an index. The last route then counts as current: three routes give 2.
  return { index: state.index ?? routes.length - 1, routes };
}
