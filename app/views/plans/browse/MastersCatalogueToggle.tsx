import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { SwitchRow } from '@app/widgets/details/switches';
import { StyleSheet, View } from 'react-native';

export interface MastersCatalogueToggleProps {
  readonly value: boolean;
  /** What the masters' plans are compared with: a whole phase, or the plans of a sport. */
  readonly subject: 'phase' | 'cycling' | 'triathlon';
  readonly onValueChange: () => void;
}

/** Shows the masters' version of what is being browsed, or the ordinary one. */
export function MastersCatalogueToggle({ value, subject, onValueChange }: MastersCatalogueToggleProps) {
  useSubscribeToLanguageChanges();
  const title = tStr('Masters Plans');
  const mastersToggleCopy = {
    phase: tStr('More recovery and less intensity'),
    cycling: tStr('Less intensity and more recovery between hard workouts'),
    triathlon: tStr('More frequent recovery weeks to help you get faster'),
  }[subject];
  return (
    <View style={styles.row}>
      <SwitchRow isLabelHidden label={title} value={value} onValueChange={onValueChange} />
      <View style={styles.texts}>
        <Heading level="8" text={title} />
        <BodyText level="small" color="grey9" text={mastersToggleCopy} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  texts: { flex: 1 },
});
