/*
 * Shows the library as one long list, on its own screen or in the calendar's panel. libraryRows
 * derives the rows from the view model, renderRow turns each into the filter bar, a card or a gap,
 * and ListStatus follows them with a failure, a spinner or the empty state. Scrolling feeds back:
 * near the end, the view model is asked for the next workouts. A press on a workout goes through
 * useWorkoutOpener, which reads the full workout before handleWorkoutPress gets it.
 */
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { BannerService } from '@app/components/banners/BannerService';
import { explainFailure } from '@app/components/failures/explainFailure';
import { FailedState } from '@app/components/failures/loadFailures';
import { Loading } from '@app/components/feedback/Loading';
import { LAYOUT_MAX_WIDTH } from '@app/components/layout/MaxWidthLayout';
import type { ListPosition } from '@app/components/long-list/ListScroller';
import { LongList } from '@app/components/long-list/LongList';
import { arrival } from '@app/components/motion/transitions';
import { UIStore } from '@app/components/screen-info/UIStore';
import { SIDE_PANEL_HEADER_PADDING } from '@app/components/side-panel/blocks/SidePanelHeader';
import { colors } from '@app/components/theme/colors';
import { LAYOUT_SPACING } from '@app/components/theme/layoutConstants';
import { useContainer, useNearestContainer } from '@app/core/container/useContainer';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import type { Workout } from '@app/domain/workouts/Workout';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { useWatchForRidegradesRoleSync } from '@app/widgets/levels/levelHooks';
import { WORKOUT_CARD_HEIGHT, WorkoutCard } from '@app/widgets/workout-card/WorkoutCard';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { focusFirst } from '@platform/focus/focusFirst';
import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useCallback, useMemo, useRef } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { PrimaryFilters } from '../filters/PrimaryFilters';
import type { WorkoutsViewModel } from '../WorkoutsViewModel';
import { CARD_SPACING, type LibraryRow, libraryRows } from './libraryRows';
import { TeamCard } from './TeamCard';
import { WorkoutsEmptyState } from './WorkoutsEmptyState';

/** The next page is read when the rider is this close to the end. */
const PAGING_DISTANCE = 35 * (WORKOUT_CARD_HEIGHT + CARD_SPACING);

export interface WorkoutsListProps {
  readonly viewModel: WorkoutsViewModel;
  /** Keep it the same between renders, or every card renders again. */
  readonly handleWorkoutPress: (workout: Workout) => void | Promise<void>;
  /** The library's own screen, or the panel in which the calendar picks a workout. */
  readonly type: 'workouts' | 'calendar';
}

export const WorkoutsList = observer(function WorkoutsList({ viewModel, handleWorkoutPress, type }: WorkoutsListProps) {
  const ui = useContainer(UIStore);
  const accessibility = useContainer(AccessibilityService);
  // While the levels sync, the rows are sized as if no workout had a level.
  const { isSyncing: areLevelsHidden } = useWatchForRidegradesRoleSync();
  const open = useWorkoutOpener(handleWorkoutPress);
  const isPanel = type === 'calendar';
  const inset = isPanel ? SIDE_PANEL_HEADER_PADDING : LAYOUT_SPACING;
  // The panel has the bar in every category, the library's own screen only in 'all'.
  const hasFilterBar = isPanel || viewModel.selectedWorkoutCategory === 'all';
  // useMemo keeps the same computed between renders, so get() returns the cached rows until
  // something they were built from changes. A computed made anew on each render would rebuild them
  // each time. The two flags are plain values that MobX cannot track, so they must be
  // dependencies.
  const rows = useMemo(
    () => computed(() => libraryRows(viewModel, hasFilterBar, !areLevelsHidden)),
    [viewModel, hasFilterBar, areLevelsHidden],
  ).get();

  // This function changes when `open` does, and `open` changes with handleWorkoutPress. That is
  // how an unstable handler would reach every row.
  const renderRow = useCallback(
    (row: LibraryRow) => {
      // The bar takes the inset as padding inside its scrolling content, so its fields can scroll
      // right to the edges. The cards get it as a margin. A 'space' row matches none of the types
      // below and renders an empty View.
      if (row.type === 'filters') return <PrimaryFilters inset={inset} />;
      return (
        <View style={{ marginHorizontal: inset }}>
          {row.type === 'team' && <TeamCard team={row.team} onPress={(team) => viewModel.setSelectedTeam(team)} />}
          {row.type === 'workout' && <LibraryCard workout={row.workout} marksOpenWorkout={isPanel} onPress={open} />}
        </View>
      );
    },
    [viewModel, inset, isPanel, open],
  );

  const area = useRef<View>(null);
  // A ref, since changing it needs no render. It stays true until the list unmounts, so the focus
  // is moved at most once and not again after each new page or filter.
  const hasShownWorkouts = useRef(false);
  const handlePosition = ({ visibleRows, toEnd }: ListPosition<LibraryRow>) => {
    // Comes before the early return, or paging would stop as soon as the first workouts had been
    // seen.
    if (toEnd < PAGING_DISTANCE) viewModel.getNextSetOfWorkouts();
    if (hasShownWorkouts.current || !visibleRows.some((row) => row.type === 'workout')) return;
    // Set before the conditions for the focus are tested. If a search is applied at that moment,
    // or no screen reader is on, the focus is not moved later either.
    hasShownWorkouts.current = true;
    if (accessibility.isScreenReaderEnabled && !viewModel.isSearchApplied) focusFirst(area.current, 'workoutCard');
  };
  const handleRiderScroll = (isScrolling: boolean) => {
    if (isScrolling) Keyboard.dismiss();
    ui.setIsScrolling(isScrolling);
  };

  // The column is wider than LAYOUT_MAX_WIDTH by both insets, because the margins of the cards lie
  // inside it. The list counts as empty at one row or none: without cards libraryRows returns the
  // filter bar or nothing, and a single card already makes three rows.
  return (
    <View ref={area} style={styles.area}>
      <LongList
        testID="workoutsList"
        rows={rows}
        renderRow={renderRow}
        onPosition={handlePosition}
        onRiderScroll={handleRiderScroll}
        onRefresh={() => void viewModel.refresh()}
        isRefreshing={viewModel.isRefreshing}
        columnStyle={[styles.column, { maxWidth: LAYOUT_MAX_WIDTH + 2 * inset }]}
      >
        <ListStatus viewModel={viewModel} isEmpty={rows.length <= 1} />
      </LongList>
    </View>
  );
});

/** Shown below the last card, or instead of the cards. */
const ListStatus = observer(function ListStatus(props: {
  readonly viewModel: WorkoutsViewModel;
  readonly isEmpty: boolean;
}) {
  const { viewModel, isEmpty } = props;
  // The order matters: a failure hides the spinner, and the empty state waits until nothing is
  // loading, so the rider is not told that there are no workouts while they are still being read.
  // A failure can also appear below cards that are already listed.
  if (viewModel.failure) {
    return (
      <FailedState
        heading={tStr('Workouts could not be loaded')}
        text={explainFailure(viewModel.failure)}
        onRetry={() => viewModel.retry()}
      />
    );
  }
  if (viewModel.isLoading) return <Loading style={styles.late} />;
  return isEmpty && <WorkoutsEmptyState viewModel={viewModel} />;
});

interface LibraryCardProps {
  readonly workout: PartialWorkout;
  readonly marksOpenWorkout: boolean;
  readonly onPress: (workoutId: number) => Promise<void>;
}

const LibraryCard = observer(function LibraryCard({ workout, marksOpenWorkout, onPress }: LibraryCardProps) {
  const details = useContainer(WorkoutDetailsService);
  // Outside the panel the first operand is false, so the open workout is not even read and a
  // change of it does not render these cards again.
  const borderColor = marksOpenWorkout && details.workout?.id === workout.id ? 'red' : 'default';
  return <WorkoutCard item={workout} cardProps={{ borderColor, onPress: () => void onPress(workout.id) }} />;
});

/** A card holds only a summary, so a press first reads the whole workout. A second press meanwhile opens nothing. */
function useWorkoutOpener(show: WorkoutsListProps['handleWorkoutPress']): (workoutId: number) => Promise<void> {
  const container = useNearestContainer();
  // A ref and not state, because it must change at once: a second press can come before the next
  // render. All cards of the list share it.
  const isOpening = useRef(false);
  return useCallback(
    async (workoutId: number) => {
      if (isOpening.current) return;
      isOpening.current = true;
      Keyboard.dismiss();
      try {
        const workout = await container.get(IWorkoutServiceType).get(workoutId);
        // A missing workout is turned into an error, so that it ends in the same log entry and
        // banner as a failed read.
        if (!workout) throw new Error(`There is no workout ${workoutId}`);
        // Awaited so that presses stay blocked until the handler is done, and so that its failure
        // is caught here too. A handler that returns nothing works as well.
        await show(workout);
      } catch (failure) {
        container.get(TaggedLogger, 'WorkoutsList').log('could not open a workout', failure);
        container.get(BannerService).calendar.show(tStr('There was an error fetching the workout'), true);
      } finally {
        // Runs after success and failure alike. Without it, one failed read would block every
        // later press.
        isOpening.current = false;
      }
    },
    [container, show],
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, backgroundColor: colors.grey1 },
  column: { width: '100%', alignSelf: 'center' },
  // Most answers come within a few frames. A spinner for those would only flicker.
  late: arrival({ opacity: 0 }, 150, 'ease-out', 200),
});
