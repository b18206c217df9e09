/*
 * Renders a workout's name, key figures, description and goals in a scrollable sheet of fixed
 * height. The workout comes in as a property, while the screen size and the member's FTP are taken
 * from the container. It only reads these and changes none of them.
 */
import { BottomSheetHeader } from '@app/components/bottom-sheet/BottomSheetHeader';
import { Divider } from '@app/components/feedback/Divider';
import { UIStore } from '@app/components/screen-info/UIStore';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { MemberService } from '@app/domain/member/MemberService';
import { calculateKj } from '@app/domain/training-stress/estimates';
import type { Workout } from '@app/domain/workouts/Workout';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { WorkoutText } from '@app/widgets/workout-details/workoutDescription';
import { WorkoutDetailsInfoDisplay } from '@app/widgets/workout-details/WorkoutDetailsInfoDisplay';
import { WorkoutMetaLine } from '@app/widgets/workout-details/WorkoutMetaLine';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, View } from 'react-native';

interface WorkoutProps {
  readonly workout: Workout;
}

/**
 * Of the height, whatever the length of the content: a screen 800 high gives a sheet of 520, and
 * longer content scrolls beneath the fixed header.
 */
const SHARE_OF_SCREEN = 0.65;

/** The workout that is being ridden, to read without leaving or pausing the ride. */
export const WorkoutDetailsBottomSheet = observer(function WorkoutDetailsBottomSheet({ workout }: WorkoutProps) {
  const { height } = useContainer(UIStore).screenInfo.dimensions;
  // Without a current member, or without an FTP, this is 0, so the energy calculation below still
  // receives a number.
  const ftp = useContainer(MemberService).current?.ftp ?? 0;
  const { name, duration, tss, intensityFactor, averageFtpPercent, hasText } = workout;
  // Says only whether the workout has instructions; their text is not shown in this sheet.
  const instructions = hasText ? tStr('Yes, has workout instructions') : tStr('No, does not have workout instructions');
  // The scroll view is a Tab stop of its own, since it holds text that a keyboard user must be
  // able to scroll. The side insets go on the scroll view and the padding on its content, so the
  // padding scrolls along with the text.
  return (
    <View style={[styles.sheet, { height: height * SHARE_OF_SCREEN }]}>
      <BottomSheetHeader
        title={tStr('Workout Details')}
        setAccessibilityFocusOnMount
        accessibilityLabels={{
          heading: tStr('workout details screen'),
          closeButton: tStr('close workout details screen'),
        }}
      />
      <ScrollView
        testID="workoutDetailsScrollView"
        tabIndex={0}
        style={safeArea('Left', 'Right')}
        contentContainerStyle={styles.content}
      >
        <View>
          <Heading level="4" text={name} testID="workoutTitle" />
          <WorkoutMetaLine workout={workout} hideDifficulty />
        </View>
        <WorkoutDetailsInfoDisplay
          duration={duration}
          tss={tss}
          intensityFactor={intensityFactor}
          kj={calculateKj(averageFtpPercent, ftp)}
        />
        <Divider color="grey5" />
        <View>
          <WorkoutText name={tStr('Description')} content={workout.displayDescription} />
          <WorkoutText name={tStr('Goals')} content={workout.displayGoals} />
          <ContentRenderer name={tStr('Instructions')} content={instructions} />
        </View>
      </ScrollView>
    </View>
  );
});

/**
 * The gap of 24 separates the blocks of the content; the inner views group texts that should stand
 * closer together.
 */
const styles = StyleSheet.create({ sheet: { backgroundColor: colors.grey3 }, content: { padding: 24, gap: 24 } });
