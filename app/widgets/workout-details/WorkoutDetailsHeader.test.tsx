// @vitest-environment document
import { ContainerProvider } from '@app/core/container/ContainerProvider';
import { IPartialWorkoutServiceType } from '@app/domain/workouts/PartialWorkoutService';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { serviceForEachTest } from '@testing/service';
import { signedInDevice, WORKOUT_ID } from '@testing/synchronisation';
import { afterEach, expect, it } from 'vitest';
import { WorkoutDetailsHeader } from './WorkoutDetailsHeader';

const { current, read } = serviceForEachTest();
afterEach(cleanup);

// Each press sends the opposite of what the star shows. Starting from a workout that is no
// favourite, two presses choose true and then false, and the third chooses true again. Nothing is
// awaited between the first two, so the second must already see the effect of the first.
it('a favourite is sent at once, and so is the second press of a double tap', { timeout: 60_000 }, async () => {
  const { container } = await signedInDevice(current.service.apiAddress);
  const workout = await container.get(IPartialWorkoutServiceType).get(WORKOUT_ID);
  const header = <WorkoutDetailsHeader name="" workout={workout} />;
  render(<ContainerProvider container={container}>{() => header}</ContainerProvider>);
  const press = () => fireEvent.click(screen.getByRole('checkbox'));
  // Sending runs in the background, so the service is polled. The array pattern also demands
  // exactly one row for the workout.
  const sends = (value: boolean) =>
    expect.poll(() => read(`v2/workoutfavorites?ids=${WORKOUT_ID}`), { timeout: 20_000 }).toMatchObject([{ value }]);
  press();
  press();
  await sends(false);
  press();
  await sends(true);
});
