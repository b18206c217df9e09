// @vitest-environment document
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { PickerContainer } from '@app/components/picker/PickerContainer';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { parseDay } from '@app/core/dates/StoredDay';
import { AnnotationTypes, CustomPlanDiscipline, RacePriority, StressEstimateType } from '@app/core/enumerations';
import { plannedActivityTable } from '@app/data/tables/calendarTables';
import { Annotation } from '@app/domain/calendar/Annotation';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { SchedulingApiService } from '@app/domain/scheduling/SchedulingApiService';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import type { ReactElement } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { EditSingleOrSubEvent } from './EditSingleOrSubEvent';
import { TriathlonOrStageRaceAnnotation } from './TriathlonOrStageRaceAnnotation';

// Unmounts the form of the finished test, so that the queries on screen find only one Name field
// and one Update button.
afterEach(cleanup);

/**
 * Sets up a container with its own store and a way to render forms inside it. PickerContainer is
 * rendered beside the form because the priority choices open there and not within the form.
 */
async function openDevice() {
  const { container, store } = await openDeviceAlone();
  const show = (form: ReactElement) =>
    render(
      <ContainerProvider container={container}>
        {() => (
          <OverlayProvider>
            {form}
            <PickerContainer />
          </OverlayProvider>
        )}
      </ContainerProvider>,
    );
  return { container, store, show };
}

/**
 * Goes through the label and the button text as a rider would, so both forms under test must offer
 * a Name field and an Update button.
 */
const rename = (name: string) => fireEvent.change(screen.getByLabelText('Name'), { target: { value: name } });
const save = () => fireEvent.click(screen.getByRole('button', { name: 'Update' }));

it('a race keeps what another device changes in it while its form is open', async () => {
  const { container, show } = await openDevice();
  // Stubbed, as only the arguments of the call matter here.
  const update = vi.spyOn(container.get(ActivitySchedulingService), 'updateNonStageEvent').mockResolvedValue(null);
  const race = new PlannedActivity({
    name: 'Crit',
    date: parseDay('2030-06-10'),
    discipline: CustomPlanDiscipline.Criterium,
    racePriority: RacePriority.B,
    duration: moment.duration(1, 'hour'),
    stressEstimateType: StressEstimateType.Uir,
    stressEstimateValue: 7,
    notes: 'Wet',
  });
  show(<EditSingleOrSubEvent plannedActivity={race} onSave={vi.fn()} />);
  rename('Town crit');
  // The order is the point of the test: the name is typed first, then the race changes underneath,
  // and only then is it saved. The void keeps act from receiving the assigned object as a return
  // value.
  act(() => void Object.assign(race, { date: parseDay('2030-06-11'), racePriority: RacePriority.A, notes: '' }));
  save();
  // The submission is asynchronous, so the call cannot be expected right after the click.
  await waitFor(() => expect(update).toHaveBeenCalled());
  // Only the name comes from the form. The empty description has to win over the 'Wet' that the
  // form opened with, which shows that an emptied text counts as a change and not as a missing
  // value.
  expect(update.mock.lastCall![1]).toMatchObject({
    name: 'Town crit',
    race: RacePriority.A,
    date: race.date,
    description: '',
  });
});

/**
 * The race in its stored shape, with null for the notes and the duration.
 */
const data = {
  Name: 'Lake',
  Notes: null,
  StartDate: '2030-06-10T00:00:00Z',
  EndDate: '2030-06-10T00:00:00Z',
  Duration: null,
  IsTri: true,
  TargetDiscipline: CustomPlanDiscipline.OlympicTriathlon,
  RacePriority: RacePriority.A,
  StressEstimateType: StressEstimateType.Uir,
  StressEstimateValue: 7,
};
/**
 * A function, so that each test gets an annotation of its own. The data object is shared between
 * them and must be replaced, not changed in place.
 */
const triathlon = () =>
  new Annotation({
    typeId: AnnotationTypes.StageRace,
    duration: moment.duration(1, 'day'),
    date: parseDay('2030-06-10'),
    plannedActivityGroupId: 'triathlon',
    data,
  });

it('so does a triathlon', async () => {
  const { container, show } = await openDevice();
  const api = container.get(SchedulingApiService);
  const annotation = triathlon();
  // Plays the other device: the change arrives during the refresh, after Update was pressed and
  // before anything is sent.
  vi.spyOn(api, 'refreshStageRace').mockImplementation(async () => {
    act(() => void Object.assign(annotation, { data: { ...data, RacePriority: RacePriority.B, Notes: 'Cold' } }));
    return true;
  });
  // The failure ends the submission right after the request, whose arguments are recorded all the
  // same.
  const send = vi.spyOn(api, 'addOrUpdateStageRace').mockRejectedValue(new Error('Request failed'));
  show(<TriathlonOrStageRaceAnnotation annotation={annotation} />);
  rename('Sea');
  save();
  await waitFor(() => expect(send).toHaveBeenCalled());
  // The typed name is combined with the notes and the priority from the refresh. Sending priority
  // A or null notes would mean that the opening values had been used.
  expect(send.mock.lastCall![0]).toMatchObject({ name: 'Sea', notes: 'Cold', racePriority: RacePriority.B });
});

it('takes back the priority of a triathlon that was stored although its answer was lost', async () => {
  const { container, store, show } = await openDevice();
  const api = container.get(SchedulingApiService);
  vi.spyOn(api, 'refreshStageRace').mockResolvedValue(true);
  // Only the first request fails. Later calls go through to the real method.
  const send = vi.spyOn(api, 'addOrUpdateStageRace').mockRejectedValueOnce(new Error('Request failed'));
  show(<TriathlonOrStageRaceAnnotation annotation={triathlon()} />);
  // Opens the picker, waits for its radio button to appear, chooses and saves at once.
  const choose = async (priority: RegExp) => {
    fireEvent.click(screen.getByRole('button', { name: /^Race/ }));
    fireEvent.click(await screen.findByRole('radio', { name: priority }));
    save();
  };
  await choose(/^B/);
  // Waiting for the message makes sure that the first submission is over before the second begins.
  await screen.findByText('Internet connection required for submission');
  // Puts a leg with priority B into the store, as if the request had been carried out although it
  // seemed to fail.
  const leg = { id: 'swim', memberId: 1, plannedActivityGroupId: 'triathlon', racePriority: RacePriority.B };
  await store(plannedActivityTable, leg);
  // A is what the form opened with and what the annotation still says, so neither of them reveals
  // a change. Only the stored leg shows that B has taken effect.
  await choose(/^A/);
  await waitFor(() => expect(send).toHaveBeenCalledTimes(2));
  // The second request must therefore go out and carry A, instead of being skipped as unchanged.
  expect(send.mock.calls.map(([{ racePriority }]) => racePriority)).toEqual([RacePriority.B, RacePriority.A]);
});
