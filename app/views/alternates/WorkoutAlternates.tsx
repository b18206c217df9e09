/*
 * Loads the workouts that could replace the given one and lists those that fit a chosen duration
 * and difficulty. The loading hook gathers recommendations and recovery workouts, rates them
 * together with the shown workout, and derives the opening choice from the result. The list
 * component keeps the current choice as its state and filters the loaded candidates again on each
 * render, so changing a picker triggers no new request. Pressing a card fetches the full workout
 * by id and hands it to the details panel through a shared service.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { FailedState } from '@app/components/failures/loadFailures';
import { Loading } from '@app/components/feedback/Loading';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import type { Workout } from '@app/domain/workouts/Workout';
import { WorkoutRecommenderEndpoint } from '@app/domain/workouts/WorkoutRecommenderEndpoint';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { WorkoutCard } from '@app/widgets/workout-card/WorkoutCard';
import { ALL_DURATIONS, getDifficultyOptions, getDurationOptions } from '@app/widgets/workout-choice/choiceOptions';
import { DifficultyPicker, DurationPicker } from '@app/widgets/workout-choice/choicePickers';
import { WorkoutDetailsService } from '@app/widgets/workout-details/WorkoutDetailsService';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import {
  type AlternateChoice,
  type Alternates,
  initialChoice,
  matchingAlternates,
  widened,
  withLevel,
} from './alternateChoice';
import { ALTERNATE_DETAILS_KEY, WorkoutAlternateDetails } from './WorkoutAlternateDetails';

/** Other workouts that could take the place of this one. */
export const WorkoutAlternates = observer(function WorkoutAlternates({ workout }: { readonly workout: Workout }) {
  const { value: alternates, hasFailed, retry } = useWorkoutAlternates(workout);
  // Loaded data is tested before the failure flag, so the failure message appears when there is no
  // value to show.
  if (alternates) return <AlternatesList {...alternates} />;
  if (!hasFailed) {
    return (
      <View style={styles.loading}>
        <Loading />
      </View>
    );
  }
  return (
    <FailedState
      heading={tStr('Workouts could not be loaded')}
      text={tStr('Check your network, then try again.')}
      onRetry={retry}
    />
  );
});

function useWorkoutAlternates(workout: Workout) {
  const levels = useContainer(CyclingRungmarkService);
  const recommender = useContainer(WorkoutRecommenderEndpoint);
  const summaries = useContainer(IPartialWorkoutServiceType);
  // The opening choice needs both the finished candidate list and the level of the shown workout,
  // because a length without candidates is given up for all durations.
  return useLoaded(workout, async (shown): Promise<AlternatesListProps> => {
    const alternates = await loadAlternates(shown);
    return { alternates, initial: initialChoice(alternates, await withLevel(shown)) };
  });

  async function loadAlternates(shown: Workout): Promise<Alternates> {
    const { progressionId } = await shown.loadLevel();
    // Has to finish before levelIn, which is read synchronously on the next line.
    await levels.load();
    const memberLevel = progressionId && levels.levelIn(progressionId);
    // Covers a workout without a progression as well as a member without a level in it. Nothing is
    // requested then, and level 1 merely gives the difficulty picker a level to label its ranges
    // with.
    if (!memberLevel) return { candidates: [], memberLevel: 1 };
    const ids = await recommender.getAlternateWorkouts(shown.id, memberLevel, { cache: true });
    // Recovery workouts join the pool whatever the recommender returns. A Set compares objects by
    // identity, so a workout found by both calls is merged when both hand out the same instance.
    const pool = new Set([...(await summaries.batchGetByIds(ids)), ...(await summaries.readRecoveryWorkouts())]);
    // The shown workout may itself be in the pool, for example as a recovery workout, and must not
    // be offered as its own alternate.
    const others = [...pool].filter(({ id, isOutside }) => id !== shown.id && !isOutside);
    // Levels are read in parallel, and one rejected read rejects the whole load.
    return { candidates: await Promise.all(others.map(withLevel)), memberLevel };
  }
}

interface AlternatesListProps {
  readonly alternates: Alternates;
  readonly initial: AlternateChoice;
}

const AlternatesList = observer(function AlternatesList({ alternates, initial }: AlternatesListProps) {
  const openAlternate = useOpenAlternate();
  // State takes the initial choice on mount, so later renders keep what the rider picked.
  const [choice, setChoice] = useState(initial);
  const items = matchingAlternates(alternates, choice);
  // A length is disabled when it has no candidate at the current difficulty. If the sole candidate
  // of that difficulty lasts 90 minutes, 60 is disabled and 90 stays open. The option for all
  // durations is exempt, so there is a way out of any combination.
  const durationOptions = getDurationOptions().map(({ value: duration, label }) => ({
    value: duration,
    label,
    isDisabled: duration !== ALL_DURATIONS && matchingAlternates(alternates, { ...choice, duration }).length === 0,
  }));
  // A new duration is stored as it is, since options without matches are disabled. A new
  // difficulty goes through widened, because the current length may have no candidate there. The
  // empty state is thus left for a difficulty that has no candidates of any length.
  return (
    <View style={styles.tab}>
      <DurationPicker
        options={durationOptions}
        selectedValue={choice.duration}
        onChange={(duration) => setChoice({ ...choice, duration })}
      />
      <DifficultyPicker
        options={getDifficultyOptions(alternates.memberLevel)}
        selectedValue={choice.difficulty}
        onChange={(difficulty) => setChoice(widened(alternates, { ...choice, difficulty }))}
      />
      <View testID="alternatesContainer" style={styles.list}>
        {items.length === 0 && (
          <CenteredEmptyState
            heading={tStr('No Alternates Found')}
            text={tStr(
              "We can't find any good alternate workouts with this duration and difficulty. Try a different duration or difficulty.",
            )}
          />
        )}
        {items.map(({ workout: item }) => (
          <WorkoutCard key={item.id} item={item} cardProps={{ onPress: () => void openAlternate(item.id) }} />
        ))}
      </View>
    </View>
  );
});

function useOpenAlternate() {
  const workouts = useContainer(IWorkoutServiceType);
  const details = useContainer(WorkoutDetailsService);
  const panels = useContainer(SidePanelService);
  const banners = useContainer(BannerService);
  return async (id: number) => {
    Keyboard.dismiss();
    // The press handler discards this promise, so a rejected read is caught and logged here rather
    // than left unhandled.
    const alternate = await workouts
      .get(id)
      .catch((failure: unknown) => logFailure('An alternate was not opened', failure));
    if (!alternate) return banners.calendar.show(tStr('There was an error fetching the workout'), true);
    // The panel is opened with empty props, so the selection travels through the service. Setting
    // it before the check below lets an open panel move on to another alternate without being
    // opened twice.
    details.setSelectedAlternateWorkout(alternate);
    if (details.isAlternatePanelOpen) return;
    details.setIsAlternatePanelOpen(true);
    panels.openSlideOut(WorkoutAlternateDetails, {}, ALTERNATE_DETAILS_KEY);
  };
}

const styles = StyleSheet.create({
  loading: { height: 128 },
  tab: { paddingHorizontal: 20, gap: 12 },
  list: { marginTop: 4, gap: 8 },
});
