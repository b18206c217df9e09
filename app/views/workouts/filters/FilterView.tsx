/*
 * Builds the panel in which the rider sorts and filters the library, and the function that opens
 * it. The controls show the view model's selection and send each change back to it. Whether a
 * section is open is the only state kept in the components. On a phone the edits reach the library
 * through the apply button, while on a tablet they have already been applied and the panel only
 * needs closing.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import Button from '@app/components/buttons/Button';
import { Divider } from '@app/components/feedback/Divider';
import { Icon } from '@app/components/icons/Icon';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem } from '@app/components/picker/PickerItem';
import { BasicSidePanel, type BasicSidePanelProps } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import type { ProgressionId } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Keyboard, StyleSheet, TouchableOpacity, View } from 'react-native';
import { defaultSortOption, type FilterKind, type SortOption, sortOptions } from '../query/workoutFilters';
import { WorkoutsListService } from '../query/WorkoutsListService';
import {
  customOptions,
  difficultyOptions,
  durationOptions,
  getSortOptionLabel,
  rungmarkFilterOptions,
  workoutTypeFilterOptions,
  zoneOptions,
} from './filterOptions';
import { FilterRow, FilterRows, type FilterRowsProps } from './FilterRows';
import { FilterViewModel } from './FilterViewModel';

/**
 * Used both to open the panel and as the key of its frame, so the two stay the same.
 */
const FILTER_VIEW_KEY = 'FilterView';

/**
 * Takes the service as an argument, because it runs in a press handler, where hooks such as
 * useContainer cannot be called.
 */
export function openFilters(panels: SidePanelService): void {
  Keyboard.dismiss();
  panels.openSlideOver(FilterView, {}, FILTER_VIEW_KEY);
}

/** The side panel with the sort and every filter. */
const FilterView = observer(function FilterView() {
  useSendScreenViewEvent('filters');
  const { viewModel } = useViewModel(FilterViewModel);
  const panels = useContainer(SidePanelService);
  // The teams to filter by come from the shared list service. Reading them during render makes the
  // section follow when they change.
  const { teams } = useContainer(WorkoutsListService);
  const { selectedSortOption, selectedInstructionFilterOption } = viewModel.selection;
  // The count leaves out the sort, so the clear button checks that separately: with 0 ticks and
  // the sort 'tss-asc' it is not muted.
  const count = viewModel.totalFilterItemsSelected;

  // The edits are handed over before the panel closes, because the queue belongs to this panel's
  // view model.
  const apply = () => {
    viewModel.applyQueuedOptions();
    panels.closeSlideOver();
  };
  // This must agree with the view model, which uses the same flag to decide whether edits are
  // queued. A phone without the apply button would have no way to hand over its queue. A tablet
  // has nothing queued, so closing is enough.
  const exits: BasicSidePanelProps = isTablet
    ? { secondaryHeaderButton: { icon: 'arrow-right', onPress: () => panels.closeSlideOver() } }
    : {
        footer: {
          type: 'back-and-success',
          button2: {
            text: tStr('Apply Filters'),
            onPress: apply,
            props: { ButtonComponent: Button, size: 'small', testID: 'applyFiltersButton' },
          },
        },
      };

  // Most sections hold a list of values and share FilterSection. The instructions filter is a
  // single boolean, so it uses a row of its own at the end.
  return (
    <BasicSidePanel title={tStr('Filters')} sidePanelKey={FILTER_VIEW_KEY} scroll {...exits}>
      <BasicPicker
        title={tStr('Sort By')}
        selectedValue={selectedSortOption}
        onSelectedValueChange={(option: SortOption) => viewModel.handleSelectedSortOptionChange(option)}
        inputRenderer={({ selectedLabel }) => <PickerInput label={tStr('Sort By')} value={selectedLabel} />}
      >
        {sortOptions.map((option) => (
          <PickerItem key={option} value={option} label={getSortOptionLabel(option)} />
        ))}
      </BasicPicker>
      <View style={styles.summary}>
        <BodyText level="small" role="status" text={tStr({ id: '{0} Selected', values: { 0: count } })} />
        <Button
          size="small"
          text={tStr('Clear')}
          testID="clearButton"
          onPress={() => viewModel.handleFilterClear()}
          isMuted={count === 0 && selectedSortOption === defaultSortOption}
        />
      </View>

      <FilterSection
        label={tStr('Duration')}
        viewModel={viewModel}
        kind="selectedDurationFilterOptions"
        options={durationOptions()}
      />
      <FilterSection
        label={tStr('Zone')}
        viewModel={viewModel}
        kind="selectedProgressionFilterOptions"
        options={zoneOptions(viewModel.progressionFilterOptions)}
        renderBelow={(zone) => <ProfileRows viewModel={viewModel} zone={zone} />}
      />
      <FilterSection
        label={tStr('Difficulty')}
        viewModel={viewModel}
        kind="selectedDifficultyFilterOptions"
        options={difficultyOptions()}
      />
      <FilterSection
        label={tStr('Ridegrade')}
        viewModel={viewModel}
        kind="selectedRungmarkFilterOptions"
        options={rungmarkFilterOptions()}
      />
      <FilterSection
        label={tStr('Workout Type')}
        viewModel={viewModel}
        kind="selectedWorkoutTypeFilterOptions"
        options={workoutTypeFilterOptions()}
      />
      <FilterSection
        label={tStr('Custom')}
        viewModel={viewModel}
        kind="selectedCustomFilterOptions"
        options={customOptions()}
      />
      <FilterSection
        label={tStr('Teams')}
        viewModel={viewModel}
        kind="selectedTeamFilterOptions"
        options={teams.map(({ id, name }) => ({ value: id, label: name }))}
      />
      <Divider style={styles.lastDivider} />
      <FilterRow
        label={tStr('Instructions Only')}
        testID="checkInstructionsOnly"
        isChecked={selectedInstructionFilterOption}
        onChange={(isTicked) => viewModel.handleInstructionsFilterOptionChange(isTicked)}
      />
    </BasicSidePanel>
  );
});

/** The zones are open at first, and so is every section that has a tick. */
function FilterSection<Kind extends FilterKind>({
  label,
  ...rows
}: FilterRowsProps<Kind> & { readonly label: string }) {
  // The initial value is worked out once, when the section mounts. A section that starts with
  // 'T100' ticked opens, and it stays open if the rider then clears the filters. From then on only
  // its header opens or closes it.
  const [isOpen, setIsOpen] = useState(
    () => rows.kind === 'selectedProgressionFilterOptions' || rows.viewModel.selected(rows.kind).length > 0,
  );
  // Closing a section unmounts its rows but loses no ticks, since those are in the view model.
  // This component is no observer: the rows track the selection themselves.
  return (
    <View role="group" aria-label={label}>
      <Divider />
      <TouchableOpacity
        role="button"
        aria-expanded={isOpen}
        aria-label={label}
        activeOpacity={0.6}
        onPress={() => setIsOpen(!isOpen)}
        style={styles.sectionHeader}
      >
        <Icon name={isOpen ? 'minus' : 'plus'} size={16} />
        <BodyText level="large" weight="semibold" color="grey15" text={label} />
      </TouchableOpacity>
      {isOpen && (
        <View style={styles.sectionRows}>
          <FilterRows {...rows} />
        </View>
      )}
    </View>
  );
}

/**
 * An observer of its own, because renderBelow only creates the element inside FilterRows. The
 * profile ticks are read here, so a change to one has to redraw this component.
 */
const ProfileRows = observer(function ProfileRows({
  viewModel,
  zone,
}: {
  readonly viewModel: FilterViewModel;
  /**
   * Part of each tick's identity: profile 7 under one zone is ticked separately from profile 7
   * under another.
   */
  readonly zone: ProgressionId;
}) {
  // These rows show only under a ticked zone. Unticking the zone removes them, and the view model
  // drops their ticks in the same edit.
  return (
    <View style={styles.profiles}>
      {viewModel.profileOptions(zone).map(({ profileId, displayValue }) => (
        <FilterRow
          key={profileId}
          label={displayValue}
          isChecked={viewModel.isProfileOptionSelected({ zone, profileId })}
          onChange={(isTicked) => viewModel.handleProfileFilterChange({ zone, profileId }, isTicked)}
        />
      ))}
    </View>
  );
});

/**
 * The left margin sets the profiles in from the zone they belong to.
 */
const styles = StyleSheet.create({
  summary: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginVertical: 16 },
  sectionHeader: { minHeight: 52, flexDirection: 'row', alignItems: 'center', columnGap: 14 },
  sectionRows: { paddingBottom: 8 },
  profiles: { marginLeft: 32 },
  lastDivider: { marginBottom: 8 },
});
