/*
 * Demonstrates a whole form in a side panel, along with notices and date inputs. Pressing the
 * button opens EventForm, which keeps the values itself and hands them to useStatelessForm for
 * checking. Submitting goes through runFormSubmitFn, and the panel state from the same hook goes
 * to SidePanelForm. The first save is made to fail and later ones succeed, so both outcomes can be
 * tried by hand.
 */
import Button from '@app/components/buttons/Button';
import { DatePicker } from '@app/components/date-time/DatePicker';
import { DatePickerInput } from '@app/components/date-time/DatePickerInput';
import { TimePicker } from '@app/components/date-time/TimePicker';
import { FormDivider } from '@app/components/forms/FormDivider';
import { FormNotification } from '@app/components/forms/FormNotification';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useStatelessForm } from '@app/components/forms/useStatelessForm';
import { MultiLineInput } from '@app/components/inputs/MultiLineInput';
import TextField from '@app/components/inputs/TextField';
import { BasicPicker } from '@app/components/picker/BasicPicker';
import { PickerInput } from '@app/components/picker/PickerInput';
import { PickerItem } from '@app/components/picker/PickerItem';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { type DateTime, type Duration, durationOf } from '@app/core/dates/DateTime';
import { delay } from '@app/core/tools/timing';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Specimens } from '../Specimens';

export default function Forms() {
  // The panel is given the component and not an element, so EventForm must work without props.
  const panels = useContainer(SidePanelService);
  return (
    <>
      <Specimens title="A form with six fields">
        <Button text="Add event" onPress={() => panels.openPrimary(EventForm)} />
      </Specimens>
      <Specimens title="Notices" stacked>
        <FormNotification type="success" text="Name Changed" />
        <FormNotification type="error" text="Speed sensor required." isAnimated={false} />
        <FormDivider heading="Repeat" />
      </Specimens>
      <Specimens title="Date and time" stacked>
        <Dates />
      </Specimens>
    </>
  );
}

/**
 * One input starts empty and the other filled, so both looks are visible at once. The state is
 * held here because the pickers receive their value and report changes.
 */
function Dates() {
  const [date, setDate] = useState<DateTime | null>(null);
  const [time, setTime] = useState<Duration | null>(durationOf(45_000_000));
  return (
    <>
      <DatePicker
        testID="datePicker"
        selectedDate={date}
        onSelectedDateChange={setDate}
        inputRenderer={() => <DatePickerInput date={date} />}
      />
      <TimePicker title="Start time" checkboxLabel="Set a start time" duration={time} onDurationChange={setTime} />
    </>
  );
}

/**
 * Holds what the inputs hold: duration and distance stay text as typed and are not parsed.
 */
interface EventValues {
  readonly name: string;
  readonly type: string;
  /**
   * Null means that no day has been chosen, which the required check treats like an empty text.
   */
  readonly date: DateTime | null;
  readonly duration: string;
  readonly distance: string;
  readonly notes: string;
}

/**
 * Also the mark of an untouched form, which is recognised by identity. Keep it a single object
 * outside the component; one built in each render would make the form count as changed from the
 * start.
 */
const empty: EventValues = { name: '', type: '', date: null, duration: '', distance: '', notes: '' };
/**
 * Everything but notes. The names match the ids of the ScrollingFormItems below, so keep the two
 * in step.
 */
const required = ['name', 'type', 'date', 'duration', 'distance'] as const;

/** Its first save fails. */
function EventForm() {
  const [values, setValues] = useState(empty);
  // Counts the attempts of this mounted form. When the form is mounted anew it starts at 0, and
  // the first save fails again.
  const [saves, setSaves] = useState(0);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // Merges into the latest values and not into those of this render, so two changes in quick
  // succession do not undo each other. Each call makes a new object, so the form stays changed
  // even after a typed letter is deleted.
  const change = (part: Partial<EventValues>) => setValues((last) => ({ ...last, ...part }));
  const save = async () => {
    // Raises the count for the next render only; the constant saves keeps its value inside this
    // call. On the first attempt the test below still sees 0 and throws, on a later one it sees 1
    // or more and the promise resolves.
    setSaves(saves + 1);
    // The pause leaves time for the saving state to be seen before the outcome.
    await delay(300);
    if (saves === 0) throw new Error('The event was not saved. Please try again.');
  };
  const form = useStatelessForm({
    values,
    validateOnChange: true,
    // Gives one entry for each required field without a value, and an empty object when all are
    // filled. With only the name entered, the result has 'Required' for type, date, duration and
    // distance. The text '0' passes, since only an empty text or null counts as missing.
    validate: (given) => Object.fromEntries(required.filter((name) => !given[name]).map((name) => [name, 'Required'])),
    // The save runs inside runFormSubmitFn and is not called directly, so that the hook behind
    // sidePanelState takes part in its progress and its error.
    onSubmit: () => runFormSubmitFn(save),
  });
  // The result of submit is dropped with void because the press handler does not wait for it.
  return (
    <SidePanelForm
      title="Add Event"
      formState={{ ...form, isChanged: values !== empty }}
      sidePanelState={sidePanelState}
      footer={{ type: 'back-and-success', button2: { text: 'Save', onPress: () => void form.submit() } }}
    >
      <View style={styles.fields}>
        <ScrollingFormItem id="name">
          <TextField label="Name" value={values.name} onChangeText={(name) => change({ name })} />
        </ScrollingFormItem>
        <ScrollingFormItem id="type">
          <BasicPicker
            title="Type"
            selectedValue={values.type}
            onSelectedValueChange={(type) => change({ type })}
            inputRenderer={({ selectedLabel }) => <PickerInput label="Type" value={selectedLabel} />}
          >
            <PickerItem label="Road race" value="road" />
            <PickerItem label="Time trial" value="trial" />
            <PickerItem label="Gran fondo" value="fondo" />
            <PickerItem label="Cyclocross" value="cross" isDisabled />
          </BasicPicker>
        </ScrollingFormItem>
        <ScrollingFormItem id="date">
          <DatePicker
            selectedDate={values.date}
            onSelectedDateChange={(date) => change({ date })}
            inputRenderer={() => <DatePickerInput date={values.date} />}
          />
        </ScrollingFormItem>
        <FormDivider heading="Target" />
        <ScrollingFormItem id="duration">
          <TextField label="Duration" value={values.duration} onChangeText={(duration) => change({ duration })} />
        </ScrollingFormItem>
        <ScrollingFormItem id="distance">
          <TextField label="Distance" value={values.distance} onChangeText={(distance) => change({ distance })} />
        </ScrollingFormItem>
        <ScrollingFormItem id="notes">
          <MultiLineInput label="Notes" value={values.notes} onChangeText={(notes) => change({ notes })} />
        </ScrollingFormItem>
      </View>
    </SidePanelForm>
  );
}

const styles = StyleSheet.create({
  fields: { gap: 20 },
});
