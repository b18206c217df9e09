/*
 * Fills the event form from one planned activity and writes the edits back to it. The activity is
 * converted twice: once when the form opens, and again on submit, when the form lays its values
 * over the fresh ones. The outcome of the update goes back to the side panel state, and `onSave`
 * follows only if the update succeeded and the user has not left.
 */
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useHasLeft } from '@app/components/side-panel/useHasLeft';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { getIntensityAndTssFromStressEstimateValues } from '@app/domain/scheduling/effort';
import { type EventFormValues, isTriathlon } from '@app/domain/scheduling/PlanEvent';
import type { EditSingleOrSubEventProps } from '@app/slots/scheduling';
import { useState } from 'react';
import { EventForm } from './EventForm';
import { EventFormState } from './model/EventFormState';

/**
 * Null discipline and notes become undefined, so they count as not given in the partial form
 * values. The effort fields are derived from the stored stress estimate.
 */
function valuesOf(activity: PlannedActivity): Partial<EventFormValues> {
  const { id: eventId, name, racePriority: race, date, duration, discipline, notes } = activity;
  const effort = getIntensityAndTssFromStressEstimateValues(activity);
  return {
    eventId,
    name,
    race,
    date,
    duration,
    type: discipline ?? undefined,
    description: notes ?? undefined,
    ...effort,
  };
}

/** Edits a single race, or one stage or leg. What belongs to its race as a whole is locked. */
export function EditSingleOrSubEvent({ plannedActivity, onSave }: EditSingleOrSubEventProps) {
  useSubscribeToLanguageChanges();
  const scheduling = useContainer(ActivitySchedulingService);
  const hasLeft = useHasLeft();
  // The initializer runs once, so a redraw does not discard what was typed.
  const [eventForm] = useState(() => new EventFormState(valuesOf(plannedActivity)));
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const update = async () => {
    const saved = await scheduling.updateNonStageEvent(
      plannedActivity,
      eventForm.valuesOver(valuesOf(plannedActivity)),
    );
    if (saved && !hasLeft()) onSave();
    return saved;
  };
  const isInGroup = !!plannedActivity.plannedActivityGroupId;
  // A triathlon leg also locks name and date. A stage of another grouped race keeps both open,
  // with only type and priority locked.
  const isLeg = isInGroup && isTriathlon(plannedActivity.discipline);
  return (
    <EventForm
      eventForm={eventForm}
      title={tStr('Edit Event')}
      submitButtonText={tStr('Update')}
      disciplinePickerType="single-only"
      isEventTypeDisabled={isInGroup}
      isRacePriorityDisabled={isInGroup}
      isEventNameDisabled={isLeg}
      isEventDateDisabled={isLeg}
      sidePanelState={sidePanelState}
      onSubmit={() => void runFormSubmitFn(update)}
    />
  );
}
