/*
 * These tests run the navigation service and the back handlers without a screen. A small stack of
 * route names stands in for the navigator and reports each change to one listener, which is how
 * the service learns its current route. The menu works the same way round: the service asks the
 * drawer to open or close, and the drawer reports the new state back. Presses of the back button
 * come from a `BackPress` that the tests hold themselves. The last test is about types and has its
 * effect in the type checker.
 */
import { BackPress } from '@platform/back-press/BackPress';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { BackHandlerService } from './BackHandlerService';
import { NavigationService } from './NavigationService';
import { ROUTES } from './routes';
import type { NavigationState, TopLevelNavigator } from './TopLevelNavigator';
import { WorkoutsNavigationStateService } from './WorkoutsNavigationStateService';

/** A stack of route names that behaves as the navigator does. */
function fakeNavigator(): TopLevelNavigator {
  let names = ['initial-url-check'];
  // Does nothing until a listener is added, so a change may come earlier.
  let listener = (_state: NavigationState) => {};
  const state = () => ({ index: names.length - 1, routes: names.map((name) => ({ name })) });
  // The names are replaced before the listener is told, so a listener that asks for the root state
  // gets the new stack.
  const change = (next: string[]) => {
    names = next;
    listener(state());
  };
  return {
    push: (route) => change([...names, route]),
    // A route that is in the stack already is returned to, and all above it is dropped: from
    // calendar, workout-player, devices, navigating to workout-player keeps the first two. `push`
    // adds a second entry instead.
    navigate: (route) => change(names.includes(route) ? names.slice(0, names.indexOf(route) + 1) : [...names, route]),
    reset: ({ routes }) => change(routes.map(({ name }) => name)),
    getRootState: state,
    canGoBack: () => names.length > 1,
    // At the bottom this would leave an empty stack with the index -1, so the caller has to ask
    // `canGoBack` first.
    goBack: () => change(names.slice(0, -1)),
    addStateListener: (next) => {
      listener = next;
      return () => (listener = () => {});
    },
  };
}

describe('NavigationService', () => {
  let button: BackPress;
  let library: WorkoutsNavigationStateService;
  let navigation: NavigationService;

  beforeEach(() => {
    button = new BackPress();
    library = new WorkoutsNavigationStateService();
    navigation = new NavigationService(() => library, new BackHandlerService(button));
    navigation.setTopLevelNavigator(fakeNavigator());
    // The service must be told by the drawer itself, as `isDrawerOpen` is expected to change after
    // a request to open or close.
    navigation.setDrawerRef({
      openDrawer: () => navigation.setIsDrawerOpen(true),
      closeDrawer: () => navigation.setIsDrawerOpen(false),
    });
  });

  it('follows the stack, and names a previous route only above the bottom', () => {
    navigation.navigateToRootRoute('calendar');
    navigation.navigate('workout-player', { id: 1 });
    // The calendar lies beneath at index 0, yet it does not count as a previous route. Only from
    // index 2 on is one named.
    expect(navigation).toMatchObject({ currentRoute: 'workout-player', index: 1, previousRoute: undefined });
    navigation.push('devices');
    expect(navigation).toMatchObject({ currentTopLevelRouteName: 'calendar', previousRoute: 'workout-player' });
    navigation.navigate('workout-player', { id: 1 });
    expect(navigation.routes).toEqual(['calendar', 'workout-player']);
  });

  it('calls back once after going back, and stays put at the bottom', () => {
    const callback = vi.fn();
    navigation.navigateToRootRoute('account');
    navigation.setOnNavigateBack(callback);
    navigation.goBack();
    // The attempt at the bottom neither calls the callback nor uses it up: it is still there for
    // the first real step back below. The second step back finds it gone.
    expect(callback).not.toHaveBeenCalled();

    navigation.navigate('rideSync');
    navigation.goBack();
    navigation.navigate('rideSync');
    navigation.goBack();
    expect(callback).toHaveBeenCalledOnce();
    expect(navigation.currentRoute).toBe('account');
  });

  it('navigates beneath the open menu when asked to', () => {
    navigation.navigateToRootRoute('calendar');
    navigation.toggleMainMenu();
    // `lowLevelNavigate` changes the stack and leaves the menu as it is, whereas `navigate` also
    // closes it.
    navigation.lowLevelNavigate('devices');
    expect([navigation.currentRoute, navigation.isDrawerOpen]).toEqual(['devices', true]);
    navigation.navigate('calendar');
    expect([navigation.currentRoute, navigation.isDrawerOpen]).toEqual(['calendar', false]);
  });

  it('closes the open menu with the back button, and nothing else', () => {
    const screen = vi.fn(() => true);
    // The screen listens before the menu opens, and still the menu takes the first press. The
    // second press, with the menu closed, reaches the screen.
    button.addListener(screen);
    navigation.toggleMainMenu();
    button.press();
    expect(navigation.isDrawerOpen).toBe(false);
    expect(screen).not.toHaveBeenCalled();
    button.press();
    expect(screen).toHaveBeenCalledOnce();
  });

  // The lock depends on more than the route. The library is free with the category `all` and
  // locked with `teams`; `devices` is free at the bottom of the stack and locked at index 2; an
  // empty stack is locked.
  it.each([
    { stack: ['workouts'], category: 'all', locked: false },
    { stack: ['workouts'], category: 'teams', locked: true },
    { stack: ['devices'], category: 'all', locked: false },
    { stack: ['calendar', 'workout-player', 'devices'], category: 'all', locked: true },
    { stack: ['training-plans', 'plan-details'], category: 'all', locked: true },
    { stack: [], category: 'all', locked: true },
  ] as const)('locks the menu on $stack with category $category: $locked', ({ stack, category, locked }) => {
    library.setSelectedWorkoutCategory(category);
    // For an empty stack the length gives -1, which is raised to 0.
    navigation.setRoutes(stack, Math.max(0, stack.length - 1));
    expect(navigation.isDrawerLocked).toBe(locked);
  });
});

describe('BackHandlerService', () => {
  it('closes a panel before it leaves a section that loaded beneath it', () => {
    const button = new BackPress();
    const service = new BackHandlerService(button);
    const taken: string[] = [];
    // `push` returns the new length, so the comparison is true for each press that gets here. None
    // does, because the service takes both.
    button.addListener(() => taken.push('fallback') > 0, 'fallback');
    // The section subscribes after the panel, as when it loads late. If the latest subscriber
    // simply won, `calendar` would get the first press.
    for (const key of ['primary-panel-0', 'calendar']) service.subscribe(key, () => taken.push(key));
    button.press();
    service.unsubscribeAllMobilePanels();
    button.press();
    expect(taken).toEqual(['primary-panel-0', 'calendar']);
  });

  it('removes level by level, and panels as a group', () => {
    const button = new BackPress();
    const service = new BackHandlerService(button);
    const taken: string[] = [];
    for (const key of ['calendar', 'primary-panel-0', 'slideOver-panel-1', 'modal', 'modal']) {
      service.subscribe(key, () => taken.push(key));
    }
    service.unsubscribeAll('modal');
    // Takes away the uppermost panel, `slideOver-panel-1`, and not the one that subscribed first.
    // Both `modal` handlers went with the call before, so the next press falls to
    // `primary-panel-0`.
    service.unsubscribeFirstMobilePanel();
    button.press();
    service.unsubscribeAllMobilePanels();
    button.press();
    expect(taken).toEqual(['primary-panel-0', 'calendar']);
    // A level without handlers leaves no key behind, and a press does not remove the handler it
    // calls.
    expect(Object.keys(service.subscriptions)).toEqual(['calendar']);
  });
});

// Each expected error is itself an error for the type checker once the line below it compiles, so
// loosened parameter types are noticed there. The calls are also executed, on a service that has
// no navigator, and must not throw.
it('refuses wrong route parameters at compile time', () => {
  const navigation = new NavigationService(() => null);
  navigation.navigate(ROUTES.CALENDAR, { hasInvalidBiometrics: true });
  // @ts-expect-error The player needs an id.
  navigation.navigate(ROUTES.WORKOUT_PLAYER);
  // @ts-expect-error The parameter is named `id`.
  navigation.push(ROUTES.WORKOUT_PLAYER, { workoutId: 1 });
  // @ts-expect-error The library has no such category.
  navigation.navigateToRootRoute(ROUTES.WORKOUTS, { workoutCategory: 'favourite' });
  // @ts-expect-error This route takes no parameters.
  navigation.navigate(ROUTES.CAREER, { id: 1 });
  // @ts-expect-error The player needs an id.
  navigation.resetNavigationState({ index: 0, routes: [{ name: ROUTES.WORKOUT_PLAYER }] });
});
