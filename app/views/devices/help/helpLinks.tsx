/*
 * Two pressable rows for getting to help: a centred question that ends in a bold call to action,
 * and a full-width row with an arrow. Neither knows where it leads, because the caller supplies
 * the press handler.
 */
import { TouchableOpacityScrollable } from '@app/components/buttons/TouchableOpacityScrollable';
import { MIN_TOUCH_SIDE } from '@app/components/buttons/TouchTarget';
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';

export const GetHelpLink = observer(function GetHelpLink(props: {
  readonly question: string;
  readonly onPress: () => void;
}) {
  // The bold words are nested inside the text of the question, so both wrap as one paragraph
  // instead of standing as two columns beside the icon.
  return (
    <TouchableOpacityScrollable role="button" style={styles.link} onPress={props.onPress}>
      <Icon name="information" />
      <BodyText level="small" color="grey10" style={styles.shrink}>
        {props.question} <BodyText level="small" weight="bold" color="grey15" text={tStr('Get Help')} />
      </BodyText>
    </TouchableOpacityScrollable>
  );
});

/** A row that leads to the next help panel. */
export function HelpRow({ label, onPress }: { readonly label: string; readonly onPress: () => void }) {
  return (
    <TouchableOpacityScrollable role="button" style={styles.row} onPress={onPress}>
      <BodyText color="grey15" text={label} style={styles.shrink} />
      <Icon name="arrow-right" size={14} />
    </TouchableOpacityScrollable>
  );
}

/**
 * `shrink` lets a long text give way and wrap within the row. Without it, the text could push the
 * arrow out of the row or run past its edge.
 */
const styles = StyleSheet.create({
  link: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, minHeight: MIN_TOUCH_SIDE },
  shrink: { flexShrink: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    minHeight: 56,
    borderBottomWidth: 1,
    borderColor: colors.grey5,
  },
});
