/*
 * Draws an indented entry that knows no route of its own: the parent decides whether it is marked
 * and where it leads. A press waits for onPress and then calls onNavigate.
 */
import { BodyText } from '@app/components/text/BodyText';
import { StyleSheet, TouchableOpacity } from 'react-native';

export interface MenuPrimarySubLinkProps {
  readonly text: string;
  readonly isActive: boolean;
  readonly onPress?: () => unknown;
  readonly onNavigate: () => void;
}

/** A screen inside a main section, under that section's entry. */
export function MenuPrimarySubLink({ text, isActive, onPress, onNavigate }: MenuPrimarySubLinkProps) {
  // If onPress throws or rejects, onNavigate is not called.
  const open = async () => {
    await onPress?.();
    onNavigate();
  };
  return (
    <TouchableOpacity accessibilityRole="link" accessibilityLabel={text} style={styles.row} onPress={() => void open()}>
      <BodyText level="small" weight="semibold" color={isActive ? 'red2' : 'grey9'} text={text} />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, justifyContent: 'center', paddingLeft: 40, outlineOffset: -4 },
});
