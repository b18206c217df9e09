/*
 * Draws one row of the stage race list: a status mark, a title and a delete button. It keeps no
 * state and leaves both presses to its parent.
 */
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { StyleSheet, TouchableOpacity, View } from 'react-native';

export interface StageRaceFormRowProps {
  readonly title: string;
  /** A stage is pending until the rider has tried to go on from it. */
  readonly status: 'pending' | 'success' | 'error';
  /**
   * Affects the look and aria-current only. The row can still be pressed while it is current.
   */
  readonly isCurrent: boolean;
  readonly onPress: () => void;
  readonly onDelete: () => void;
}

/**
 * The delete button is a sibling of the main touch area and not inside it, so pressing it does not
 * select the row as well. Its label includes the title, as in "Delete, Stage 2", which tells the
 * rows apart for a screen reader.
 */
export function StageRaceFormRow({ title, status, isCurrent, onPress, onDelete }: StageRaceFormRowProps) {
  // This component is no mobx observer, so it has to subscribe itself for its translated labels to
  // follow a change of language.
  useSubscribeToLanguageChanges();
  return (
    <View style={[styles.row, isCurrent && styles.current]}>
      <TouchableOpacity
        role="button"
        aria-current={isCurrent}
        activeOpacity={0.6}
        onPress={onPress}
        style={styles.main}
      >
        <View style={styles.mark}>
          {status === 'success' && <Icon name="checkmark-thick" size={14} color="green1" />}
          {status === 'error' && <Icon name="error" color="red2" accessibilityLabel={tStr('Error')} />}
        </View>
        <BodyText
          text={title}
          level="small"
          color={isCurrent ? 'white' : 'grey10'}
          weight={isCurrent ? 'semibold' : undefined}
          numberOfLines={1}
          testID="stageRaceRowTitle"
          style={styles.title}
        />
      </TouchableOpacity>
      <TouchableOpacity
        role="button"
        accessibilityLabel={`${tStr('Delete')}, ${title}`}
        onPress={onDelete}
        style={styles.delete}
      >
        <Icon name="delete" />
      </TouchableOpacity>
    </View>
  );
}

/**
 * The mark keeps its width of 40 even when a pending row leaves it empty, so the titles line up.
 * current comes after row in the style array and thereby overrides its background.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', borderRadius: 2, backgroundColor: colors.grey2 },
  current: { backgroundColor: colors.grey5 },
  main: { flex: 1, minHeight: MIN_TOUCH_SIDE, flexDirection: 'row', alignItems: 'center' },
  mark: { width: 40, alignItems: 'center' },
  title: { flexShrink: 1 },
  delete: { width: MIN_TOUCH_SIDE, alignItems: 'center', justifyContent: 'center' },
});
