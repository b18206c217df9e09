/*
 * Shows the workout library in a side panel and leads from a picked workout to scheduling it on
 * the given date. A press on a workout opens its details in a slide-over, or passes the workout to
 * the details service if that panel is already open. Tablet and phone differ in where the schedule
 * button sits: on a tablet in this panel's footer, on a phone in the footer of the details. The
 * search field and the filter button write to services that the list's side shares.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import type { FooterDescription } from '@app/components/side-panel/blocks/Footer';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import type { Workout } from '@app/domain/workouts/Workout';
import { SCHEDULE_WORKOUT_KEY, ScheduleWorkout, WORKOUT_DETAILS_KEY, WorkoutDetails } from '@app/slots/workouts';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { openFilters } from './filters/FilterView';
import { LibrarySearchInput } from './LibrarySearchInput';
import { WorkoutsList } from './list/WorkoutsList';
import { WorkoutsFilterService } from './query/WorkoutsFilterService';
import { WorkoutsViewModel } from './WorkoutsViewModel';

/** The library as a side panel, in which the rider picks a workout for a day of the calendar. */
export const CalendarWorkouts = observer(function CalendarWorkouts({ date }: { readonly date: DateTime }) {
  useSendScreenViewEvent('add_workout');
  const { viewModel } = useViewModel(WorkoutsViewModel);
  const panels = useContainer(SidePanelService);
  const details = useContainer(WorkoutDetailsService);
  const click = useClick();
  // Read during render, so the observer colours the filter icon anew when the number of chosen
  // options changes.
  const { totalSelectedFilterOptions } = useContainer(WorkoutsFilterService);

  // Keeps its identity while the services and the date stay the same, so the list does not get a
  // new press handler with each render.
  const showDetails = useCallback(
    async (workout: Workout) => {
      const subject = { type: 'workout', workout } as const;
      // Tablet and phone panels are tracked separately, so the question has to go to the one in
      // use on this device.
      const isOpen = isTablet
        ? panels.isTabletPanelOpen(WORKOUT_DETAILS_KEY, 'slideOver')
        : panels.isMobilePanelOpen(WORKOUT_DETAILS_KEY);
      // A second pick changes the content of the open panel and does not stack another on top.
      if (isOpen) return details.calculateAndSetState(subject);
      // The tablet details get no footer because this panel's own footer offers the schedule
      // button. On a phone the details bring their own.
      const footerType = isTablet ? 'none' : 'back-and-schedule';
      panels.openSlideOver(
        WorkoutDetails,
        { ...subject, footerType, variantType: 'schedule', date },
        WORKOUT_DETAILS_KEY,
      );
    },
    [panels, details, date],
  );
  // Only the date is passed on. The workout is not among the properties, so it does not come from
  // this call.
  const schedule = click('schedule', () => panels.openSlideOut(ScheduleWorkout, { date }, SCHEDULE_WORKOUT_KEY));
  // On a tablet, going back closes the slide-over with the details. On a phone the footer gets no
  // handler from here.
  const onBack = isTablet ? () => panels.closeSlideOver() : undefined;
  // The schedule button appears once the details service holds a workout. Until then, and on a
  // phone throughout, the footer has only its back button.
  const footer: FooterDescription =
    isTablet && details.workout
      ? { type: 'back-and-success', onBack, button2: { text: tStr('Schedule'), onPress: schedule } }
      : { type: 'back-only', onBack };

  const search = (
    <View style={styles.search}>
      <LibrarySearchInput isInPanel />
      <Button
        size="small"
        icon="filter"
        iconColor={totalSelectedFilterOptions > 0 ? 'blue4' : 'grey9'}
        text={tStr('Filters')}
        testID="addWorkoutFiltersButton"
        onPress={() => openFilters(panels)}
      />
    </View>
  );
  return (
    <BasicSidePanel title={tStr('Workouts')} fullSize headerChildren={search} footer={footer}>
      <WorkoutsList type="calendar" viewModel={viewModel} handleWorkoutPress={showDetails} />
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({
  search: { flexDirection: 'row', alignItems: 'center', columnGap: 8 },
});
