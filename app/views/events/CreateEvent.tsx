/*
 * Opens the event form for a new event once the priority A races have been read. The form receives
 * those races and a default date, and its save goes to the scheduling service. `onSuccess` is
 * called with the stored event only if one came back and the user is still here.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { Loading } from '@app/components/feedback/Loading';
import { useHasLeft } from '@app/components/side-panel/useHasLeft';
import { useContainer } from '@app/core/container/useContainer';
import { latestOf, toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { RacePriority } from '@app/core/enumerations';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { MemberService } from '@app/domain/member/MemberService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import type { CreateEventProps } from '@app/slots/scheduling';
import { EventFormView } from './EventFormView';

export function CreateEvent({ date, onSuccess }: CreateEventProps) {
  useSendScreenViewEvent('add_event');
  const scheduling = useContainer(ActivitySchedulingService);
  const hasLeft = useHasLeft();
  // Earliest default day: with today 10 June, a `date` of 8 June becomes 11 June, and 20 June
  // stays.
  const tomorrow = todayOf(useContainer(MemberService)).add(1, 'day');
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
  // Waits only while the read is undecided. After a failure the form still opens, with no existing
  // races.
  if (!mainRaces.value && !mainRaces.hasFailed) return <Loading />;
  return (
    <EventFormView
      defaultDate={latestOf(toStoredDay(date), tomorrow)}
      existingEvents={mainRaces.value ?? []}
      onSave={save}
    />
  );
}
