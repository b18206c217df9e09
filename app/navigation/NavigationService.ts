import { inject } from '@app/core/container/inject';
import { makeAutoObservable, observableRef, reaction } from 'mobx';
import { BackHandlerService, MAIN_MENU } from './BackHandlerService';
import { Navigator } from './Navigator';
import { LOCKED_DRAWER_ROUTE_NAMES, type ParamsArgument, type Route, type RouteName, ROUTES } from './routes';
import type { DrawerRef, NavigationState, TopLevelNavigator } from './TopLevelNavigator';
import { WorkoutsNavigationStateService } from './WorkoutsNavigationStateService';

/** Moves between screens, opens and closes the main menu, and knows the current route. */
export class NavigationService {
  static readonly singleton = true;

  readonly navigateTo = new Navigator(this);
  topLevelNavigator: TopLevelNavigator | null = null;
  drawer: DrawerRef | null = null;
  _isDrawerOpen = false;
  routes: string[] = [];
  currentRoute = '';
  currentTopLevelRouteName = '';
  /** The route directly below the focused one, but never the bottom one. */
  previousRoute: string | undefined = undefined;
  index = 0;

  private stopListening: (() => void) | null = null;

  constructor(
    readonly workoutsNavigationStateService = inject(WorkoutsNavigationStateService),
    backHandlers = BackHandlerService.getInstance(),
  ) {
    makeAutoObservable<this, 'stopListening'>(this, {
      workoutsNavigationStateService: false,
      navigateTo: false,
      routes: false,
      topLevelNavigator: observableRef,
      drawer: observableRef,
      stopListening: false,
    });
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
    this.routes = [...names];
    this.index = index;
    this.currentRoute = names[index] ?? '';
    this.currentTopLevelRouteName = names[0] ?? '';
    this.previousRoute = index - 1 > 0 ? names[index - 1] : undefined;
  }

  /** A new route on top, even if one of that name is in the stack. */
  push<Name extends RouteName>(route: Name, ...[params]: ParamsArgument<Name>): void {
    this.topLevelNavigator?.push(route, params);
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

  /** At the bottom of the stack there is nowhere to go: a page cannot close itself. */
  goBack(): void {
    if (!this.canGoBack) return;
    this.topLevelNavigator?.goBack();
  }

  toggleMainMenu(): void {
    if (this.isDrawerOpen) this.closeMainMenu();
    else this.drawer?.openDrawer();
  }

  closeMainMenu(): void {
    this.drawer?.closeDrawer();
  }

  setTopLevelNavigator(navigator: TopLevelNavigator | null): void {
    this.stopListening?.();
    this.stopListening = null;
    this.topLevelNavigator = navigator;
    if (!navigator) return;
    const copy = (state: NavigationState | undefined) =>
      this.setRoutes(state?.routes.map((route) => route.name) ?? [], state?.index ?? 0);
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
    const { selectedWorkoutCategory } = this.workoutsNavigationStateService;
    const isAbovePlayer = this.previousRoute === ROUTES.WORKOUT_PLAYER;
    switch (this.currentRoute) {
      case '':
        return true;
      case ROUTES.WORKOUTS:
        return selectedWorkoutCategory !== 'all' && selectedWorkoutCategory !== 'ondeck';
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
    return this.index >= 0 && (this.topLevelNavigator?.canGoBack() ?? false);
  }
}
