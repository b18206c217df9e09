/*
 * Offers the switch between a masters' plan and an ordinary one, with an explanation that depends
 * on whether the plan is for triathlon. The setting lives in the parent: a flip is reported
 * through onEnabledChanged and shows once isEnabled comes back changed. A further note on when the
 * change takes effect depends on the sport, the plan's progress and the setting the form started
 * with.
 */
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { ToggleSwitch } from '@app/widgets/details/switches';
import { StyleSheet, View } from 'react-native';

export interface MastersPlanToggleProps {
  readonly isEnabled: boolean;
  /**
   * The setting when editing began, which must stay fixed while isEnabled changes. Starting from
   * off, switching on counts as a change, and switching off again does not.
   */
  readonly initiallyEnabled: boolean;
  readonly isTriPlan: boolean;
  readonly planIsUnderway: boolean;
  readonly onEnabledChanged: (isEnabled: boolean) => void;
}

/** Makes the rider's own plan a masters' plan, or an ordinary one. */
export function MastersPlanToggle(props: MastersPlanToggleProps) {
  useSubscribeToLanguageChanges();
  const { isEnabled, initiallyEnabled, isTriPlan, planIsUnderway, onEnabledChanged } = props;
  // The two texts describe different effects: for triathlon the spacing of recovery weeks, for
  // other plans the number of intense intervals.
  const explanation = isTriPlan
    ? tStr(
        'Masters triathlon plans are designed for any athlete who needs extra recovery. They include a recovery week every 3rd week, while non-Masters plans include recovery every 4th week.',
      )
    : tStr(
        "Masters plans include fewer intense intervals each week. They're ideal for any athlete who needs extra recovery from tough workouts.",
      );
  // The note needs all three conditions, so it goes away again when the switch is put back. The
  // explicit space after its bold label is needed because JSX drops the line break there, and the
  // label would otherwise touch the sentence.
  return (
    <View style={styles.column}>
      <View style={styles.row}>
        <Heading level="7" text={tStr('Masters Plan')} />
        <ToggleSwitch accessibilityLabel={tStr('Masters Plan')} value={isEnabled} onValueChange={onEnabledChanged} />
      </View>
      <BodyText level="small" text={explanation} />
      {isTriPlan && planIsUnderway && isEnabled !== initiallyEnabled && (
        <AnimateOpacity>
          <BodyText level="small">
            <BodyText level="small" weight="bold" text={tStr('Note:')} />{' '}
            {tStr(
              "Masters plan changes will take effect after your next recovery week and will reset any changes you've made to individual phases in your plan.",
            )}
          </BodyText>
        </AnimateOpacity>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 8, marginTop: 8 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
