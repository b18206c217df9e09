/*
 * Lays out the indoor version of a workout: header and chart, key figures, then either the texts
 * or the alternates, chosen with a switch. Whether alternates exist is decided once per render,
 * and that answer drives the switch, the lower panel and the guide alike. The views report their
 * sizes to the guide hook, which in turn controls the scroller and says when the bubble is drawn
 * over everything else. The selected panel is local state, shared by the switch and the guide's
 * first button.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import { useClick } from '@app/components/analytics/useClick';
import { Divider } from '@app/components/feedback/Divider';
import { UIStore } from '@app/components/screen-info/UIStore';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { WorkoutDifficultyRating } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import { Roles } from '@app/domain/member/Roles';
import { calculateKj } from '@app/domain/training-stress/estimates';
import type { Workout } from '@app/domain/workouts/Workout';
import { KestrelCta, WorkoutAlternates } from '@app/slots/workouts';
import { WorkoutDetailsButton, WorkoutDetailsButtonContainer } from '@app/widgets/details/switches';
import { useWorkoutDifficulty } from '@app/widgets/levels/levelHooks';
import { RidegradeDetails } from '@app/widgets/levels/workoutLevels';
import { PlannedActivityDetails } from '@app/widgets/workout-details/PlannedActivityDetails';
import { InsideWorkoutTexts } from '@app/widgets/workout-details/workoutDescription';
import { WorkoutDetailsChartContainer } from '@app/widgets/workout-details/WorkoutDetailsChartContainer';
import {
  WorkoutDetailsHeader,
  type WorkoutDetailsHeaderProps,
} from '@app/widgets/workout-details/WorkoutDetailsHeader';
import { WorkoutDetailsInfoDisplay } from '@app/widgets/workout-details/WorkoutDetailsInfoDisplay';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AlternatesGuide, useAlternatesGuide } from './AlternatesGuide';

export interface WorkoutVersionProps extends Pick<WorkoutDetailsHeaderProps, 'namesPanel'> {
  readonly workout: Workout;
  readonly plannedActivity?: PlannedActivity;
}

const SPACING = 24;
/** On a lower screen the chart scrolls with the texts, because it would leave them no room. */
const COMPACT_VIEW_MAX_HEIGHT = 640;

type Panel = 'details' | 'alternates';

export const InsideWorkoutDetails = observer(function InsideWorkoutDetails(props: WorkoutVersionProps) {
  const { workout, plannedActivity, namesPanel } = props;
  // Without a current member or a stored value the energy estimate is worked out with 0.
  const ftp = useContainer(MemberService).current?.ftp ?? 0;
  // The limit itself is not compact: a screen 640 high keeps the chart fixed, one of 639 lets it
  // scroll.
  const isCompact = useContainer(UIStore).screenInfo.dimensions.height < COMPACT_VIEW_MAX_HEIGHT;
  const shouldUseAlternates = useHasAlternates(workout);
  // The caller keys this component by workout id, so another workout starts on the details again.
  const [selectedPanel, setSelectedPanel] = useState<Panel>('details');
  const guide = useAlternatesGuide(shouldUseAlternates);
  // Built once and placed either above the scroller or inside it. Its height is reported in both
  // cases, so the guide can add chart and info heights without knowing which layout is in use.
  const top = (
    <View onLayout={guide.measure.chart}>
      <WorkoutDetailsHeader name={workout.name} workout={workout} namesPanel={namesPanel} />
      <WorkoutDetailsChartContainer workout={workout} />
    </View>
  );
  // The guide fills this outer view, so its positions and the measured body share one origin. It
  // comes last to lie on top of the rest. Scrolling by hand is off while it shows, since the
  // bubble would not follow the buttons; the hook's own `scrollTo` still works. The lower panel
  // checks for alternates again, so that it falls back to the texts if they stop being available
  // while selected.
  return (
    <View onLayout={guide.measure.body} style={styles.body}>
      {!isCompact && top}
      <ScrollView ref={guide.scroller} scrollEnabled={!guide.isShown} tabIndex={0} testID="workoutDetailsScrollView">
        {isCompact && top}
        <View onLayout={guide.measure.info} style={styles.block}>
          {plannedActivity && <PlannedActivityDetails plannedActivity={plannedActivity} workout={workout} />}
          <WorkoutDetailsInfoDisplay
            duration={workout.duration}
            tss={workout.tss}
            intensityFactor={workout.intensityFactor}
            kj={calculateKj(workout.averageFtpPercent, ftp)}
          />
        </View>
        <View onLayout={guide.measure.buttons}>
          {shouldUseAlternates ? (
            <InsideWorkoutDetailsPanelSwitch selectedPanel={selectedPanel} onSelect={setSelectedPanel} />
          ) : (
            <Divider color="grey5" />
          )}
        </View>
        {shouldUseAlternates && selectedPanel === 'alternates' ? (
          <View style={styles.alternates}>
            <WorkoutAlternates workout={workout} />
          </View>
        ) : (
          <View style={[styles.block, styles.sections]}>
            <RequireRole roles={Roles.RidegradesV2}>
              <RidegradeDetails workout={workout} />
            </RequireRole>
            <InsideWorkoutTexts workout={workout} />
          </View>
        )}
      </ScrollView>
      {workout.isTest && (
        <KestrelCta
          testType={plannedActivity?.lazyWorkout?.name ?? tStr('Ramp Test')}
          source={plannedActivity ? 'calendar-details' : 'workout-list'}
          test={{ workoutId: workout.id, name: workout.name, activityId: plannedActivity?.id ?? null }}
        />
      )}
      {guide.isShown && (
        <AlternatesGuide
          isIntro={selectedPanel === 'details'}
          buttons={guide.buttons}
          onPressIntroCTA={() => setSelectedPanel('alternates')}
          onPressFinalCTA={guide.finish}
        />
      )}
    </View>
  );
});

/**
 * A workout offers alternates only with a known difficulty other than 'Not Recommended', and only
 * if it is not custom. While the difficulty is empty the answer is false, and a plain divider
 * takes the place of the switch.
 */
function useHasAlternates({ id, progressionId, rungmark, isCustom }: Workout): boolean {
  // Tests have no zone, and so no difficulty.
  const difficulty = useWorkoutDifficulty({ progressionId, workoutRungmark: rungmark, workoutId: id });
  return !!difficulty && difficulty !== WorkoutDifficultyRating['Not Recommended'] && !isCustom;
}

function InsideWorkoutDetailsPanelSwitch(props: { selectedPanel: Panel; onSelect: (panel: Panel) => void }) {
  useSubscribeToLanguageChanges();
  const click = useClick();
  // Makes the props of one button. The panel's name is both the value compared with the selection
  // and the name given to the click.
  const segment = (panel: Panel) => ({
    isSelected: props.selectedPanel === panel,
    onPress: click(panel, () => props.onSelect(panel)),
  });
  return (
    <WorkoutDetailsButtonContainer>
      <WorkoutDetailsButton text={tStr('Details')} {...segment('details')} />
      <WorkoutDetailsButton text={tStr('Alternates')} testID="alternatesButton" {...segment('alternates')} />
    </WorkoutDetailsButtonContainer>
  );
}

/**
 * The alternates block is at least 176 high, more than the 96 the guide wants in view below the
 * buttons. The scroller can therefore reach the guide's offset even while the block has little
 * content.
 */
const styles = StyleSheet.create({
  body: { flex: 1 },
  block: { padding: SPACING },
  sections: { paddingBottom: 0 },
  alternates: { minHeight: 176, paddingVertical: SPACING },
});
