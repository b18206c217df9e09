/*
 * Lets the rider edit a completed activity's name, notes and, where they apply, FTP and training
 * stress. The form starts from the activity and its matched plan, keeps the typed values in
 * useForm, and saves only the fields that changed. Training stress is asked for only when the
 * recording has no power. It can be entered as a number or chosen as an intensity, and both ways
 * end in the same pair of type and value in the form.
 */
import { OnlineService } from '@app/api/OnlineService';
import { useClick } from '@app/components/analytics/useClick';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { type Form, useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import TextField from '@app/components/inputs/TextField';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import type { Duration } from '@app/core/dates/DateTime';
import { StressEstimateType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { Activity } from '@app/data/entities/Activity';
import { changedFields } from '@app/domain/entities/changedFields';
import { ActivityDetailsService } from '@app/domain/rides/ActivityDetailsService';
import { convertIntensityToIntensityValue, type Intensity } from '@app/domain/scheduling/effort';
import { shortActivityNoun } from '@app/widgets/scheduling/activityNouns';
import { IntensityPicker } from '@app/widgets/scheduling/intensityFields';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { intensityFromStressEstimate, NameField, NotesField, TrainingStress } from '../../editFields';
import {
  type ActivityFormValues,
  estimateFromTss,
  getInitialFormValues,
  isFtpCapable,
  type StressEstimate,
  toActivityEdits,
  tssOf,
  validateActivityForm,
} from './activityFormValues';

/**
 * The footer opens the slide-out under this key and the form hands the same one to SidePanelForm,
 * so both must use this constant.
 */
export const EDIT_ACTIVITY_KEY = 'EditActivityDetailsForm';

export interface EditActivityFormProps {
  readonly activity: Activity;
  /**
   * When true, the stress fields are left out of the form.
   */
  readonly hasPowerData: boolean;
}

export const EditActivityForm = observer(function EditActivityForm({ activity, hasPowerData }: EditActivityFormProps) {
  const details = useContainer(ActivityDetailsService);
  const online = useContainer(OnlineService);
  const click = useClick();
  // The panel's state and the function that runs the save come from the same hook, so save has to
  // go through runFormSubmitFn for the panel to follow its progress.
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // A synchronisation that changes the activity must not wipe what the rider has typed.
  const [initialValues] = useState(() => getInitialFormValues(activity, activity.matchedPlannedActivity));
  // Offline it returns null without calling the service, and a refused update is thrown as an
  // error, so the caller can tell the two from the true of a completed save.
  const save = async (values: ActivityFormValues, before: readonly ActivityFormValues[]) => {
    if (!online.isOnline) return null;
    const toEdits = (each: ActivityFormValues) => toActivityEdits(each, activity);
    // Current and earlier values are converted in the same way before they are compared. The
    // comparison is thus between what would be stored, not between what was typed.
    const edits = changedFields(toEdits(values), ...before.map(toEdits));
    if (!(await details.updateActivityDetails(activity, edits))) throw new Error(tStr('Error saving activity'));
    return true;
  };
  const form = useForm({
    initialValues,
    validate: (values) => validateActivityForm(values, activity),
    onSubmit: (values, before) => runFormSubmitFn(() => save(values, before)),
  });
  const { values, errors } = form;
  // Builds the values for the {0} placeholder in the translated texts, capitalized for the title
  // and plain for the notes.
  const noun = (letterCase?: 'cap-first') => ({ 0: shortActivityNoun(activity.type, letterCase) });
  // The save button is disabled as long as any field has an error. The FTP field ignores a change
  // that contains anything but digits: typing "25a" leaves "25", while clearing the field is
  // accepted.
  return (
    <SidePanelForm
      title={tStr({ id: 'Edit {0}', values: noun('cap-first') })}
      sidePanelKey={EDIT_ACTIVITY_KEY}
      // An error disables the button, so it has to show before any submission.
      formState={{ errors, submitCount: 1, isChanged: form.isChanged }}
      sidePanelState={sidePanelState}
      footer={{
        type: 'success-only',
        disabled: Object.values(errors).some(Boolean),
        button2: { text: tStr('Save'), onPress: click('save', form.submit) },
      }}
    >
      <FormFields>
        <NameField value={values.name} onChangeText={(name) => form.change({ name })} />
        {isFtpCapable(activity) && (
          <ScrollingFormItem id="ftp">
            <TextField
              label={tStr('FTP')}
              placeholder={tStr('Enter your FTP')}
              testID="ftpInput"
              inputMode="numeric"
              value={values.ftp}
              onChangeText={(ftp) => /^\d*$/.test(ftp) && form.change({ ftp })}
            />
          </ScrollingFormItem>
        )}
        {!hasPowerData && <StressFields form={form} duration={activity.activeDuration} />}
        <NotesField
          placeholder={tStr({ id: 'Enter a description for the {0}', values: noun() })}
          value={values.notes}
          onChangeText={(notes) => form.change({ notes })}
        />
      </FormFields>
    </SidePanelForm>
  );
});

/**
 * Offers both ways to state the stress. Neither keeps state of its own: each change is written to
 * the form, and number and intensity are derived from it again, so they cannot drift apart.
 */
const StressFields = observer(function StressFields(props: {
  readonly form: Form<ActivityFormValues>;
  readonly duration: Duration;
}) {
  const { form, duration } = props;
  const { stressEstimateType, stressEstimateValue, source } = form.values;
  // Computed from the estimate and the duration in each render, so choosing an intensity updates
  // the number shown.
  const tss = tssOf(form.values, duration);
  // Any change by hand marks the estimate as the rider's, which also removes the footnote about
  // the planned activity.
  const change = (estimate: StressEstimate) => form.change({ ...estimate, source: 'rider' });
  const choose = ({ intensity }: { readonly intensity: Intensity }) => {
    // An intensity with a level is stored as that level under Uir. One without a level turns into
    // a Tss estimate that takes over the number currently shown, so choosing it does not lose the
    // value.
    const level = convertIntensityToIntensityValue(intensity);
    change({
      stressEstimateType: level ? StressEstimateType.Uir : StressEstimateType.Tss,
      stressEstimateValue: level ?? tss,
    });
  };
  // A typed number goes through estimateFromTss, which decides type and value together. Clearing
  // the picker sets None and null together, so that no value remains without a type.
  return (
    <>
      <TrainingStress
        stressEstimateType={stressEstimateType}
        hint={tStr(
          'This activity has no power data. Allow Velantor to estimate TSS by choosing the intensity of your activity.',
        )}
        value={tss}
        onChange={(typed) => change(estimateFromTss(typed, duration))}
      >
        <IntensityPicker
          intensity={intensityFromStressEstimate(stressEstimateType, stressEstimateValue)}
          duration={duration}
          onChange={choose}
          onClear={() => change({ stressEstimateType: StressEstimateType.None, stressEstimateValue: null })}
        />
      </TrainingStress>
      {source === 'plan' && (
        <BodyText
          text={tStr('*This estimation comes from the associated planned activity.')}
          level="micro"
          style={styles.footnote}
        />
      )}
    </>
  );
});

const styles = StyleSheet.create({ footnote: { fontStyle: 'italic' } });
