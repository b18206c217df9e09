/*
 * Formats the duration, training stress, intensity and energy of a workout and sets them side by
 * side, each as a value above its label. The figures arrive as raw numbers and become text here,
 * so the small component that draws each one deals only with strings.
 */
import { BodyText } from '@app/components/text/BodyText';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import type { Duration } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { durationAsTime } from '@app/core/units/clockTexts';
import { StyleSheet, View } from 'react-native';
import { createDataGroupA11yLabel } from '../workout-card/dataGroups';

/**
 * The duration is shown even when it is zero. The other three are left out when null, undefined or
 * zero. TSS and energy are rounded to whole numbers, so 64.6 reads "65".
 */
export interface WorkoutDetailsInfoDisplayProps {
  readonly duration: Duration;
  readonly tss?: number | null;
  readonly intensityFactor?: number | null;
  readonly kj?: number | null;
}

/** The figures of a workout in one row. Those that are zero are left out. */
export function WorkoutDetailsInfoDisplay({ duration, tss, intensityFactor, kj }: WorkoutDetailsInfoDisplayProps) {
  useSubscribeToLanguageChanges();
  return (
    <View style={styles.row}>
      <Metric value={durationAsTime(duration)} label={tStr('Duration')} testID="workoutDuration" />
      {tss ? <Metric value={tss.toFixed()} label={tStr('TSS')} /> : null}
      {intensityFactor ? <Metric value={writeNumber(intensityFactor, 2)} label={tStr('IF')} /> : null}
      {kj ? <Metric value={kj.toFixed()} label={tStr('KJ(CAL)')} /> : null}
    </View>
  );
}

/**
 * The group carries one spoken label made of name and value, and both texts are hidden from screen
 * readers, so that the figure is not read out twice.
 */
function Metric({
  value,
  label,
  testID,
}: {
  readonly value: string;
  readonly label: string;
  readonly testID?: string;
}) {
  return (
    <View role="group" accessibilityLabel={`${createDataGroupA11yLabel(label)} ${value}`} style={styles.metric}>
      <BodyText aria-hidden text={value} level="large" weight="semibold" color="grey15" testID={testID} />
      <CapsLabel aria-hidden text={label} level="small" color="grey7" />
    </View>
  );
}

/**
 * In CSS a minimum width wins over a maximum, so a long figure may exceed the 35%. The keyword is
 * not in React Native's style types, hence the cast.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 24, rowGap: 8 },
  // Large text may need more than its share of the row.
  metric: { flexGrow: 1, maxWidth: '35%', minWidth: 'min-content' as unknown as number },
});
