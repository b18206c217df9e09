/*
 * Draws the pickers for an annotation's kind and colour. Neither keeps a selection of its own: the
 * chosen value comes in as a prop and a press only reports a value, so the display changes once
 * the parent passes the new one back.
 */
import { Checkbox } from '@app/components/inputs/Checkbox';
import { ChoiceTile } from '@app/components/inputs/ChoiceTile';
import { RadioGroup } from '@app/components/inputs/RadioGroup';
import { AnnotationTypes } from '@app/core/enumerations';
import type { AnnotationColor } from '@app/domain/calendar/annotationCatalogues';
import { StyleSheet, View } from 'react-native';

/**
 * The order here is the order of the tiles. The constant assertion keeps each entry a pair, so the
 * mapping below gets a typed kind and its name.
 */
const KINDS = [
  [AnnotationTypes.Note, 'Notes'],
  [AnnotationTypes.TimeOff, 'Time Off'],
  [AnnotationTypes.Sickness, 'Illness'],
  [AnnotationTypes.Injury, 'Injury'],
] as const;

export interface AnnotationKindPickerProps {
  readonly selected: AnnotationTypes;
  readonly onSelect: (type: AnnotationTypes) => void;
}

export function AnnotationKindPicker({ selected, onSelect }: AnnotationKindPickerProps) {
  return (
    <RadioGroup choosesByArrow style={styles.kinds}>
      {KINDS.map(([type, name]) => (
        <ChoiceTile key={type} name={name} isSelected={type === selected} onPress={() => onSelect(type)} />
      ))}
    </RadioGroup>
  );
}

export interface AnnotationColorPickerProps {
  readonly colors: readonly AnnotationColor[];
  /**
   * With undefined, or an id that is not among the colours, no swatch is checked.
   */
  readonly selected: number | undefined;
  readonly onSelect: (colorId: number) => void;
}

/**
 * Pressing the checked swatch reports the same id again, so a colour can be replaced here but not
 * cleared.
 */
export function AnnotationColorPicker({ colors, selected, onSelect }: AnnotationColorPickerProps) {
  return (
    <View style={styles.swatches}>
      {colors.map(({ id, darkHex, display }) => (
        <Checkbox
          key={id}
          isAnnotation
          theme="dark"
          size={24}
          color={darkHex}
          accessibilityLabel={display}
          isChecked={id === selected}
          onPress={() => onSelect(id)}
        />
      ))}
    </View>
  );
}

/**
 * The minimum height equals the swatch size of 24, so the row keeps its place while there are no
 * colours.
 */
const styles = StyleSheet.create({
  kinds: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  swatches: { flexDirection: 'row', justifyContent: 'space-between', minHeight: 24 },
});
