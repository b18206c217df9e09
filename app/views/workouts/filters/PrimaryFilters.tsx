/*
 * Renders a horizontal bar of pickers for duration, zone and difficulty, in which the rider can
 * tick several values. One FilterViewModel serves the whole bar: a picker's button reads the
 * number of selected values from it, and the sheet behind the button passes it on to the rows.
 * When a sheet unmounts, it calls applyQueuedOptions on that view model, so closing the sheet is
 * the step that puts the ticks into effect. The bar's height is exported because libraryRows
 * states the height of its rows in advance.
 */
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerService } from '@app/components/picker/PickerService';
import { BodyText } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { safeArea } from '@app/components/theme/safeArea';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { writeNumber } from '@app/core/translation/writeNumber';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { FilterKind } from '../query/workoutFilters';
import { difficultyOptions, durationOptions, zoneOptions } from './filterOptions';
import { FilterRows, type FilterRowsProps } from './FilterRows';
import { FilterViewModel } from './FilterViewModel';

const FIELD_HEIGHT = 44;
/**
 * The space above and below a field. It enters only the total height: no style here sets it, and
 * the fields are centred in whatever height the bar is given.
 */
const SPACE_AROUND = 16;
/**
 * 44 + 2 * 16 = 76. The filter row in the list gets this height, so a taller field has to be
 * entered in FIELD_HEIGHT, not just in the styles, or the row would be too low for it.
 */
export const FILTER_BAR_HEIGHT = FIELD_HEIGHT + 2 * SPACE_AROUND;

/** The three filters that riders use most, in a bar above the workouts. `inset` is the space at each side. */
export const PrimaryFilters = observer(function PrimaryFilters({ inset }: { readonly inset: number }) {
  const { viewModel } = useViewModel(FilterViewModel);
  return (
    <ScrollView
      horizontal
      testID="filterBar"
      showsHorizontalScrollIndicator={false}
      style={styles.bar}
      contentContainerStyle={[styles.fields, { paddingHorizontal: inset }]}
    >
      <MultiPicker
        title={tStr('Duration')}
        testID="filterBarDurationPicker"
        viewModel={viewModel}
        kind="selectedDurationFilterOptions"
        options={durationOptions()}
      />
      <MultiPicker
        title={tStr('Zone')}
        caption={tStr('The primary training intensity of a workout.')}
        testID="filterBarZonePicker"
        viewModel={viewModel}
        kind="selectedProgressionFilterOptions"
        options={zoneOptions(viewModel.progressionFilterOptions)}
      />
      <MultiPicker
        title={tStr('Difficulty')}
        caption={tStr('How challenging a workout is likely to be, based on your current fitness.')}
        testID="filterBarDifficultyPicker"
        viewModel={viewModel}
        kind="selectedDifficultyFilterOptions"
        options={difficultyOptions()}
      />
    </ScrollView>
  );
});

interface MultiPickerProps<Kind extends FilterKind> extends FilterRowsProps<Kind> {
  /**
   * Also tells the pickers apart: a button reports itself as expanded when the open picker's
   * config has the same title. Two pickers with equal titles would both report it.
   */
  readonly title: string;
  readonly caption?: string;
  readonly testID: string;
}

/** A picker that stays open while its rows are ticked. */
const MultiPicker = observer(function MultiPicker<Kind extends FilterKind>(props: MultiPickerProps<Kind>) {
  const { title, testID, viewModel, kind } = props;
  const picker = useContainer(PickerService);
  const count = viewModel.selected(kind).length;
  // With two zones ticked the button reads "Zone (2)", with none just "Zone". The same text goes
  // into the accessibility label, so the count is spoken too.
  const text = count > 0 ? `${title} (${writeNumber(count)})` : title;
  return (
    <BasicPicker
      title={title}
      testID={testID}
      role="combobox"
      aria-expanded={picker.isOpen && picker.config.title === title}
      accessibilityLabel={tStr({ id: '{title} picker', values: { title: text } })}
      containerStyle={[styles.field, count > 0 && styles.activeField]}
      render={() => <MultiPickerSheet {...props} />}
      inputRenderer={() => (
        <>
          <BodyText
            text={text}
            level="small"
            color={count > 0 ? 'grey15' : 'grey12'}
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
          />
          <Icon name="arrow-down" size={10} color="grey9" />
        </>
      )}
    />
  );
});

/**
 * The effect does nothing on mount. It returns applyQueuedOptions as its cleanup, which React runs
 * on unmount, or for the old view model if another one is passed in.
 */
function MultiPickerSheet<Kind extends FilterKind>({
  title,
  caption,
  viewModel,
  kind,
  options,
}: MultiPickerProps<Kind>) {
  // The ticks apply however the sheet is closed: by a press beside it, by Back or by another picker.
  useEffect(() => () => viewModel.applyQueuedOptions(), [viewModel]);
  return (
    <ScrollView contentContainerStyle={safeArea('Bottom')}>
      <View role="group" aria-label={title} style={styles.sheet}>
        {caption && <BodyText text={caption} level="small" color="grey9" style={styles.caption} />}
        <FilterRows viewModel={viewModel} kind={kind} options={options} />
      </View>
    </ScrollView>
  );
}

/**
 * flexGrow on both the container and the fields lets the fields share spare width on a wide
 * screen. When they need more than the screen offers, the content grows past it and scrolls.
 */
const styles = StyleSheet.create({
  // Long translations make the bar scroll; its faded edges show that.
  bar: { maskImage: 'linear-gradient(90deg, transparent, black 16px, black calc(100% - 16px), transparent)' },
  fields: { flexGrow: 1, alignItems: 'center', columnGap: 8 },
  field: {
    flexGrow: 1,
    minWidth: 76,
    height: FIELD_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: 6,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: colors.grey5,
    borderRadius: 2,
    backgroundColor: colors.grey2,
  },
  activeField: { borderColor: colors.red2 },
  sheet: { paddingHorizontal: 16, paddingTop: 4, paddingBottom: 28 },
  caption: { paddingVertical: 8 },
});
