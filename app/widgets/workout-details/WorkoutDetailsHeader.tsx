/*
 * Renders the heading of a workout or ride: its name, a star to mark the workout as a favourite,
 * and a line about its level. The star needs a workout, whereas the level line also copes with a
 * ride that has only a score. A press on the star saves through the favourite service and then
 * starts a synchronisation. The star keeps no state of its own: its new look comes back through
 * the observed service. The level line and the bare star are exported, so they can be used without
 * the heading.
 */
import { useClick } from '@app/components/analytics/useClick';
import { BannerService } from '@app/components/banners/BannerService';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { LayerTitle } from '@app/components/layers/LayerTitle';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import type { ProgressionId } from '@app/core/enumerations';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { Roles } from '@app/domain/member/Roles';
import { useMemberRoles } from '@app/domain/member/useMemberRoles';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import type { PartialWorkout } from '@app/domain/workouts/PartialWorkout';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { ProgressionInfo } from '../levels/ProgressionInfo';
import { WorkoutMetaLine } from './WorkoutMetaLine';

export interface WorkoutDetailsLevelInfoProps {
  /** Null for a ride that followed no workout. */
  readonly workout: PartialWorkout | null;
  /** For a ride: the zone and level that it was scored at. */
  readonly activityProgression?: { readonly progressionId: ProgressionId; readonly keyLevel: number } | null;
  /**
   * Hides the difficulty in the meta line. It has no effect where a test or a scored level is
   * shown instead.
   */
  readonly isManuallyCompleted?: boolean;
}

export interface WorkoutDetailsHeaderProps extends WorkoutDetailsLevelInfoProps {
  readonly name: string;
  /** For a panel whose own header has no title. */
  readonly namesPanel?: boolean;
  readonly containerStyle?: StyleProp<ViewStyle>;
}

/**
 * The level props are collected by the rest pattern and passed on whole, so a field added to their
 * interface reaches the level line without a change here.
 */
export function WorkoutDetailsHeader({ name, namesPanel, containerStyle, ...levelInfo }: WorkoutDetailsHeaderProps) {
  const Title = namesPanel ? LayerTitle : Heading;
  return (
    <View style={[styles.header, containerStyle]}>
      <Title text={name} level="4" style={styles.title} />
      {levelInfo.workout && <Favorite workoutId={levelInfo.workout.id} />}
      <WorkoutDetailsLevelInfo {...levelInfo} />
    </View>
  );
}

const Favorite = observer(function Favorite({ workoutId }: { readonly workoutId: number }) {
  const click = useClick();
  const banners = useContainer(BannerService);
  const favorites = useContainer(WorkoutFavoriteService);
  const sync = useContainer(ISyncServiceType);
  // Called for its effect only: the row is requested when the star appears, and the state to show
  // is read from the service below, not from this result.
  useLoaded(workoutId, (id) => favorites.getOrCreate(id));
  // A press counts even before the row is read, which can take seconds during a synchronisation.
  const isFavorite = favorites.isChosen(workoutId);
  const toggle = click('favorite', () => {
    // The value is the opposite of the one in this render, so what a press does matches what the
    // member sees.
    const saving = favorites.updateWorkoutFavorite(workoutId, !isFavorite);
    // The synchronisation starts only after the save has succeeded. The failure handler is the
    // second argument of then, so it reports a failed save and nothing that happens in the first
    // handler.
    saving.then(
      () => void sync.syncWorkoutFavorites(),
      (failure: unknown) => {
        logFailure('Saving a favourite failed', failure);
        banners.calendar.show(tStr('Your favorite could not be saved.'), true);
      },
    );
  });
  return <WorkoutFavoriteStar isFavorite={isFavorite} onPress={toggle} size={20} style={styles.corner} />;
});

/**
 * The order of the cases matters. A test is named as such even if the ride was scored, then a
 * score is shown to members with the role, and everything else falls through to the meta line. A
 * scored ride without the role therefore gets the workout's own zone and level, with the
 * difficulty hidden.
 */
export const WorkoutDetailsLevelInfo = observer(function WorkoutDetailsLevelInfo(props: WorkoutDetailsLevelInfoProps) {
  const { workout, activityProgression: scored, isManuallyCompleted } = props;
  const isEarlyAccess = useMemberRoles().has(Roles.RidegradesV2EarlyAccess, { admin: false });
  if (workout?.isTest) return <BodyText text={tStr('Fitness Assessment')} level="small" />;
  if (scored && isEarlyAccess) {
    return <ProgressionInfo variant="details" progressionId={scored.progressionId} rungmark={scored.keyLevel} />;
  }
  // A scored ride states below how hard it was on its day.
  return <WorkoutMetaLine workout={workout} hideDifficulty={isManuallyCompleted || !!scored} />;
});

export interface WorkoutFavoriteStarProps {
  readonly isFavorite: boolean;
  readonly onPress: () => void;
  readonly size?: number;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * The size changes only the icon. The pressable area keeps the minimum touch side unless the
 * passed style, which is applied last, overrides it.
 */
export function WorkoutFavoriteStar({ isFavorite, onPress, size = 14, style }: WorkoutFavoriteStarProps) {
  useSubscribeToLanguageChanges();
  return (
    <TouchableOpacity
      role="checkbox"
      aria-checked={isFavorite}
      accessibilityLabel={tStr('Favorite Workout')}
      activeOpacity={0.6}
      onPress={onPress}
      style={[styles.star, style]}
    >
      <Icon name={isFavorite ? 'star-filled' : 'star'} color={isFavorite ? 'yellow1' : 'grey9'} size={size} />
    </TouchableOpacity>
  );
}

/**
 * The star in the corner is positioned absolutely and takes no room in the layout, so the title's
 * right margin reserves space for it.
 */
const styles = StyleSheet.create({
  header: { paddingHorizontal: 24, paddingVertical: 16, gap: 4 },
  title: { marginRight: 32 },
  corner: { position: 'absolute', top: 8, right: 12 },
  star: { width: MIN_TOUCH_SIDE, height: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center' },
});
