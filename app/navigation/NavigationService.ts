/*
 * Stands between the application and the stack of screens, and mirrors the state of both the stack
 * and the main menu in MobX fields. Commands go out to the attached navigator or drawer and do
 * nothing while none is attached. The route fields are not changed by the commands themselves: the
 * navigator reports its new state, `setRoutes` copies it, and the blur and focus listeners then
 * hear of a changed route. The menu works the same way, as its open flag changes only when
 * `setIsDrawerOpen` is called.
 */
import { inject } from '@app/core/container/inject';
import { makeAutoObservable, reaction } from 'mobx';
import { BackHandlerService, MAIN_MENU } from './BackHandlerService';
import { Navigator } from './Navigator';
import { LOCKED_DRAWER_ROUTE_NAMES, type ParamsArgument, type Route, type RouteName, ROUTES } from './routes';
import type { DrawerRef, NavigationState, TopLevelNavigator } from './TopLevelNavigator';
import { WorkoutsNavigationStateService } from './WorkoutsNavigationStateService';

type RouteListener = (route: string) => void;

/** Moves between screens, opens and closes the main menu, and knows the current route. */
export class NavigationService {
  static readonly singleton = true;

  readonly navigateTo = new Navigator(this);
  onNavigateBack: (() => void) | null = null;
  topLevelNavigator: TopLevelNavigator | null = null;
  drawer: DrawerRef | null = null;
  _isDrawerOpen = false;
  routes: string[] = [];
  currentRoute = '';
  currentTopLevelRouteName = '';
  /** The route directly below the focused one, but never the bottom one. */
  previousRoute: string | undefined = undefined;
  index = 0;

  private readonly focusListeners = new Set<RouteListener>();
  private readonly blurListeners = new Set<RouteListener>();
  private stopListening: (() => void) | null = null;

  constructor(
    private readonly library = inject.ofRider(WorkoutsNavigationStateService),
    backHandlers = BackHandlerService.getInstance(),
  ) {
    // With `deep: false` MobX tracks assignments to the fields, not changes inside their values.
    // `routes` must therefore be replaced, never altered in place.
    makeAutoObservable(this, {}, { deep: false });
    // A reaction runs on changes of the flag, not at the start, so each Back handler added on
    // opening is matched by one removal on closing.
    reaction(
      () => this.isDrawerOpen,
      (isOpen) => {
        if (isOpen) backHandlers.subscribe(MAIN_MENU, () => this.closeMainMenu());
        else backHandlers.unsubscribe(MAIN_MENU);
      },
    );
  }

  setIsDrawerOpen(isOpen: boolean): void {
    this._isDrawerOpen = isOpen;
  }

  setRoutes(names: readonly string[], index: number): void {
    const left = this.currentRoute;
    this.routes = [...names];
    this.index = index;
    this.currentRoute = names[index] ?? '';
    this.currentTopLevelRouteName = names[0] ?? '';
    // At index 2 this is the route at index 1; at index 1 the route below is the bottom one, so
    // there is none.
    this.previousRoute = index - 1 > 0 ? names[index - 1] : undefined;
    // All fields are up to date before a listener runs. If a second route of the same name comes
    // on top, the fields change but no listener is called.
    if (left === this.currentRoute) return;
    for (const listener of this.blurListeners) listener(left);
    for (const listener of this.focusListeners) listener(this.currentRoute);
  }

  /** A new route on top, even if one of that name is in the stack. */
  push<Name extends RouteName>(route: Name, ...[params]: ParamsArgument<Name>): void {
    this.topLevelNavigator?.push(route, params);
  }

  /**
   * Unlike `navigate`, this leaves the main menu as it is.
   */
  lowLevelNavigate<Name extends RouteName>(route: Name, ...[params]: ParamsArgument<Name>): void {
    this.topLevelNavigator?.navigate(route, params);
  }

  navigate<Name extends RouteName>(route: Name, ...[params]: ParamsArgument<Name>): void {
    this.closeMainMenu();
    this.topLevelNavigator?.navigate(route, params);
  }

  getRootState(): NavigationState | undefined {
    return this.topLevelNavigator?.getRootState();
  }

  resetNavigationState(state: { readonly index: number; readonly routes: readonly Route[] }): void {
    this.closeMainMenu();
    this.topLevelNavigator?.reset(state);
  }

  navigateToRootRoute<Name extends RouteName>(name: Name, ...[params]: ParamsArgument<Name>): void {
    this.closeMainMenu();
    this.topLevelNavigator?.reset({ index: 0, routes: [{ name, params }] });
  }

  /** Runs once, after the next time the rider has gone back. */
  setOnNavigateBack(callback: (() => void) | null): void {
    // There is room for one callback: a later call replaces the earlier one, and null cancels it.
    this.onNavigateBack = callback;
  }

  /** On the bottom screen there is nowhere to go: only the browser can leave the application. */
  goBack(): void {
    // When there is no way back, the callback stays in place for a later call.
    if (!this.canGoBack) return;
    this.topLevelNavigator?.goBack();
    const callback = this.onNavigateBack;
    // Cleared before the call, so that the callback can set a new one for the next time back.
    this.onNavigateBack = null;
    callback?.();
  }

  toggleMainMenu(): void {
    if (this.isDrawerOpen) this.closeMainMenu();
    else this.drawer?.openDrawer();
  }

  closeMainMenu(): void {
    this.drawer?.closeDrawer();
  }

  subscribeToFocusAndBlurEvents(onFocus: RouteListener, onBlur: RouteListener): void {
    this.focusListeners.add(onFocus);
    this.blurListeners.add(onBlur);
  }

  /**
   * Needs the same function objects that were subscribed, since the sets compare by identity.
   */
  unsubscribeToFocusAndBlurEvents(onFocus: RouteListener, onBlur: RouteListener): void {
    this.focusListeners.delete(onFocus);
    this.blurListeners.delete(onBlur);
  }

  setTopLevelNavigator(navigator: TopLevelNavigator | null): void {
    // The old navigator must be silenced first, or its later reports would overwrite the routes of
    // the new one. With null the last known routes remain.
    this.stopListening?.();
    this.stopListening = null;
    this.topLevelNavigator = navigator;
    if (!navigator) return;
    const copy = (state: NavigationState | undefined) =>
      this.setRoutes(state?.routes.map((route) => route.name) ?? [], state?.index ?? 0);
    // Takes over the state that the stack has already, without waiting for its next report. A
    // stack without a state gives an empty current route, which also locks the drawer.
    copy(navigator.getRootState());
    this.stopListening = navigator.addStateListener(copy);
  }

  setDrawerRef(drawer: DrawerRef | null): void {
    this.drawer = drawer;
  }

  get isDrawerOpen(): boolean {
    return this._isDrawerOpen;
  }

  /** The menu cannot be swiped open; the header's button still opens it. */
  get isDrawerLocked(): boolean {
    const isAbovePlayer = this.previousRoute === ROUTES.WORKOUT_PLAYER;
    switch (this.currentRoute) {
      case '':
        return true;
      case ROUTES.WORKOUTS:
        // Without a library state the category counts as `all`, so the menu is not locked.
        return !['all', 'ondeck'].includes(this.library()?.selectedWorkoutCategory ?? 'all');
      case ROUTES.DEVICES:
      case ROUTES.ACCOUNT:
        return isAbovePlayer;
      default:
        return (LOCKED_DRAWER_ROUTE_NAMES() as string[]).includes(this.currentRoute);
    }
  }

  get isWorkoutLoaded(): boolean {
    return this.currentRoute === ROUTES.WORKOUT_PLAYER;
  }

  /** Follows the stack: `index` changes with every move. */
  get canGoBack(): boolean {
    // Reading `index` makes MobX work this out again after a move; the navigator's own answer is
    // not something it can be relied on to track.
    return this.index >= 0 && (this.topLevelNavigator?.canGoBack() ?? false);
  }
}
