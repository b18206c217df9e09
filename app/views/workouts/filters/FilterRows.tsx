/*
 * Draws filter check boxes, singly or as the list for one kind of filter. FilterRows reads the
 * ticked values from the view model and sends each change back to it, so the rows keep no state
 * and show queued edits at once. FilterRow serves both that list and callers with a lone check
 * box.
 */
import { Checkbox, type CheckboxProps } from '@app/components/inputs/Checkbox';
import { observer } from 'mobx-react-lite';
import { Fragment, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { FilterKind, FilterValues } from '../query/workoutFilters';
import type { FilterOption } from './filterOptions';
import type { FilterViewModel } from './FilterViewModel';

/**
 * The caller's props come after the defaults and can replace them, except for style, which is set
 * last. A mark lies over the row from 30 to 46 points, so the label is moved from 12 to 36 to make
 * room.
 */
export function FilterRow({ mark, ...checkbox }: CheckboxProps & { readonly mark?: ReactNode }) {
  return (
    <View style={styles.row}>
      <Checkbox labelSize="small" labelSpacing={mark ? 36 : 12} size={18} {...checkbox} style={styles.checkbox} />
      {mark && <View style={styles.mark}>{mark}</View>}
    </View>
  );
}

export interface FilterRowsProps<Kind extends FilterKind> {
  readonly viewModel: FilterViewModel;
  readonly kind: Kind;
  readonly options: readonly FilterOption<Kind>[];
  /** Gives what is shown under an option while it is ticked. */
  readonly renderBelow?: (value: FilterValues[Kind]) => ReactNode;
}

/** The check boxes of one kind of filter. */
export const FilterRows = observer(function FilterRows<Kind extends FilterKind>(props: FilterRowsProps<Kind>) {
  const { viewModel, kind, options, renderBelow } = props;
  const selected = viewModel.selected(kind);
  // Without a spoken label, the visible one is read out. Content below an option is rendered only
  // while its value is ticked, and disappears with the tick.
  return options.map(({ value, label, spokenLabel = label, mark }) => (
    <Fragment key={value}>
      <FilterRow
        label={label}
        accessibilityLabel={spokenLabel}
        mark={mark}
        isChecked={selected.includes(value)}
        onChange={(isTicked) => viewModel.setSelected(kind, value, isTicked)}
      />
      {selected.includes(value) && renderBelow?.(value)}
    </Fragment>
  ));
});

/**
 * The mark ignores touches, so a tap on it reaches the check box underneath.
 */
const styles = StyleSheet.create({
  row: { justifyContent: 'center' },
  checkbox: { minHeight: 44, outlineOffset: -2 },
  mark: { position: 'absolute', left: 30, width: 16, alignItems: 'flex-end', pointerEvents: 'none' },
});
