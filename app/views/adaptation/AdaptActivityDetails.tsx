/*
 * Shows one activity of a plan in a bottom sheet: a fixed header, and below it the title, the
 * figures and the description, which scroll together. It holds no data of its own, so the caller
 * decides through the props what appears.
 */
import { BottomSheetHeader } from '@app/components/bottom-sheet/BottomSheetHeader';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { safeArea } from '@app/components/theme/safeArea';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import type { AdaptActivityDetailsProps } from '@app/slots/plans';
import { WorkoutText } from '@app/widgets/workout-details/workoutDescription';
import { WorkoutDetailsInfoDisplay } from '@app/widgets/workout-details/WorkoutDetailsInfoDisplay';
import { ScrollView, StyleSheet, View } from 'react-native';

/**
 * Whatever the props hold besides title and description goes on unchanged to
 * WorkoutDetailsInfoDisplay, so the names of the figures must match what that widget expects.
 */
export function AdaptActivityDetails({ title, description, ...figures }: AdaptActivityDetailsProps) {
  useSubscribeToLanguageChanges();
  return (
    <View style={[styles.sheet, safeArea('Bottom')]}>
      <BottomSheetHeader title={tStr('Workout Details')} setAccessibilityFocusOnMount />
      <ScrollView tabIndex={0} style={styles.scroller} contentContainerStyle={styles.content}>
        <Heading level="4" text={title} />
        <WorkoutDetailsInfoDisplay {...figures} />
        <WorkoutText name={tStr('Description')} content={description} />
      </ScrollView>
    </View>
  );
}

/**
 * The cap of 400 applies to the scrolling part alone. The header and the bottom inset add to the
 * height of the sheet.
 */
const styles = StyleSheet.create({
  sheet: { backgroundColor: colors.grey3 },
  scroller: { maxHeight: 400 },
  content: { padding: 16, rowGap: 16 },
});
