/*
 * Draws the side panel form for one event and its footer. What is typed lives in the
 * EventFormState that the caller passes in: the fields read its values and hand partial changes to
 * its change function, and the mobx observers redraw. Which fields appear depends on the chosen
 * type, as a stage race has neither day nor effort here and a triathlon has no duration. On a
 * press of the main button the state checks itself first, and the caller's onSubmit runs only if
 * that succeeds. Busy and saved marks come from the separate side panel state, which the caller
 * also owns.
 */
import { DateField } from '@app/components/date-time/DateField';
import { SavedMessage } from '@app/components/feedback/SavedMessage';
import { FormDivider } from '@app/components/forms/FormDivider';
import { FormFields } from '@app/components/forms/FormFields';
import { ScrollingFormItem } from '@app/components/forms/ScrollingFormItem';
import { SidePanelForm } from '@app/components/forms/SidePanelForm';
import type { SidePanelState } from '@app/components/forms/useSidePanelState';
import { FooterActivityButton } from '@app/components/side-panel/blocks/FooterActivityButton';
import { SidePanelFooter, SidePanelFooterSpacer } from '@app/components/side-panel/blocks/SidePanelFooter';
import {
  SidePanelFooterButton,
  SidePanelFooterIconButton,
} from '@app/components/side-panel/blocks/SidePanelFooterButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { tStr } from '@app/core/translation/tStr';
import { type EventFormValues, isStageRace, isTriathlon } from '@app/domain/scheduling/PlanEvent';
import { EVENT_FORM_KEY } from '@app/slots/scheduling';
import { DisciplinePicker, type DisciplinePickerType } from '@app/widgets/scheduling/DisciplinePicker';
import { observer } from 'mobx-react-lite';
import { DescriptionField, DurationField, IntensityFields, NameField } from './fields/effortFields';
import { RacePriorityPicker } from './fields/RacePriorityPicker';
import type { EventFormState } from './model/EventFormState';

export interface EventFormProps {
  readonly eventForm: EventFormState;
  readonly title: string;
  readonly submitButtonText: string;
  /** Called with valid values only. */
  readonly onSubmit: (values: EventFormValues) => void;
  readonly sidePanelState: SidePanelState;
  /** The first day that the date picker offers. */
  readonly minDate?: DateTime;
  /**
   * Falls back to 'all' when left out.
   */
  readonly disciplinePickerType?: DisciplinePickerType;
  /**
   * Locks the event type alone. The targeted discipline of a stage race stays open to change.
   */
  readonly isEventTypeDisabled?: boolean;
  readonly isRacePriorityDisabled?: boolean;
  readonly isEventNameDisabled?: boolean;
  readonly isEventDateDisabled?: boolean;
  /** Of all steps, if there are further ones. */
  readonly isChanged?: boolean;
  /**
   * The delete button is shown only if this is given. The form asks no question of its own before
   * calling it.
   */
  readonly onDelete?: () => void;
  readonly hasBack?: boolean;
}

/**
 * Takes the full props of the form, so that a new footer option needs no extra wiring. It observes
 * on its own, because the submission status and the errors are read here and not in the form's
 * body.
 */
const EventFormFooter = observer(function EventFormFooter(props: EventFormProps) {
  const { eventForm, submitButtonText, onSubmit, onDelete, hasBack, sidePanelState } = props;
  const panels = useContainer(SidePanelService);
  // submit() has to come before values are handed on: a falsy result stops here, and the caller
  // hears nothing. The button is already disabled while hasErrors is true, so this check covers
  // what shows up only on submitting.
  const submit = () => {
    if (eventForm.submit()) onSubmit(eventForm.values);
  };
  return (
    <SidePanelFooter>
      {onDelete && <SidePanelFooterIconButton icon="delete" accessibilityLabel={tStr('Delete')} onPress={onDelete} />}
      {hasBack && <SidePanelFooterButton text={tStr('Back')} onPress={() => panels.goBackForScreen(EVENT_FORM_KEY)} />}
      <SidePanelFooterSpacer />
      {sidePanelState.submissionStatus === 'success' && <SavedMessage />}
      <FooterActivityButton
        type="primary"
        text={submitButtonText}
        isBusy={sidePanelState.submissionStatus === 'submitting'}
        isDisabled={eventForm.hasErrors}
        onPress={submit}
      />
    </SidePanelFooter>
  );
});

/** Asks for the name, the discipline, the priority, the day and the effort of an event. */
export const EventForm = observer(function EventForm(props: EventFormProps) {
  // The remaining flags are read from props where they are used. Among them, isChanged wins over
  // the state's own flag even when it is false, since ?? falls through only on null or undefined.
  const { eventForm, title, sidePanelState, minDate, disciplinePickerType = 'all' } = props;
  // change is called without its object from here on, so it must not rely on being invoked as a
  // method of eventForm.
  const { values, change, formState } = eventForm;
  // Shared by the effort fields, which pick their own values and report partial changes. The
  // pickers below get a single value each and wrap it into such a change themselves.
  const field = { values, onChange: change };
  // Swaps the schedule, duration and intensity for the targeted discipline. The days and efforts
  // of a stage race are typed stage by stage.
  const hasStages = isStageRace(values.type);
  // Drops the duration and the TSS input, but keeps the day and the intensity.
  const hasLegs = isTriathlon(values.type);
  // The TSS input also waits for a type: with type undefined, hasTss is false although the event
  // is not a triathlon. For a criterium both conditions hold, and duration, intensity and TSS are
  // all offered.
  return (
    <SidePanelForm
      title={title}
      formState={{ ...formState, isChanged: props.isChanged ?? formState.isChanged }}
      sidePanelState={sidePanelState}
      sidePanelKey={EVENT_FORM_KEY}
      footer={{ type: 'custom', Component: <EventFormFooter {...props} /> }}
    >
      <FormFields>
        <NameField {...field} isLocked={props.isEventNameDisabled} />
        <ScrollingFormItem id="type">
          <DisciplinePicker
            title={tStr('Event Type')}
            testID="disciplinePicker"
            type={disciplinePickerType}
            discipline={values.type}
            isDisabled={props.isEventTypeDisabled}
            onChange={(type) => change({ type })}
          />
        </ScrollingFormItem>
        {hasStages && (
          <DisciplinePicker
            title={tStr('Targeted Discipline')}
            testID="targetedDisciplinePicker"
            type="single-only"
            discipline={values.targetDiscipline}
            onChange={(targetDiscipline) => change({ targetDiscipline })}
          />
        )}
        <RacePriorityPicker
          racePriority={values.race}
          isDisabled={props.isRacePriorityDisabled}
          onChange={(race) => change({ race })}
        />
        {!hasStages && (
          <>
            <FormDivider heading={tStr('Schedule (noun)')} />
            <ScrollingFormItem id="date">
              <DateField
                testID="datePicker"
                selectedDate={values.date}
                minDate={minDate}
                disabled={props.isEventDateDisabled}
                onSelectedDateChange={(date) => change({ date })}
              />
            </ScrollingFormItem>
          </>
        )}
        <FormDivider heading={tStr('Details')} />
        {!hasStages && !hasLegs && <DurationField {...field} />}
        {!hasStages && <IntensityFields {...field} hasTss={values.type !== undefined && !hasLegs} />}
        <DescriptionField {...field} />
      </FormFields>
    </SidePanelForm>
  );
});
