import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { Loading } from '@app/components/feedback/Loading';
import { useHasLeft } from '@app/components/side-panel/useHasLeft';
import { useContainer } from '@app/core/container/useContainer';
import { RacePriority } from '@app/core/enumerations';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import type { CreateEventProps } from '@app/slots/scheduling';
import { EventFormView } from './EventFormView';

export function CreateEvent({ date, onSuccess }: CreateEventProps) {
  useSendScreenViewEvent('add_event');
  const scheduling = useContainer(ActivitySchedulingService);
  const hasLeft = useHasLeft();
  // The database is asked, because the cache holds only the weeks that the calendar has shown.
  const mainRaces = useLoaded(useContainer(IPlannedActivityServiceType), async (activities) => {
    const rows = await activities.getAll({ racePriority: RacePriority.A });
    return rows.map((row) => ({ id: row.id, race: row.racePriority, date: row.date }));
  });
  const save = async (event: PlanEvent) => {
    const saved = await scheduling.createEvent(event);
    if (saved && !hasLeft()) onSuccess(saved);
    return saved;
  };
  if (!mainRaces.value && !mainRaces.hasFailed) return <Loading />;
  return <EventFormView defaultDate={date} existingEvents={mainRaces.value ?? []} onSave={save} />;
}
