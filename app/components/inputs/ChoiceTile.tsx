/*
 * Draws one choice of a set as a framed tile, with an optional icon above its name. It keeps no
 * state: the caller passes `isSelected` and supplies the press handler among the remaining props.
 * Those props are spread in the middle, so they can replace the role, the label and the press
 * opacity, but not `disabled`, which comes from `isDisabled` alone.
 */
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps } from 'react-native';
import { MIN_TOUCH_SIDE } from '../buttons/TouchTarget';
import { Icon } from '../icons/Icon';
import type { GlyphName } from '../icons/unicodes';
import { BodyText } from '../text/BodyText';
import { type ColorName, colors } from '../theme/colors';

export interface ChoiceTileProps extends Omit<TouchableOpacityProps, 'disabled'> {
  readonly name: string;
  /** Stands above the name. */
  readonly icon?: GlyphName;
  readonly isSelected: boolean;
  readonly isDisabled?: boolean;
  /** The colour of the frame and the icon while the tile is selected. */
  readonly accent?: ColorName;
}

/** One of a few framed choices that share a row equally. A row that wraps keeps their names whole. */
export function ChoiceTile(props: ChoiceTileProps) {
  // While selected, the tile has a press opacity of 1, so pressing it again shows no dimming. The
  // caller's `style` stands last in the list and therefore wins over the selected and dimmed
  // looks.
  const { name, icon, isSelected, isDisabled = false, accent = 'red2', style, ...rest } = props;
  return (
    <TouchableOpacity
      role="radio"
      aria-checked={isSelected}
      accessibilityLabel={name}
      activeOpacity={isSelected ? 1 : 0.6}
      {...rest}
      disabled={isDisabled}
      style={[
        styles.tile,
        icon && styles.tall,
        isSelected && { borderColor: colors[accent], backgroundColor: colors.grey4 },
        isDisabled && styles.dimmed,
        style,
      ]}
    >
      {icon && <Icon name={icon} size={28} color={isSelected ? accent : 'grey9'} />}
      <BodyText
        text={name}
        level="micro"
        weight="semibold"
        color={isSelected ? 'white' : 'grey9'}
        style={styles.name}
      />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  tile: {
    flex: 1,
    minWidth: 'auto',
    minHeight: MIN_TOUCH_SIDE,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 2,
    borderColor: colors.grey6,
  },
  tall: { paddingTop: 12, paddingBottom: 6, gap: 2 },
  dimmed: { opacity: 0.4 },
  name: { textAlign: 'center' },
});
