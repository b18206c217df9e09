/*
 * Lets the rider choose how an activity repeats and shows the current rule as a summary below the
 * field. Choosing a repeating kind does not report it yet: it opens the editor, whose confirmed
 * rule goes to onChange and comes back as the recurrence prop. Leaving the editor without
 * confirming therefore keeps the old kind in the field.
 */
import { PickerField } from '@app/components/picker/PickerField';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { RecurType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { NO_REPEAT, type RecurrenceFields } from '@app/domain/scheduling/recurrenceFields';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { recurrenceSummary } from './recurrenceSummary';
import { RECURRENCE_FORM_KEY, ScheduleRecurrenceForm } from './ScheduleRecurrenceForm';

export interface RecurrenceTypePickerProps {
  readonly recurrence: RecurrenceFields;
  /** The day of the activity. */
  readonly date: DateTime;
  /** The key of the form's panel. On a tablet, the editor opens in the same column. */
  readonly sidePanelKey: string;
  readonly onChange: (recurrence: RecurrenceFields) => void;
}

/** The repeat field of a scheduling form. A rule changes only when the rider confirms it in the editor. */
export function RecurrenceTypePicker({ recurrence, date, sidePanelKey, onChange }: RecurrenceTypePickerProps) {
  const panels = useContainer(SidePanelService);
  const dates = useDateFormatter();
  const kinds = [
    { value: RecurType.NoRepeat, label: tStr('Does Not Repeat') },
    { value: RecurType.Daily, label: tStr('Daily') },
    { value: RecurType.Weekly, label: tStr('Weekly') },
    { value: RecurType.Monthly, label: tStr('Monthly') },
    { value: RecurType.Custom, label: tStr('Custom') },
  ];

  // Runs for a newly picked kind, where the editor starts from its defaults, and for a press on
  // the summary, which passes the current rule as the starting values.
  const edit = (recurType: RecurType, initialValues?: RecurrenceFields) => {
    // Nothing needs to be confirmed here, and the editor must not be opened for this kind: it
    // throws an error on NoRepeat.
    if (recurType === RecurType.NoRepeat) return onChange(NO_REPEAT);
    // The editor opens in the panel type of the calling form, and going back must name the same
    // type to return to that form.
    const { panelType } = panels.getSidePanelMeta(sidePanelKey);
    // The rule is handed over before the editor closes, since the editor does not close itself.
    const onSubmit = (rule: RecurrenceFields) => {
      onChange(rule);
      panels.goBackVariant(panelType);
    };
    // The editor works with stored days, so the date is converted on the way in.
    const props = { selectedDate: toStoredDay(date), recurType, initialValues, onSubmit };
    panels.open(panelType, { component: ScheduleRecurrenceForm, props, key: RECURRENCE_FORM_KEY });
  };
  return (
    <View>
      <PickerField title={tStr('Repeating')} options={kinds} value={recurrence.recurType} onChange={edit} />
      {recurrence.recurType !== RecurType.NoRepeat && (
        <TouchableOpacity
          role="button"
          activeOpacity={0.6}
          onPress={() => edit(recurrence.recurType, recurrence)}
          style={styles.summary}
        >
          <BodyText level="micro" text={recurrenceSummary(recurrence, dates)} style={styles.rule} />
          <BodyText level="micro" weight="semibold" color="red2" text={tStr('Change')} />
        </TouchableOpacity>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { minHeight: 44, marginBottom: -8, flexDirection: 'row', alignItems: 'center', gap: 16 },
  rule: { flex: 1 },
});
