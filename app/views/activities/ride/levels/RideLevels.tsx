/*
 * Picks which account of the ride's levels the member sees. Early access members get a notice and
 * a chart, and others get lists of changes, with a separate variant for tests. The service's own
 * rating is added for members with the matching role, whichever of those applies. The notice can
 * link to the edit form, where the rider can change whether the ride counts.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import { TouchTarget } from '@app/components/buttons/TouchTarget';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { Roles } from '@app/domain/member/Roles';
import { makeRideProgressionChartData } from '@app/widgets/levels/levelChartRows';
import { useProgressionOrder } from '@app/widgets/levels/levelHooks';
import { Legend, ProgressionChart } from '@app/widgets/levels/ProgressionChart';
import { observer } from 'mobx-react-lite';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import type { RideSectionProps } from '../CalendarCompletedWorkoutDetailsViewModel';
import { useOpenEditForm } from '../edit/EditCompletedActivityForm';
import { chooseLevelNotice, type LevelNotice } from './levelNotices';
import { ProgressionDetails, RampTestProgressionDetails } from './ProgressionDetails';
import { RideLevelDetails } from './RideLevelDetails';

/** What the ride did to the rider's levels, in the form that the member's level model calls for. */
export const RideLevels = observer(function RideLevels({ ride, viewModel }: RideSectionProps) {
  // The first three conditions exclude each other. Outside early access, a test needs no scored
  // result, while another workout shows its changes only once one exists. A ride without a workout
  // gets neither.
  const { workout, activityProgression: scored, isEarlyAccess } = viewModel;
  return (
    <>
      {isEarlyAccess && <ScoredLevels ride={ride} viewModel={viewModel} />}
      {!isEarlyAccess && workout?.isTest && <RampTestProgressionDetails ride={ride} />}
      {!isEarlyAccess && workout && !workout.isTest && scored && <ProgressionDetails ride={ride} scored={scored} />}
      <RequireRole roles={Roles.RidegradesV2}>
        <RideLevelDetails rideId={ride.id} />
      </RequireRole>
    </>
  );
});

const ScoredLevels = observer(function ScoredLevels({ ride, viewModel }: RideSectionProps) {
  const { workout, activityProgression: scored, stats } = viewModel;
  const planned = ride.lazyMatchedActivityWorkout;
  const order = useProgressionOrder();
  const openEditForm = useOpenEditForm(ride);
  // The ride's own workout supplies the target levels, then the planned one, then none. The
  // fallback applies only to null or undefined, so an empty list from the ride's workout is kept.
  const rows = makeRideProgressionChartData(order, ride.lazyWorkout?.levels ?? planned?.levels ?? [], scored);
  // Only rows with a negative delta go in as decreases, so a zone falling from 5.0 to 4.6 is named
  // in the notice, while one that rose or stayed level is not.
  const notice = chooseLevelNotice({
    isFitnessAssessment: workout?.isTest,
    levelDecreases: rows.filter(({ delta }) => delta < 0),
    isOutside: ride.isOutside,
    hasPowerData: ride.hasPowerData,
    hasHeartRateData: !!stats.averageHeartRate,
    hasMatchedActivity: !!planned?.rungmark,
    isAssociatedWithRace: !!ride.matchedActivity?.racePriority,
    isRideExcludedFromProgressionHistory: ride.excludeFromProgressionHistory,
  });
  // The chart needs power data and is left out for tests. Without a scored result it appears only
  // while one is awaited, and isLoading then marks it as pending. Once the wait ends without a
  // result, the chart goes away.
  const hasChart = ride.hasPowerData && !ride.lazyWorkout?.isTest && (!!scored || viewModel.isAwaitingResults);
  // The target markers and their legend depend on the same flag, so the legend never explains
  // something the chart was told not to draw.
  const showWorkoutTarget = !!(ride.lazyWorkout?.progressionId || planned?.progressionId);
  return (
    <>
      {notice && <WorkoutProgressionsBanner {...notice} onLinkPress={openEditForm} />}
      {hasChart && (
        <View style={styles.chart}>
          <ProgressionChart levels={rows} isRide isLoading={!scored} showWorkoutTarget={showWorkoutTarget} />
          {showWorkoutTarget && <Legend showWorkoutTarget />}
        </View>
      )}
    </>
  );
});

/**
 * The box always has a title and a text. Extra lines and the link appear only if the notice has
 * them, so onLinkPress may go unused.
 */
function WorkoutProgressionsBanner(props: LevelNotice & { readonly onLinkPress: () => void }) {
  const { title, text, lines = [], link, onLinkPress } = props;
  // The const assertion keeps the level as the literal 'micro' instead of string, which lets the
  // object be spread into BodyText.
  const small = { level: 'micro', style: styles.text } as const;
  // The lines serve as their own keys, so they must differ from each other. The zone name in each
  // decrease line sees to that.
  return (
    <View role="note" style={styles.banner}>
      <View style={styles.band}>
        <BodyText {...small} text={title} weight="bold" color="white" />
      </View>
      <View style={styles.body}>
        <BodyText {...small} text={text} />
        {lines.map((line) => (
          <BodyText {...small} key={line} text={line} color="white" />
        ))}
        {link && (
          <TouchableOpacity role="button" activeOpacity={0.6} onPress={onLinkPress}>
            <TouchTarget />
            <BodyText {...small} text={link} style={[styles.text, styles.link]} />
          </TouchableOpacity>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  chart: { gap: 8 },
  banner: { borderWidth: 1, borderRadius: 2, borderColor: colors.yellow1 },
  band: { padding: 6, borderBottomWidth: 1, borderColor: colors.grey6, backgroundColor: colors.grey4 },
  body: { padding: 12, gap: 4 },
  text: { lineHeight: 18, textAlign: 'center' },
  link: { textDecorationLine: 'underline' },
});
