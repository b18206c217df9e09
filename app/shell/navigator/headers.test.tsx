/*
 * Checks what the top of the screen shows: the style and visibility that `StatusBarService`
 * derives from theme, orientation and route, and the behaviour of `WorkoutsHeader` in a rendered
 * tree. The header tests start from `showWorkoutsHeader`, which fills a fresh container and
 * returns the objects that the assertions look at. Events go in through the DOM, and results are
 * read from the services or the mocks.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { Analytics } from '@app/components/analytics/Analytics';
import { StatusBarService } from '@app/components/headers/StatusBarService';
import type { UIStore } from '@app/components/screen-info/UIStore';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { colors } from '@app/components/theme/colors';
import { Container } from '@app/core/container/Container';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { WorkoutsFilterService } from '@app/views/workouts/query/WorkoutsFilterService';
import { WorkoutsListService } from '@app/views/workouts/query/WorkoutsListService';
import { WorkoutsHeader } from '@app/views/workouts/WorkoutsHeader';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, describe, expect, it, test, vi } from 'vitest';
// @vitest-environment document

vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0 }) }));

// Unmounts the header of the last test; otherwise a query by role could find two buttons of the
// same name.
afterEach(cleanup);

describe('StatusBarService', () => {
  const make = (theme: 'dark' | 'light', isLandscape: boolean, currentRoute: string) =>
    new StatusBarService({ theme, screenInfo: { isLandscape } } as UIStore, { currentRoute });

  // Without an override the theme decides; with one, the brightness of the colour does. So white
  // on a dark theme needs dark content, while a dark red keeps the light content.
  test.each([
    ['dark', undefined, 'light-content'],
    ['dark', '#ffffff', 'dark-content'],
    ['dark', '#cc0000', 'light-content'],
    ['light', undefined, 'dark-content'],
  ] as const)('on a %s theme with %s behind it, its style is %s', (theme, override, style) => {
    const statusBar = make(theme, false, ROUTES.CALENDAR);
    if (override) statusBar.overrideBackgroundColor(override);
    expect(statusBar.barStyle).toBe(style);
    // Clearing must also work in the rows that set no override, and brings back the theme's own
    // colour.
    statusBar.clearBackgroundColorOverride();
    expect(statusBar.backgroundColor).toBe(theme === 'dark' ? colors.black : colors.white);
  });

  // Both conditions are needed: each of the last two cases drops one of them, and the bar stays
  // visible.
  it('hides for a player on its side alone', () => {
    expect(make('dark', true, ROUTES.WORKOUT_PLAYER).isHidden).toBe(true);
    expect(make('dark', false, ROUTES.WORKOUT_PLAYER).isHidden).toBe(false);
    expect(make('dark', true, ROUTES.CALENDAR).isHidden).toBe(false);
  });
});

/**
 * The constants must be bound before `render`, because the header is given its services from this
 * container. The filter service and the side panels are resolved from the container itself, so the
 * tests see their real state change.
 */
function showWorkoutsHeader() {
  const container = new Container();
  container.beginSignIn();
  const library = container.get(WorkoutsFilterService);
  const category = new WorkoutsNavigationStateService();
  const navigation = { currentRoute: ROUTES.WORKOUTS, canGoBack: false, goBack: vi.fn(), toggleMainMenu: vi.fn() };
  // This count reappears in the placeholder by which the first test finds the field.
  container.bind(WorkoutsListService).toConstant({ totalAvailableRecords: 224 } as WorkoutsListService);
  container.bind(WorkoutsNavigationStateService).toConstant(category);
  container.bind(NavigationService).toConstant(navigation as unknown as NavigationService);
  container.bind(AccessibilityService).toConstant({ isViewFocused: true } as AccessibilityService);
  container.bind(Analytics).toConstant({ logClickEvent: async () => {} } as unknown as Analytics);
  render(<ContainerProvider container={container}>{() => <WorkoutsHeader />}</ContainerProvider>);
  return { library, category, navigation, panels: container.get(SidePanelService) };
}

const button = (name: string) => screen.getByRole('button', { name });

describe('WorkoutsHeader', () => {
  it('searches the library, and clears the search', () => {
    const { library, panels } = showWorkoutsHeader();
    const field = screen.getByPlaceholderText('Search 224 Workouts');
    expect(screen.queryByRole('button', { name: 'Clear Search' })).toBeNull();
    fireEvent.change(field, { target: { value: 'abc' } });
    expect(library.query).toBe('abc');
    fireEvent.click(button('Clear Search'));
    expect(library.query).toBe('');
    fireEvent.click(button('Filters'));
    expect(panels.isTabletPanelOpen('FilterView', 'slideOver')).toBe(true);
  });

  it('empties the search by Escape, which is Back once it is empty', () => {
    const { library } = showWorkoutsHeader();
    const field = screen.getByRole('searchbox');
    fireEvent.change(field, { target: { value: 'abc' } });
    // `fireEvent` returns false when a handler prevented the default action, so true means that
    // the header left the key to others, here as Back.
    const isBack = (init = {}) => fireEvent.keyDown(field, { key: 'Escape', ...init });
    // Here it only ends the typing of a character that takes several keys.
    isBack({ isComposing: true });
    expect(library.query).toBe('abc');
    // The array is evaluated from left to right: the first Escape is consumed, the query is then
    // empty, and the second Escape passes through.
    expect([isBack(), library.query, isBack()]).toEqual([false, '', true]);
  });

  it('leaves a selected team before it leaves the library', () => {
    const { category, navigation } = showWorkoutsHeader();
    fireEvent.click(button('Open menu'));
    expect(navigation.toggleMainMenu).toHaveBeenCalledOnce();
    // The category changes outside any DOM event, so `act` is needed to have the header rendered
    // again before Back is looked up.
    act(() => {
      category.setSelectedWorkoutCategory('teams');
      category.setSelectedTeam({ name: 'Hill Climbers' } as never);
    });
    // The same header offered "Open menu" before the team was selected. Back now clears the team
    // only, and the stack is left as it was.
    fireEvent.click(button('Back'));
    expect(category.team).toBeNull();
    expect(navigation.goBack).not.toHaveBeenCalled();
  });
});
