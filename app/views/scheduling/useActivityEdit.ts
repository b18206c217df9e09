import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { useState } from 'react';

export interface ActivityEdit<Values> {
  readonly plannedActivity: PlannedActivity;
  /** `submitted` is given for an activity that has just been saved. */
  readonly valuesOf: (activity: PlannedActivity, submitted?: Values) => Values;
  /** Such a change is meant for the series, so the rider is not asked which occurrences it concerns. */
  readonly isSeriesOnly: (values: Values, initialValues: Values) => boolean;
  readonly update: (
    activity: PlannedActivity,
    values: Values,
    selection: UpdateSelection,
  ) => Promise<PlannedActivity | null>;
  readonly onUpdate?: (updated: PlannedActivity) => void;
}

/** The saving of an edit form. The form goes on with the saved activity, which may have left its series or begun one. */
export function useActivityEdit<Values>(edit: ActivityEdit<Values>) {
  const { plannedActivity, valuesOf, isSeriesOnly, update, onUpdate } = edit;
  const overlay = useOverlayContext();
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // The values are read once, or a synchronisation would wipe what the rider is typing.
  const [{ activity, initialValues }, setEdited] = useState(() => ({
    activity: plannedActivity,
    initialValues: valuesOf(plannedActivity),
  }));

  const askWhichOccurrences = () =>
    new Promise<UpdateSelection | null>((resolve) => {
      const answer = (selection: UpdateSelection | null) => {
        overlay.close();
        resolve(selection);
      };
      const title = tStr('Edit Repeating Event');
      overlay.openRecurringConfirmation({ title, onConfirm: answer, onCancel: () => answer(null) });
    });

  const onSubmit = async (values: Values) => {
    const mustAsk = activity.isRecurring && !isSeriesOnly(values, initialValues);
    const selection = mustAsk ? await askWhichOccurrences() : UpdateSelection.ThisAndFuture;
    if (selection === null) return;
    const saved = await runFormSubmitFn(() => update(activity, values, selection));
    if (!saved) return;
    setEdited({ activity: saved, initialValues: valuesOf(saved, values) });
    onUpdate?.(saved);
  };
  return { activity, form: { initialValues, onSubmit, sidePanelState } };
}
