/*
 * Shows the library as a strip of category tabs above a list, and opens a details panel for the
 * workout that is pressed. The selected category lives in the view model: the route parameter, the
 * tabs and the back handler set it there, and the tabs and the screen view event follow it. The
 * list gets the same view model, so this component starts no reads itself.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useClick } from '@app/components/analytics/useClick';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import { utcNow } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { Workout } from '@app/domain/workouts/Workout';
import { WORKOUTS } from '@app/navigation/BackHandlerService';
import { useBackWhileFocused } from '@app/navigation/backHooks';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useRouteParams } from '@app/navigation/useRouteParams';
import type { WorkoutCategory } from '@app/navigation/WorkoutsNavigationStateService';
import { WorkoutDetails } from '@app/slots/workouts';
import { Navigator, NavigatorButton } from '@app/widgets/details/Navigator';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect } from 'react';
import { Keyboard, ScrollView, StyleSheet, View } from 'react-native';
import { WorkoutsList } from './list/WorkoutsList';
import { WorkoutsViewModel } from './WorkoutsViewModel';

/**
 * The tabs appear in this order. Titles are functions, so that each is translated when the tabs
 * render and not once when the module loads.
 */
const CATEGORIES: readonly { category: WorkoutCategory; title: () => string; screenName: string }[] = [
  { category: 'all', title: () => tStr('All'), screenName: 'workouts' },
  { category: 'favorites', title: () => tStr('Favorites'), screenName: 'favorite_workouts' },
  { category: 'teams', title: () => tStr('Teams'), screenName: 'team_workouts' },
  { category: 'custom', title: () => tStr('Custom'), screenName: 'custom_workouts' },
];

/** The workout library. Its search field and filter button are in the route's header. */
export const WorkoutsScreen = observer(function WorkoutsScreen() {
  const { workoutCategory } = useRouteParams(ROUTES.WORKOUTS);
  const { viewModel } = useViewModel(WorkoutsViewModel);
  const navigation = useContainer(NavigationService);
  const panels = useContainer(SidePanelService);
  const dates = useDateFormatter();

  // This changes observable state, so it runs in an effect and not during render. Selecting a
  // category also clears the team and the search, so a route that names no category must leave the
  // view model alone.
  useEffect(() => {
    if (workoutCategory) viewModel.setSelectedWorkoutCategory(workoutCategory);
  }, [viewModel, workoutCategory]);
  // The event name follows the category, so a change of tab changes the name that is passed on.
  // The fallback is the name that 'all' has.
  const shown = CATEGORIES.find(({ category }) => category === viewModel.selectedWorkoutCategory);
  useSendScreenViewEvent(shown?.screenName ?? 'workouts');

  // Back leads to the 'all' tab before it leaves the library: from 'favorites' the first press
  // selects 'all', and the second opens the career route.
  useBackWhileFocused(WORKOUTS, () => {
    if (viewModel.selectedWorkoutCategory === 'all') navigation.navigateToRootRoute(ROUTES.CAREER);
    else viewModel.setSelectedWorkoutCategory('all');
  });

  // The callback stays the same between renders while panels and dates do, so the list is not
  // handed a new handler each time. The time is read at the press, so a screen left open overnight
  // still passes the current day.
  const openDetails = useCallback(
    (workout: Workout) =>
      panels.openPrimary(WorkoutDetails, {
        type: 'workout',
        workout,
        footerType: 'schedule-and-load',
        variantType: 'schedule',
        date: dates.withTz(utcNow()),
      }),
    [panels, dates],
  );

  return (
    <View style={styles.screen}>
      <WorkoutCategoryTabs viewModel={viewModel} />
      <WorkoutsList type="workouts" viewModel={viewModel} handleWorkoutPress={openDetails} />
    </View>
  );
});

const WorkoutCategoryTabs = observer(function WorkoutCategoryTabs({
  viewModel,
}: {
  readonly viewModel: WorkoutsViewModel;
}) {
  const click = useClick();
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.tabs}
      contentContainerStyle={styles.centred}
    >
      <Navigator>
        {CATEGORIES.map(({ category, title }) => (
          <NavigatorButton
            key={category}
            text={title()}
            isSelected={category === viewModel.selectedWorkoutCategory}
            onPress={click(category, () => {
              // Choosing a tab ends a search: the keyboard closes here, and the call below clears
              // the query along with the team.
              Keyboard.dismiss();
              viewModel.setSelectedWorkoutCategory(category);
            })}
          />
        ))}
      </Navigator>
    </ScrollView>
  );
});

/**
 * A ScrollView grows and shrinks by default, so the tab strip turns both off to keep its own
 * height and leave the rest to the list. The content may still grow, which centres the tabs when
 * they are narrower than the screen.
 */
const styles = StyleSheet.create({
  // The navigator would otherwise let the screen grow to the length of its list.
  screen: { ...StyleSheet.absoluteFill },
  tabs: {
    flexGrow: 0,
    flexShrink: 0,
    backgroundColor: colors.black,
    borderBottomWidth: 1,
    borderBottomColor: colors.grey3,
  },
  centred: { flexGrow: 1, justifyContent: 'center' },
});
