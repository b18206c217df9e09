/*
 * Lets the rider choose a discipline from a list grouped by category. The type prop selects a row
 * of CATEGORIES, and that row decides which groups appear and in which order. The field shows the
 * text of the current discipline by itself, without looking it up among the offered items.
 */
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem, PickerItemSeparator } from '@app/components/picker/PickerItem';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import type { CustomPlanDiscipline } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { ALL_DISCIPLINES, DisciplineCategory, getDisciplineCategoryText } from '@app/domain/events/disciplines';
import { getDisciplineText } from '@app/domain/events/eventTexts';

const { RoadRacing, Triathlon, OffRoad, Other } = DisciplineCategory;
const CATEGORIES = {
  all: [RoadRacing, Triathlon, OffRoad, Other],
  'plan-goal': [RoadRacing, Triathlon, OffRoad],
  'single-only': [RoadRacing, OffRoad],
  'triathlon-only': [Triathlon],
} as const;

/**
 * Taken from the keys of the table, so a new row there is at once a valid type.
 */
export type DisciplinePickerType = keyof typeof CATEGORIES;

export interface DisciplinePickerProps {
  readonly title: string;
  readonly type: DisciplinePickerType;
  readonly discipline: CustomPlanDiscipline | undefined;
  readonly onChange: (discipline: CustomPlanDiscipline) => void;
  readonly isDisabled?: boolean;
  readonly testID: string;
}

/**
 * What is left in picker, isDisabled and testID, goes to BasicPicker unchanged.
 */
export function DisciplinePicker({ title, type, discipline, onChange, ...picker }: DisciplinePickerProps) {
  useSubscribeToLanguageChanges();
  // A locked picker also shows a discipline that it does not offer, as for a leg of a triathlon.
  const field = () => (
    <PickerInput label={title} placeholder={tStr('Please select a discipline')} value={getDisciplineText(discipline)} />
  );
  // Each category yields its separator followed by its disciplines. For "single-only" that is the
  // RoadRacing heading and items, then the OffRoad heading and items.
  return (
    <BasicPicker
      {...picker}
      title={title}
      selectedValue={discipline}
      onSelectedValueChange={onChange}
      inputRenderer={field}
    >
      {CATEGORIES[type].flatMap((category) => [
        <PickerItemSeparator key={DisciplineCategory[category]} label={getDisciplineCategoryText(category)} />,
        ...ALL_DISCIPLINES.filter((each) => each.category === category).map(({ value, text }) => (
          <PickerItem key={value} value={value} label={text()} />
        )),
      ])}
    </BasicPicker>
  );
}
