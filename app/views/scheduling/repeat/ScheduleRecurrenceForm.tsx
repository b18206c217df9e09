/*
 * Edits one repeat rule in a side panel and hands it to the caller on confirmation. The form state
 * starts from defaults for the chosen kind, overlaid with the caller's rule if there is one. The
 * parts below read that state and write single fields back with form.change, so choices that are
 * hidden for the moment keep their values. Counts may be unfinished while the rider types and are
 * put right on submission.
 */
import Button, { type ButtonProps } from '@app/components/buttons/Button';
import { DateField } from '@app/components/date-time/DateField';
import { Divider } from '@app/components/feedback/Divider';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { type Form, useForm } from '@app/components/forms/useForm';
import { WholeNumberInput } from '@app/components/inputs/NumberInput';
import { PickerField } from '@app/components/picker/PickerField';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { colors } from '@app/components/theme/colors';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import type { StoredDay } from '@app/core/dates/StoredDay';
import { RecurType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import {
  convertDateToIsoWeekday,
  DEFAULT_RECUR_CUSTOM_EVERY_COUNT,
  DEFAULT_RECUR_OCCURRENCES,
  EndCriteria,
  type IsoWeekday,
  type RecurrenceFields,
} from '@app/domain/scheduling/recurrenceFields';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { recurrenceWeekdays } from './recurrenceSummary';

export const RECURRENCE_FORM_KEY = 'ScheduleRecurrenceFormView';

export interface ScheduleRecurrenceFormProps {
  /** The day of the activity. */
  readonly selectedDate: StoredDay;
  /**
   * NoRepeat is not allowed and makes the form throw while it renders.
   */
  readonly recurType: RecurType;
  /**
   * Left out for a newly chosen kind, which then starts from the defaults alone.
   */
  readonly initialValues?: RecurrenceFields;
  /** The caller closes the panel. */
  readonly onSubmit: (rule: RecurrenceFields) => void;
}

/**
 * Fills in the fields of all three endings, not just the chosen one, so that switching to a date
 * or a count finds a usable value. The end date starts on the activity's own day, the earliest the
 * date field accepts. A custom rule also gets the weekday of that day: for Wednesday, 5 June 2024,
 * the list is [3], so a switch to weeks begins with one day chosen.
 */
function defaultRule(recurType: RecurType, selectedDate: StoredDay): RecurrenceFields {
  if (recurType === RecurType.NoRepeat) {
    throw new Error('Do not pass no repeat recurrence type to SchedulingRecurrenceContainer');
  }
  return {
    recurType,
    recurEndCriteria: EndCriteria.Never,
    recurOccurrences: DEFAULT_RECUR_OCCURRENCES,
    recurEndDate: selectedDate,
    ...(recurType === RecurType.Custom && {
      recurCustomType: RecurType.Daily,
      recurCustomEveryCount: DEFAULT_RECUR_CUSTOM_EVERY_COUNT,
      recurCustomWeekdays: [convertDateToIsoWeekday(selectedDate)],
    }),
  };
}

/** A field that still has the focus may hold 0, a fraction or nothing. */
function withWholeCounts(rule: RecurrenceFields): RecurrenceFields {
  // Cuts off fractions and raises the result to 1: 2.7 becomes 2, while 0, 0.5 and a missing count
  // become 1.
  const atLeastOne = (count = 1) => Math.max(1, Math.trunc(count));
  // For the other kinds this is false, and spreading false adds no field, so they do not gain a
  // custom step.
  const step = rule.recurType === RecurType.Custom && { recurCustomEveryCount: atLeastOne(rule.recurCustomEveryCount) };
  return { ...rule, recurOccurrences: atLeastOne(rule.recurOccurrences), ...step };
}

/** The panel in which the rider says how a series goes on, and how it ends. */
export const ScheduleRecurrenceForm = observer(function ScheduleRecurrenceForm(props: ScheduleRecurrenceFormProps) {
  const { selectedDate, recurType, initialValues, onSubmit } = props;
  // The caller's values come last and win over the defaults. Fields that its rule lacks keep the
  // default.
  const form = useForm<RecurrenceFields>({
    initialValues: { ...defaultRule(recurType, selectedDate), ...initialValues },
    // The rule may still carry an end date or a count that does not belong to the chosen ending.
    // Readers must go by recurEndCriteria.
    onSubmit: (rule) => onSubmit(withWholeCounts(rule)),
  });
  const { recurEndCriteria, recurEndDate, recurOccurrences } = form.values;
  // Builds the props of one ending button. Pressing it changes the criterion alone, so a date or
  // count entered before is still there when the rider switches back.
  const end = (criteria: EndCriteria) => ({
    isChosen: recurEndCriteria === criteria,
    onPress: () => form.change({ recurEndCriteria: criteria }),
  });
  return (
    <SidePanelForm
      title={tStr('Schedule Repeating')}
      sidePanelKey={RECURRENCE_FORM_KEY}
      formState={form}
      sidePanelState={{ submissionStatus: 'none' }}
      footer={{ type: 'back-and-success', button2: { text: tStr('Confirm'), onPress: () => void form.submit() } }}
    >
      <FormFields>
        {recurType === RecurType.Custom && <CustomRecurrenceSubForm form={form} />}
        <CapsLabel text={tStr('Repeating Ends')} />
        <View style={styles.row}>
          <ChoiceButton text={tStr('Never')} {...end(EndCriteria.Never)} />
          <ChoiceButton text={tStr('On (a date)')} {...end(EndCriteria.OnDate)} />
          <ChoiceButton text={tStr('After')} {...end(EndCriteria.AfterOccurrences)} />
        </View>
        {recurEndCriteria === EndCriteria.OnDate && (
          <ScrollingFormItem id="recurEndDate">
            <DateField
              selectedDate={recurEndDate}
              minDate={selectedDate}
              defaultStartingVisibleDate={selectedDate}
              onSelectedDateChange={(day) => form.change({ recurEndDate: day })}
            />
          </ScrollingFormItem>
        )}
        {recurEndCriteria === EndCriteria.AfterOccurrences && (
          <View>
            <WholeNumberInput
              label={tStr('Times to repeat')}
              min={1}
              number={recurOccurrences}
              onNumberChange={(count) => form.change({ recurOccurrences: count ?? undefined })}
            />
          </View>
        )}
      </FormFields>
    </SidePanelForm>
  );
});

/**
 * Edits the step and unit of a custom rule in the parent's form and holds no state of its own. It
 * is not an observer, hence its own subscription to language changes.
 */
function CustomRecurrenceSubForm({ form }: { readonly form: Form<RecurrenceFields> }) {
  useSubscribeToLanguageChanges();
  // An emptied number field is stored as undefined and becomes 1 on submission. The weekdays fall
  // back to an empty list because a rule need not have any.
  const { recurCustomType, recurCustomEveryCount, recurCustomWeekdays = [] } = form.values;
  const units = [
    { value: RecurType.Daily, label: tStr('Day(s)') },
    { value: RecurType.Weekly, label: tStr('Week(s)') },
    { value: RecurType.Monthly, label: tStr('Month(s)') },
  ];
  // The weekday buttons show for weeks only. Changing the unit leaves the chosen days in the rule,
  // so they return when the rider goes back to weeks.
  return (
    <>
      <CapsLabel text={tStr('Repeating Every')} />
      <View style={styles.row}>
        <WholeNumberInput
          accessibilityLabel={tStr('Repeating Every')}
          min={1}
          number={recurCustomEveryCount}
          onNumberChange={(count) => form.change({ recurCustomEveryCount: count ?? undefined })}
        />
        <View style={styles.unit}>
          <PickerField
            title={tStr('Frequency')}
            label=""
            options={units}
            value={recurCustomType}
            onChange={(unit) => form.change({ recurCustomType: unit })}
          />
        </View>
      </View>
      {recurCustomType === RecurType.Weekly && (
        <CustomWeekdaySelector
          selectedWeekdays={recurCustomWeekdays}
          onChange={(weekdays) => form.change({ recurCustomWeekdays: weekdays })}
        />
      )}
      <Divider color="grey6" style={styles.divider} />
    </>
  );
}

interface CustomWeekdaySelectorProps {
  readonly selectedWeekdays: readonly IsoWeekday[];
  readonly onChange: (weekdays: readonly IsoWeekday[]) => void;
}

/** At least one day stays chosen. */
function CustomWeekdaySelector({ selectedWeekdays, onChange }: CustomWeekdaySelectorProps) {
  const dates = useDateFormatter();
  const toggle = (day: IsoWeekday) => {
    // A new day goes to the end, so the list is in the order of the presses: [3] and then 1 gives
    // [3, 1]. Pressing the last chosen day does nothing.
    if (!selectedWeekdays.includes(day)) onChange([...selectedWeekdays, day]);
    else if (selectedWeekdays.length > 1) onChange(selectedWeekdays.filter((other) => other !== day));
  };
  // The full names for screen readers start with Sunday at index 0, while ISO weekdays run from 1
  // for Monday to 7 for Sunday. The remainder maps 7 to 0 and leaves 1 to 6 as they are.
  return (
    <View style={styles.weekdays}>
      {recurrenceWeekdays(dates).map(({ value, label }) => (
        <ChoiceButton
          key={value}
          text={label}
          accessibilityLabel={dates.localeData().weekdays()[value % 7]}
          isChosen={selectedWeekdays.includes(value)}
          onPress={() => toggle(value)}
        />
      ))}
    </View>
  );
}

/**
 * The caller's props are spread first, so the size, state and style set here cannot be overridden
 * by them.
 */
function ChoiceButton({ isChosen, ...rest }: ButtonProps & { readonly isChosen: boolean }) {
  return (
    <Button
      {...rest}
      size="small"
      isActive={isChosen}
      aria-pressed={isChosen}
      textStyle={{ color: isChosen ? colors.white : colors.grey10 }}
      style={styles.choice}
    />
  );
}

/**
 * Choice buttons share the width of their row equally, and without side padding the short weekday
 * labels fit next to each other.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  unit: { flex: 2 },
  weekdays: { flexDirection: 'row', gap: 4 },
  choice: { flex: 1, minHeight: 44, paddingHorizontal: 0 },
  divider: { marginVertical: 8 },
});
