// @vitest-environment jsdom
import { OverlayProvider } from '@app/components/overlay/OverlayProvider';
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { parseDay } from '@app/core/dates/StoredDay';
import { CustomPlanDiscipline, RacePriority, StressEstimateType } from '@app/core/enumerations';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { openDeviceAlone } from '@testing/storedRows';
import moment from 'moment';
import { afterEach, expect, it, vi } from 'vitest';
import { EditSingleOrSubEvent } from './EditSingleOrSubEvent';

afterEach(cleanup);

// One field is edited, the row changes underneath, and then the form is submitted. The edited
// field must win, and untouched ones must come from the changed row.
it('a race keeps what another device changes in it while its form is open', async () => {
  // jsdom does not implement `scrollIntoView`, so the stub keeps a call from throwing.
  Element.prototype.scrollIntoView = vi.fn();
  const { container } = await openDeviceAlone();
  // Resolving to null counts as not saved, so `onSave` is not called; the test looks only at the
  // arguments.
  const update = vi.spyOn(container.get(ActivitySchedulingService), 'updateNonStageEvent').mockResolvedValue(null);
  const race = new PlannedActivity({
    name: 'Crit',
    date: parseDay('2030-06-10'),
    discipline: CustomPlanDiscipline.Criterium,
    racePriority: RacePriority.B,
    duration: moment.duration(1, 'hour'),
    stressEstimateType: StressEstimateType.Uir,
    stressEstimateValue: 7,
  });
  render(
    <ContainerProvider container={container}>
      {() => (
        <OverlayProvider>
          <EditSingleOrSubEvent plannedActivity={race} onSave={vi.fn()} />
        </OverlayProvider>
      )}
    </ContainerProvider>,
  );
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'Town crit' } });
  // Changes the same object that the open form was given. `void` keeps the callback from returning
  // that object to `act`.
  act(() => void Object.assign(race, { date: parseDay('2030-06-11'), racePriority: RacePriority.A }));
  fireEvent.click(screen.getByRole('button', { name: 'Update' }));
  await waitFor(() => expect(update).toHaveBeenCalled());
  // The second argument holds the submitted values: the name typed above, with the priority and
  // date set after the form opened.
  expect(update.mock.lastCall![1]).toMatchObject({ name: 'Town crit', race: RacePriority.A, date: race.date });
});
