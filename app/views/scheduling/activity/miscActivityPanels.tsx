/*
 * Connects MiscActivityForm to ActivitySchedulingService, once for creating and once for editing.
 * Creating runs the request through the side panel state, which the form also receives, and
 * reports the result to the caller. Editing leaves the flow to useActivityEdit and only tells it
 * how to read, compare and save the values.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useHasLeft } from '@app/components/side-panel/useHasLeft';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import type { ActivityType } from '@app/core/enumerations';
import { sameValues } from '@app/core/tools/sameValues';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { EditMiscActivityProps } from '@app/slots/scheduling';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useActivityEdit } from '../useActivityEdit';
import { MiscActivityForm } from './MiscActivityForm';
import {
  asActualValues,
  getInitialFormValuesFromPlannedActivity,
  type MiscFormValues,
  newActivityValues,
} from './miscActivityValues';

export interface CreateMiscActivityProps {
  readonly date: DateTime;
  readonly activityType: ActivityType;
  /** Called once the web service has accepted the activity. The caller closes the panel. */
  readonly onSuccess: (created: PlannedActivity) => void;
}

export function CreateMiscActivity({ date, activityType, onSuccess }: CreateMiscActivityProps) {
  useSendScreenViewEvent('add_activity_details');
  const scheduling = useContainer(ActivitySchedulingService);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const hasLeft = useHasLeft();
  // Made once per opened panel, so another attempt from the same form sends the same id. Without
  // useState each render would produce a new one.
  const [formId] = useState(() => crypto.randomUUID());
  const create = async (values: MiscFormValues) => {
    const created = await runFormSubmitFn(() => scheduling.createPlannedActivityFromFormValues(values, formId));
    // If the rider has left the panel meanwhile, the activity is saved but the caller is not told,
    // since its callback would move the calendar and close whatever is open by then.
    if (created && !hasLeft()) onSuccess(created);
    return created;
  };
  return (
    <MiscActivityForm
      isNew
      initialValues={newActivityValues(date, activityType)}
      onSubmit={create}
      sidePanelState={sidePanelState}
    />
  );
}

export const EditMiscActivity = observer(function EditMiscActivity(props: EditMiscActivityProps) {
  const { plannedActivity, onUpdate } = props;
  const scheduling = useContainer(ActivitySchedulingService);
  const { activity, form } = useActivityEdit<MiscFormValues>({
    plannedActivity,
    onUpdate,
    valuesOf: (edited) => getInitialFormValuesFromPlannedActivity(edited, scheduling.recurrenceOf(edited)),
    groups: [
      ['durationHours', 'durationMinutes', 'durationSeconds'],
      ['intensity', 'stressEstimateType', 'stressEstimateValue'],
    ],
    // The recurrence is set back to its initial value before comparing. Changing only the repeat
    // therefore gives true, and changing the name as well gives false.
    isSeriesOnly: (values, initial) => sameValues({ ...values, recurrence: initial.recurrence }, initial),
    // For a completed activity, the entered distance, duration, effort and description are sent as
    // actual values, so the planned ones are not overwritten.
    update: (edited, values, selection) =>
      scheduling.updateActivity(edited, edited.isManualComplete ? asActualValues(values) : values, selection),
  });
  // Planned hints are passed only for a completed activity, because otherwise the fields already
  // hold the planned values.
  return (
    <MiscActivityForm {...form} isNew={false} displayPlannedValues={activity.isManualComplete ? activity : undefined} />
  );
});
