/*
 * Edits a finished ride in a slide-out panel. The form starts from a one-time snapshot of the
 * ride, each field writes its change back into that form, and saving passes validated values to
 * RideEditor along with the earlier values it has to compare against. Which fields appear depends
 * on the ride: race priority needs an outside ride with a matched activity, and the stress
 * estimate needs an outside ride without power data. Closing the panel tells the editor to drop
 * the pending edit.
 */
import { FormFields } from '@app/components/forms/FormFields';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import { type Form, useForm } from '@app/components/forms/useForm';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { Checkbox } from '@app/components/inputs/Checkbox';
import { Tooltip, TooltipText } from '@app/components/inputs/Tooltip';
import { PickerField } from '@app/components/picker/PickerField';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType, RacePriority, StressEstimateType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { convertIntensityToIntensityValue, type Intensity } from '@app/domain/scheduling/effort';
import { IntensityPicker } from '@app/widgets/scheduling/intensityFields';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { FigureField, intensityFromStressEstimate, NameField, NotesField, TrainingStress } from '../../editFields';
import { RideEditor } from './RideEditor';
import {
  getInitialFormValues,
  isEligibleForTssEstimation,
  type RideFormValues,
  validateRideForm,
} from './rideFormValues';

/**
 * Opening the panel and the form inside it must use the same key, so both read it from here.
 */
const PANEL_KEY = 'EditCompletedActivityContainerView';

/**
 * Being a hook, this has to be called during render, but the function it returns can be called
 * later, for instance from a press handler.
 */
export function useOpenEditForm(ride: WorkoutRecord): () => void {
  const panels = useContainer(SidePanelService);
  // EditCompletedActivityForm is a const declared further down. Reading it here works because this
  // function runs only after the whole module has been evaluated.
  return () => panels.openSlideOut(EditCompletedActivityForm, { ride }, PANEL_KEY);
}

const EditCompletedActivityForm = observer(function EditCompletedActivityForm({
  ride,
}: {
  readonly ride: WorkoutRecord;
}) {
  const editor = useContainer(RideEditor);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // A synchronisation that changes the ride must not wipe what the rider has typed.
  const [initialValues] = useState(() => getInitialFormValues(ride));
  // The values are frozen at the first render, while validation and submit use the ride from the
  // current render. A field that becomes relevant through a synchronisation is therefore checked
  // against the new state of the ride.
  const form = useForm({
    initialValues,
    validate: (values) => validateRideForm(values, ride),
    onSubmit: (values, before) => runFormSubmitFn(() => editor.submit(ride, values, before)),
  });
  // The effect does nothing on mount and only returns a cleanup. That runs on unmount, and also
  // when another ride object or editor is passed in, in which case the previous ride is the one
  // released.
  useEffect(() => () => editor.leave(ride), [editor, ride]);
  const { values } = form;
  return (
    <SidePanelForm
      title={tStr('Edit Activity')}
      sidePanelKey={PANEL_KEY}
      formState={form}
      sidePanelState={sidePanelState}
      footer={{ type: 'success-only', button2: { text: tStr('Save'), onPress: () => void form.submit() } }}
    >
      <FormFields>
        <NameField
          value={values.name}
          editable={ride.isOutside}
          onChangeText={(name) => form.change({ name })}
          onBlur={() => form.touch('name')}
        />
        {ride.isOutside && ride.matchedActivity && (
          <PickerField
            title={tStr('Race')}
            options={[
              { value: RacePriority.None, label: tStr('Not a race') },
              { value: RacePriority.A, label: 'A' },
              { value: RacePriority.B, label: 'B' },
              { value: RacePriority.C, label: 'C' },
            ]}
            value={values.racePriority}
            onChange={(racePriority) => form.change({ racePriority })}
          />
        )}
        <FigureField
          id="ftp"
          label={tStr('FTP')}
          placeholder={tStr('Enter your FTP')}
          value={values.ftp}
          onChange={(ftp) => form.change({ ftp })}
          onBlur={() => form.touch('ftp')}
        />
        {isEligibleForTssEstimation(ride) && <StressEstimate ride={ride} form={form} />}
        <NotesField
          placeholder={tStr('Enter a description for the workout')}
          value={values.notes}
          onChangeText={(notes) => form.change({ notes })}
        />
        <CareerInclusion ride={ride} form={form} />
      </FormFields>
    </SidePanelForm>
  );
});

interface FormSectionProps {
  readonly ride: WorkoutRecord;
  readonly form: Form<RideFormValues>;
}

/**
 * Typing a number and choosing an intensity are two ways to fill the same estimate, and the type
 * records which was used last.
 */
const StressEstimate = observer(function StressEstimate({ ride, form }: FormSectionProps) {
  const { stressEstimateType, stressEstimateValue, tss } = form.values;
  // A chosen intensity stores its level and shows the TSS that came with it. Choosing one that
  // yields 65 TSS sets type Uir, the level and tss 65, and only the level is saved. Typing 80
  // afterwards sets type Tss and leaves the old level in the form, where toRideEdits ignores it.
  // An intensity without a level just switches to Tss and keeps the current number.
  const choose = (effort: { intensity: Intensity; tss: number }) => {
    const level = convertIntensityToIntensityValue(effort.intensity);
    if (level) form.change({ stressEstimateType: StressEstimateType.Uir, stressEstimateValue: level, tss: effort.tss });
    else form.change({ stressEstimateType: StressEstimateType.Tss });
  };
  return (
    <TrainingStress
      stressEstimateType={stressEstimateType}
      hint={tStr('This ride has no power data. Allow Velantor to estimate TSS by choosing the intensity of your ride.')}
      value={tss}
      onChange={(typed) => form.change({ stressEstimateType: StressEstimateType.Tss, tss: typed })}
      onBlur={() => form.touch('tss')}
    >
      <IntensityPicker
        intensity={intensityFromStressEstimate(stressEstimateType, stressEstimateValue)}
        duration={ride.displayDuration}
        isDisabled={ride.duration.asSeconds() <= 0 || ride.matchedActivity?.type === ActivityType.Swimming}
        onChange={choose}
      />
    </TrainingStress>
  );
});

const CareerInclusion = observer(function CareerInclusion({ ride, form }: FormSectionProps) {
  const { values } = form;
  const { hasPowerData } = ride;
  // Power data is not the only source of levels: an outside ride matched with a workout can take
  // that workout's levels. So an outside ride without power but with a workoutId has this box
  // enabled, while its Cycling Records box stays locked.
  const hasLevels = hasPowerData || (ride.isOutside && !!ride.matchedActivity?.workoutId);
  const state = (isChecked: boolean) => (isChecked ? 'checked' : 'unchecked');
  // Records and Rungmarks show as unchecked when the ride can't count for them, but the form value
  // is left alone. A ride with includeInPrs true and no power data shows an empty box and still
  // submits true, so opening and saving the form doesn't alter the stored choice.
  return (
    <FormFields heading={tStr('Career Inclusion')}>
      <BodyText
        text={tStr('Include this ride in your TSS calculations, Cycling Records, and Tidewise')}
        level="small"
      />
      <View>
        <Inclusion
          label={tStr('TSS')}
          isChecked={values.useInTssScore}
          testID={`tssCheckbox${state(values.useInTssScore)}`}
          onChange={(useInTssScore) => form.change({ useInTssScore })}
        />
        <Inclusion
          label={tStr('Cycling Records')}
          isChecked={values.includeInPrs && hasPowerData}
          needsPower={!hasPowerData}
          testID={`prCheckbox${hasPowerData ? 'enabled' : 'disabled'}`}
          onChange={(includeInPrs) => form.change({ includeInPrs })}
        />
        <Inclusion
          label={tStr('Rungmarks')}
          isChecked={values.includeInProgressionHistory && hasLevels}
          needsPower={!hasLevels}
          testID={`includeAtCheckbox${state(values.includeInProgressionHistory)}`}
          onChange={(includeInProgressionHistory) => form.change({ includeInProgressionHistory })}
        />
        <Inclusion
          label={tStr('Kestrel Detection')}
          isChecked={values.includeInKestrel}
          needsPower={!hasPowerData}
          onChange={(includeInKestrel) => form.change({ includeInKestrel })}
        />
      </View>
    </FormFields>
  );
});

interface InclusionProps {
  readonly label: string;
  readonly isChecked: boolean;
  /** The box is locked, and a press tells why. */
  readonly needsPower?: boolean;
  readonly testID?: string;
  readonly onChange: (isChecked: boolean) => void;
}

/**
 * Everything except needsPower goes straight to the checkbox.
 */
const Inclusion = observer(function Inclusion({ needsPower, ...checkbox }: InclusionProps) {
  const box = <Checkbox {...checkbox} disabled={needsPower} labelSize="small" size={20} style={styles.checkbox} />;
  if (!needsPower) return box;
  const reason = tStr('Ride has no power data.');
  // A disabled checkbox can't explain itself, so it sits inert inside a touchable that receives
  // the press and opens the tooltip. The label joins both parts for screen readers, as in "Cycling
  // Records. Ride has no power data."
  const trigger = (
    <TouchableOpacity role="button" aria-label={`${checkbox.label}. ${reason}`} activeOpacity={1}>
      <View inert>{box}</View>
    </TouchableOpacity>
  );
  return (
    <Tooltip trigger={trigger}>
      <TooltipText text={reason} />
    </Tooltip>
  );
});

const styles = StyleSheet.create({ checkbox: { minHeight: 44 } });
