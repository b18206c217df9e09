/*
 * Builds the form for an activity without a workout, used both for adding and for editing. useForm
 * holds the values and runs validateMiscActivity, each field writes its part back through
 * form.change, and SchedulingFormFrame supplies the title, the button and the submit. Which fields
 * appear depends on the current values: the ride type is for cycling only, and the race priority
 * shows only where one is set. EffortFields receives the same form and handles duration and
 * effort.
 */
import { RequireRole } from '@app/components/accessibility/RequireRole';
import { TimePicker } from '@app/components/date-time/TimePicker';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { useForm } from '@app/components/forms/useForm';
import { OptionStrip } from '@app/components/inputs/OptionStrip';
import TextField from '@app/components/inputs/TextField';
import { PickerField } from '@app/components/picker/PickerField';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { ActivityType, OpenType, RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { Roles } from '@app/domain/member/Roles';
import { MISC_ACTIVITY_FORM_KEY } from '@app/slots/scheduling';
import { shortActivityNoun } from '@app/widgets/scheduling/activityNouns';
import { observer } from 'mobx-react-lite';
import { RecurrenceTypePicker } from '../repeat/RecurrenceTypePicker';
import { DayField, SchedulingFormFrame, type SchedulingFormProps } from '../SchedulingForm';
import { EffortFields } from './EffortFields';
import { type MiscFormValues, validateMiscActivity } from './miscActivityValues';

/**
 * The panel supplies the initial values and the submit function, so the form itself does not know
 * whether an activity is created or updated, apart from isNew.
 */
export interface MiscActivityFormProps extends SchedulingFormProps<MiscFormValues> {
  /** A completed activity, whose planned values show under the fields. */
  readonly displayPlannedValues?: PlannedActivity;
}

/** The form of a ride, run, swim or other activity that has no workout. */
export const MiscActivityForm = observer(function MiscActivityForm(props: MiscActivityFormProps) {
  const { isNew, initialValues, onSubmit, sidePanelState, displayPlannedValues } = props;
  // The ScrollingFormItem ids have to match the keys under which validateMiscActivity reports
  // errors: name in this form, and durationHours, intensity and stressEstimateValue in
  // EffortFields.
  const form = useForm({ initialValues, validate: validateMiscActivity, onSubmit });
  const { values } = form;
  // The noun follows the activity type and is capitalised for the title, which puts it after "Add"
  // or "Edit".
  const noun = shortActivityNoun(values.activityType, 'cap-first');
  // A new activity starts with RacePriority.None and therefore shows no race selector. For an
  // activity that belongs to a group, such as a leg or a stage, the selector is shown but locked,
  // since its priority is that of the event. The ride type also needs the BPOpenRide role.
  return (
    <SchedulingFormFrame
      title={isNew ? tStr({ id: 'Add {0}', values: { 0: noun } }) : tStr({ id: 'Edit {0}', values: { 0: noun } })}
      submitButtonText={isNew ? tStr('Add') : tStr('Save')}
      sidePanelKey={MISC_ACTIVITY_FORM_KEY}
      form={form}
      isNew={isNew}
      sidePanelState={sidePanelState}
    >
      <ScrollingFormItem id="name">
        <TextField
          label={tStr('Name')}
          placeholder={tStr('Please enter a name')}
          value={values.name}
          onChangeText={(name) => form.change({ name })}
          onBlur={() => form.touch('name')}
        />
      </ScrollingFormItem>
      {values.activityType === ActivityType.Cycling && (
        <RequireRole roles={Roles.BPOpenRide}>
          <OpenTypeStrip openType={values.openType} onChange={(openType) => form.change({ openType })} />
        </RequireRole>
      )}
      {values.racePriority !== RacePriority.None && (
        <RacePrioritySelector
          racePriority={values.racePriority}
          isDisabled={!values.isNonTriathlonEvent}
          setRacePriority={(racePriority) => form.change({ racePriority })}
        />
      )}
      <FormFields heading={tStr('Schedule (noun)')}>
        <DayField date={values.date} onChange={(date) => form.change({ date })} />
        <RecurrenceTypePicker
          recurrence={values.recurrence}
          date={values.date}
          sidePanelKey={MISC_ACTIVITY_FORM_KEY}
          onChange={(recurrence) => form.change({ recurrence })}
        />
        <TimePicker
          title={tStr('Start Time (Optional)')}
          checkboxLabel={tStr('Set activity time')}
          accessibilityCheckboxLabel={tStr('Checkbox to enable ability to set activity time')}
          duration={values.timeOfDay}
          onDurationChange={(timeOfDay) => form.change({ timeOfDay })}
        />
      </FormFields>
      <EffortFields form={form} planned={displayPlannedValues} />
    </SchedulingFormFrame>
  );
});

/**
 * Offers the two ride types as a strip in which one can be checked. A value that is neither of
 * them, such as OpenType.None, leaves both unchecked.
 */
function OpenTypeStrip(props: { readonly openType: OpenType; readonly onChange: (openType: OpenType) => void }) {
  useSubscribeToLanguageChanges();
  // The list is built during render because its names are translated, and a list made once outside
  // would keep the language of that moment.
  const openTypes = [
    { openType: OpenType.SoloRide, name: tStr('Solo Ride'), id: 'open-type-solo', event: 'solo-ride' },
    { openType: OpenType.GroupRide, name: tStr('Group Ride'), id: 'open-type-group', event: 'group-ride' },
  ];
  // The position is spoken along with the name, for example "Solo Ride, Option 1 of 2". It is
  // derived from the list, so it stays right when an entry is added.
  return (
    <OptionStrip accessibilityLabel={tStr('Type of Ride')} testID="open-ride-type-selector">
      {openTypes.map(({ openType, name, id }, index) => (
        <OptionStrip.Item
          key={id}
          label={name}
          level="small"
          accessibilityLabel={`${name}, Option ${index + 1} of ${openTypes.length}`}
          isChecked={openType === props.openType}
          onPress={() => props.onChange(openType)}
        />
      ))}
    </OptionStrip>
  );
}

interface RacePrioritySelectorProps {
  readonly racePriority: RacePriority;
  /**
   * Receives RacePriority.None when the rider picks "Not a race".
   */
  readonly setRacePriority: (racePriority: RacePriority) => void;
  /**
   * True for a leg or a stage, which cannot have a priority of its own.
   */
  readonly isDisabled: boolean;
}

/**
 * Holds no state: the picker shows the priority from the form and passes a choice straight back to
 * it.
 */
function RacePrioritySelector({ racePriority, setRacePriority, isDisabled }: RacePrioritySelectorProps) {
  useSubscribeToLanguageChanges();
  // The label is looked up in RacePriority by value, which for a numeric enum gives the member's
  // name, such as "A" for RacePriority.A. These letters are not translated, unlike "Not a race".
  const races = [RacePriority.A, RacePriority.B, RacePriority.C].map((value) => ({
    value,
    label: RacePriority[value],
  }));
  return (
    <PickerField
      title={tStr('Race')}
      options={[{ value: RacePriority.None, label: tStr('Not a race') }, ...races]}
      value={racePriority}
      isDisabled={isDisabled}
      onChange={setRacePriority}
    />
  );
}
