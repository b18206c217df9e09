/*
 * Builds the small texts about detection and the progress towards it. WorkoutProgress turns two
 * counts into a label and a share, then gives the label to both a Note and the progress bar, so
 * the visible text and the accessible one cannot differ. The label and tooltip builders are plain
 * functions that translate at the moment of the call.
 */
import { ProgressBar } from '@app/components/inputs/ProgressBar';
import { Tooltip, TooltipText } from '@app/components/inputs/Tooltip';
import { TooltipTriggerIcon } from '@app/components/inputs/TooltipTriggerIcon';
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { clamp, preciseRound } from '@app/core/tools/numbers';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View } from 'react-native';

/** A small centred text, with an icon that explains it if there is more to say. */
export function Note({ tooltipText, ...text }: BodyTextProps & { readonly tooltipText?: string }) {
  // The spread comes after level, so a caller may choose another level, but before style, so a
  // style passed by the caller is replaced.
  return (
    <View style={styles.note}>
      <BodyText level="small" {...text} style={styles.text} />
      {tooltipText && (
        <View>
          <Tooltip trigger={<TooltipTriggerIcon size={16} />}>
            <TooltipText text={tooltipText} />
          </Tooltip>
        </View>
      )}
    </View>
  );
}

/**
 * Only 1 takes the singular; 0 uses the plural sentence with its number.
 */
export const getPostWorkoutProgressLabel = (remainingCount: number) =>
  remainingCount === 1
    ? tStr('1 workout away from unlocking Kestrel Detection')
    : tStr({ id: '{remainingCount} workouts away from unlocking Kestrel Detection', values: { remainingCount } });

export const getPostWorkoutProgressTooltip = (currentCount: number, requiredCount: number) =>
  tStr({
    id: "Kestrel Detection requires {requiredCount} recently completed indoor Velantor workouts to accurately detect your FTP. So far, you've done {currentCount}.",
    values: { currentCount, requiredCount },
  });

export interface WorkoutProgressProps {
  readonly currentCount: number;
  readonly requiredCount: number;
  readonly tooltipText?: string;
}

/** How far the rider has come towards enough workouts for a detection. */
export function WorkoutProgress({ currentCount, requiredCount, tooltipText }: WorkoutProgressProps) {
  // The label is translated during render, so a change of language has to cause a new render.
  useSubscribeToLanguageChanges();
  // Extra workouts must not give a negative number: 12 done of 10 leaves 0.
  const label = getPostWorkoutProgressLabel(Math.max(0, requiredCount - currentCount));
  // A fraction from 0 to 1: 1 of 4 gives 0.25, and 12 of 10 is cut from 1.2 to 1. A required count
  // of 0 is divided as 1, which avoids NaN for 0 of 0.
  const share = clamp(preciseRound(currentCount / (requiredCount || 1), 2), 0, 1);
  return (
    <View style={styles.progress}>
      <Note text={label} tooltipText={tooltipText} />
      <ProgressBar percentComplete={share} height={8} accessibilityLabel={label} />
    </View>
  );
}

const styles = StyleSheet.create({
  note: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, maxWidth: '100%' },
  text: { flexShrink: 1, textAlign: 'center' },
  progress: { width: '100%', maxWidth: 440, marginTop: 8, gap: 8 },
});
