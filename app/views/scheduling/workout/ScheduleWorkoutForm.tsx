/*
 * Renders the form for scheduling a workout, or for editing one that is already planned. Its
 * layout depends on the workout state held in the form values: a chosen workout shows a card and
 * can repeat, while an open ride has no workout and asks for a name and a duration instead.
 * Changing the type of ride goes through useRideTypeChange, which writes the new state back into
 * the form and so switches the layout. Validation follows the same distinction.
 */
import { DurationInput } from '@app/components/date-time/DurationInput';
import { TimePicker } from '@app/components/date-time/TimePicker';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { type FormErrors, useForm } from '@app/components/forms/useForm';
import TextField from '@app/components/inputs/TextField';
import { RideType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { Roles } from '@app/domain/member/Roles';
import { useMemberRoles } from '@app/domain/member/useMemberRoles';
import { SCHEDULE_WORKOUT_KEY } from '@app/slots/workouts';
import { WorkoutDetailsButton, WorkoutDetailsButtonContainer } from '@app/widgets/details/switches';
import { OpenRidesPicker } from '@app/widgets/scheduling/OpenRidesPicker';
import { WorkoutCard } from '@app/widgets/workout-card/WorkoutCard';
import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { RecurrenceTypePicker } from '../repeat/RecurrenceTypePicker';
import { DayField, SchedulingFormFrame, type SchedulingFormProps } from '../SchedulingForm';
import { useRideTypeChange } from './useRideTypeChange';
import { chosenWorkout, RIDE_TYPE_OF, type ScheduleWorkoutFormValues } from './workoutValues';

export interface ScheduleWorkoutFormProps extends SchedulingFormProps<ScheduleWorkoutFormValues> {
  readonly title: string;
  readonly submitButtonText: string;
  /** The one that is being edited. */
  readonly plannedActivity?: PlannedActivity;
}

/**
 * A chosen workout brings its own name and duration, so only open rides are checked. A name of
 * blanks is trimmed to nothing and refused, and so is a duration of 0 seconds, because zero counts
 * as missing.
 */
function validate(values: ScheduleWorkoutFormValues): FormErrors<ScheduleWorkoutFormValues> {
  if (chosenWorkout(values.workoutState)) return {};
  return {
    plannedActivityName: values.plannedActivityName?.trim() ? undefined : tStr('You must enter a name'),
    plannedActivityDuration: values.plannedActivityDuration?.asSeconds() ? undefined : tStr('You must set a duration'),
  };
}

export const ScheduleWorkoutForm = observer(function ScheduleWorkoutForm(props: ScheduleWorkoutFormProps) {
  // What remains in frame, such as the title and the button text, is passed on to the surrounding
  // form frame untouched.
  const { initialValues, onSubmit, plannedActivity: edited, ...frame } = props;
  const form = useForm({ initialValues, validate, onSubmit });
  const { isBusy, changeRideType } = useRideTypeChange(form, initialValues, edited);
  const mayRideOpen = useMemberRoles().has(Roles.BPOpenRide, { admin: false });

  const { values } = form;
  const { workoutState } = values;
  const workout = chosenWorkout(workoutState);
  // The type of ride is derived from the selection and not stored separately, so the card, the
  // picker and the buttons cannot disagree.
  const rideType = RIDE_TYPE_OF[workoutState.selection];
  const isOutside = rideType === RideType.VLOutdoor;
  // Both ids are needed: the workout id names what an open ride can be turned back into, and the
  // group id shows that the activity belongs to a plan. A new schedule has no edited activity,
  // which makes this false.
  const isPlacedByPlan = !!edited?.workoutId && !!edited.plannedActivityGroupId;
  // The picker also offers the inside and outside versions, so the two buttons further down are
  // shown only when it is absent.
  const showOpenRidesDropDown = mayRideOpen && isPlacedByPlan;
  // Builds the props of one version button. The version of an activity marked as done can no
  // longer be changed; without an edited activity the flag is undefined and the button stays
  // enabled.
  const version = (type: RideType) => ({
    isSelected: rideType === type,
    isDisabled: edited?.isManualComplete,
    onPress: () => changeRideType(type),
  });

  return (
    <SchedulingFormFrame {...frame} sidePanelKey={SCHEDULE_WORKOUT_KEY} form={form} isBusy={isBusy}>
      {workout ? (
        <View style={{ pointerEvents: 'none' }}>
          <WorkoutCard
            item={workout}
            points={workoutState.inside?.points}
            isOutside={isOutside}
            showOutsideImage={isOutside}
            cardProps={{ focusable: false }}
          />
        </View>
      ) : (
        <ScrollingFormItem id="plannedActivityName">
          <TextField
            label={tStr('Name')}
            placeholder={tStr('Please enter a name')}
            value={values.plannedActivityName ?? ''}
            onChangeText={(plannedActivityName) => form.change({ plannedActivityName })}
          />
        </ScrollingFormItem>
      )}
      {showOpenRidesDropDown && (
        <OpenRidesPicker currentRideType={rideType} isDisabled={isBusy} onSelectionChange={changeRideType} />
      )}
      {!showOpenRidesDropDown && workout && workoutState.outside && (
        <FormFields heading={tStr('Type')}>
          <WorkoutDetailsButtonContainer hideSideLines>
            <WorkoutDetailsButton text={tStr('Inside')} {...version(RideType.VLIndoor)} />
            <WorkoutDetailsButton text={tStr('Outside')} {...version(RideType.VLOutdoor)} />
          </WorkoutDetailsButtonContainer>
        </FormFields>
      )}
      <FormFields heading={tStr('Schedule (noun)')}>
        <DayField date={values.date} onChange={(date) => form.change({ date })} />
        {workout ? (
          <RecurrenceTypePicker
            recurrence={values.recurrence}
            date={values.date}
            sidePanelKey={SCHEDULE_WORKOUT_KEY}
            onChange={(recurrence) => form.change({ recurrence })}
          />
        ) : (
          <ScrollingFormItem id="plannedActivityDuration">
            <DurationInput
              value={values.plannedActivityDuration}
              onValueChange={(plannedActivityDuration) => form.change({ plannedActivityDuration })}
            />
          </ScrollingFormItem>
        )}
        <TimePicker
          title={tStr('Start Time (Optional)')}
          checkboxLabel={tStr('Set workout time')}
          accessibilityCheckboxLabel={tStr('Checkbox to enable ability to set workout time')}
          duration={values.timeOfDay}
          onDurationChange={(timeOfDay) => form.change({ timeOfDay })}
        />
      </FormFields>
    </SchedulingFormFrame>
  );
});
