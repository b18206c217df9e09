/*
 * Plays two quick answers to one survey against a test service and a busy disk, to see that the
 * second one wins in both places.
 */
import { SurveyWorkoutType } from '@app/core/enumerations';
import { delay } from '@app/core/tools/timing';
import { SurveyResponseRepository } from '@app/data/repositories/plainRepositories';
import { robin, serviceForEachTest } from '@testing/service';
import { signedInDevice } from '@testing/synchronisation';
import { expect, it, vi } from 'vitest';
import { SurveyResponseService } from './rideOutcomes';

const { current, read } = serviceForEachTest();

it('a corrected answer holds although the web service takes the first one while the device is still storing it', async () => {
  const { container, disk } = await signedInDevice(current.service.apiAddress, robin);
  const [responses, rows] = [container.get(SurveyResponseService), container.get(SurveyResponseRepository)];
  const answer = (option: number) =>
    responses.saveSurveyResponse('ride', { id: option, type: SurveyWorkoutType.ThresholdTooIntense });
  // Only the first answer is held back, by 100 milliseconds.
  current.service.faults.set('PUT v1/surveyresponses', { delay: 100, times: 1 });
  const first = answer(5);
  // Once the row exists, the first answer is past its local write, and the second one is a true
  // correction.
  await vi.waitFor(async () => expect(await rows.find('ride')).not.toBeNull());
  // As during a synchronisation, when the database has much to write.
  const busy = disk.database.transaction(() => delay(400));
  // The transaction lasts 400 milliseconds, so the reply to the first answer arrives while the
  // second still waits to be written.
  await Promise.all([busy, first, answer(6)]);
  expect(await rows.find('ride')).toMatchObject({ surveyOptionId: 6 });
  expect(await read('v1/surveyresponses?ids=ride')).toMatchObject([{ surveyOptionId: 6 }]);
});
