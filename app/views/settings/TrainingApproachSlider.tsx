/*
 * Draws the slider with which the rider chooses between more recovery and harder training. The
 * view model owns the position, the reason for an error and the rule for when the slider is
 * disabled; this component passes each movement to move and renders what comes back. One sentence
 * describes the position, both below the slider and as its spoken value.
 */
import { SettingsSlider } from '@app/components/inputs/SettingsSlider';
import { BodyText } from '@app/components/text/BodyText';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { SettingsTitle, SettingsWarning } from './settingsRows';
import { FARTHEST_POSITION, TrainingApproachViewModel } from './TrainingApproachViewModel';

/**
 * Adding FARTHEST_POSITION turns a position into an index: -2 gives 0, the first sentence, and 0
 * gives 2, the balanced one. The order must match SETTINGS in the view model.
 */
const describe = (position: number) =>
  [
    tStr('Recovery is my top priority.'),
    tStr('I need slightly more recovery in response to my training.'),
    tStr('For most athletes, the balanced approach is ideal.'),
    tStr('I want to push my limits, even if that means I might burn out.'),
    tStr('Overtraining is a risk I am willing to take to maximize gains.'),
  ][position + FARTHEST_POSITION];

export const TrainingApproachSlider = observer(function TrainingApproachSlider() {
  const { viewModel } = useViewModel(TrainingApproachViewModel);
  // Read in the observer's render, so a finished load, a failed save or a lost connection draws
  // the slider again.
  const { position, isDisabled, error } = viewModel;
  return (
    <View style={styles.block}>
      <SettingsTitle text="Training Approach" />
      <BodyText
        level="small"
        color="grey9"
        text="Tailors Tidewise to your desired training approach. This affects how much rest and recovery you will receive."
      />
      <View style={isDisabled && styles.dimmed}>
        <View aria-hidden style={styles.labels}>
          <BodyText {...legend} text="Conservative" style={styles.left} />
          <BodyText {...legend} text="Balanced" />
          <BodyText {...legend} text="Aggressive" style={styles.right} />
        </View>
        <SettingsSlider
          label="Training Approach"
          valueText={describe(position)}
          minimumValue={-FARTHEST_POSITION}
          maximumValue={FARTHEST_POSITION}
          step={1}
          value={position}
          disabled={isDisabled}
          onValueChange={(moved) => viewModel.move(moved)}
        />
        <BodyText level="small" text={describe(position)} />
      </View>
      {error && <SettingsWarning text={error} />}
    </View>
  );
});

/** The three words share one line. */
const legend = { level: 'micro', maxFontSizeMultiplier: MAX_TEXT_SCALING_FACTOR_SMALL } as const;

/**
 * left and right take equal shares of the row, which keeps the middle word centred although the
 * outer words differ in length.
 */
const styles = StyleSheet.create({
  block: { gap: 8, paddingVertical: 12 },
  dimmed: { opacity: 0.4 },
  labels: { flexDirection: 'row', marginTop: 8 },
  left: { flex: 1 },
  right: { flex: 1, textAlign: 'right' },
});
