import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useOverlayContext } from '@app/components/overlay/OverlayProvider';
import { useContainer } from '@app/core/container/useContainer';
import { changedValues, withWholeGroups } from '@app/core/tools/sameValues';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { useState } from 'react';

export interface ActivityEdit<Values> {
  readonly plannedActivity: PlannedActivity;
  /** `submitted` is given for an activity that has just been saved. */
  readonly valuesOf: (activity: PlannedActivity, submitted?: Values) => Values;
  /** Values that are sent together, also where the rider has changed only one of them. */
  readonly groups?: readonly (readonly (keyof Values)[])[];
  /** Such a change is meant for the series, so the rider is not asked which occurrences it concerns. */
  readonly isSeriesOnly: (values: Values, initialValues: Values) => boolean;
  /** `changes` are the values that the rider has not left as they were. */
  readonly update: (
    activity: PlannedActivity,
    values: Values,
    selection: UpdateSelection,
    changes: Partial<Values>,
  ) => Promise<PlannedActivity | null>;
  readonly onUpdate?: (updated: PlannedActivity) => void;
}

/**
 * Saves the changes of an edit form. After a save, the form continues with the saved activity, which may have left its
 * series or begun one. It also follows changes that are made in the details beside it. Call it from an observer.
 */
export function useActivityEdit<Values extends object>(edit: ActivityEdit<Values>) {
  const { plannedActivity, valuesOf, groups = [], isSeriesOnly, update, onUpdate } = edit;
  const overlay = useOverlayContext();
  const scheduling = useContainer(ActivitySchedulingService);
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // The values are read once, or a synchronisation would wipe what the rider is typing.
  const [{ opened, initialValues }, setEdited] = useState(() => ({
    opened: plannedActivity,
    initialValues: valuesOf(plannedActivity),
  }));
  const activity = scheduling.latest(opened);

  const askWhichOccurrences = () =>
    new Promise<UpdateSelection | null>((resolve) => {
      const answer = (selection: UpdateSelection | null) => {
        overlay.close();
        resolve(selection);
      };
      const title = tStr('Edit Repeating Event');
      overlay.openRecurringConfirmation({ title, onConfirm: answer, onCancel: () => answer(null) });
    });

  const onSubmit = async (entered: Values, before: readonly Values[]) => {
    // A synchronisation may have changed the activity since the form was opened.
    const changes = withWholeGroups(changedValues(entered, ...before), entered, ...groups);
    const values = { ...valuesOf(activity, entered), ...changes };
    const mustAsk = activity.isRecurring && !isSeriesOnly(values, initialValues);
    const selection = mustAsk ? await askWhichOccurrences() : UpdateSelection.ThisAndFuture;
    if (selection === null) return null;
    const saved = await runFormSubmitFn(() => update(activity, values, selection, changes));
    if (!saved) return null;
    setEdited({ opened: saved, initialValues: valuesOf(saved, values) });
    onUpdate?.(saved);
    return saved;
  };
  return { activity, form: { initialValues, onSubmit, sidePanelState } };
}
