/*
 * Explains with a still picture that training days can be dragged to another weekday. Four weekday
 * rows show one card being lifted, the empty place it is meant for and one card at rest. Nothing
 * in the picture can be dragged, and the button only calls close.
 */
import { Icon } from '@app/components/icons/Icon';
import { BasicModal } from '@app/components/modal/BasicModal';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, View, type ViewStyle } from 'react-native';

export function DragAndDropModal({ close }: { readonly close: () => void }) {
  // Moment lists the weekdays from Sunday, so the first name is skipped.
  const [, monday, tuesday, wednesday, thursday] = useDateFormatter().localeData().weekdaysShort();
  return (
    <BasicModal
      title={tStr("Drag 'n' Drop")}
      message={tStr(
        'You can drag and drop training days to customize your weekly schedule until you find the perfect fit.',
      )}
      primaryLabel={tStr('Got It!')}
      onPrimary={close}
    >
      <View aria-hidden style={styles.picture}>
        <Day name={monday} />
        <Day name={tuesday} card={styles.lifted} />
        <Day name={wednesday} isTarget />
        <Day name={thursday} card={styles.resting} />
      </View>
    </BasicModal>
  );
}

/**
 * Draws one weekday with its dashed place, and a card in it if a card style is given.
 */
function Day({
  name,
  card,
  isTarget,
}: {
  readonly name?: string;
  /**
   * Decides both whether there is a card and how it looks.
   */
  readonly card?: ViewStyle;
  readonly isTarget?: true;
}) {
  // Later rows are painted over earlier ones, so a row with a card is raised. Otherwise the next
  // row would cover the part of the lifted card that hangs down into it.
  return (
    <View style={[styles.day, card && styles.raised]}>
      <CapsLabel level="small" text={name} style={styles.name} />
      <View style={[styles.place, isTarget && styles.target]}>
        {card && (
          <View style={[styles.card, card]}>
            <Icon name="bicycle" size={24} color="blue5" />
            <View style={styles.line} />
            <Icon name="move" size={16} color="grey12" />
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * The height of 260 less 32 of padding and 24 of gaps leaves 51 for each of the four rows. A row
 * therefore starts 59 below the one before, and a shift of 34 puts the lifted card more than
 * halfway to its target.
 */
const styles = StyleSheet.create({
  picture: { height: 260, marginTop: 24, padding: 16, gap: 8, borderRadius: 2, backgroundColor: colors.grey1 },
  day: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  raised: { zIndex: 1 },
  name: { width: 48 },
  place: { flex: 1, alignSelf: 'stretch', borderWidth: 1, borderStyle: 'dashed', borderColor: colors.grey6 },
  target: { borderColor: colors.red2 },
  card: { ...StyleSheet.absoluteFill, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 12 },
  resting: { backgroundColor: colors.grey4 },
  lifted: {
    backgroundColor: colors.grey5,
    boxShadow: `0 6px 16px ${colors.black}`,
    transform: 'translate(8px, 34px) rotate(-3deg)',
  },
  line: { flex: 1, height: 8, borderRadius: 4, backgroundColor: colors.grey6 },
});
