/*
 * Reads a parent and its child option back through the service, on a device with no web service
 * behind it.
 */
import { surveyOptionTable } from '@app/data/tables/surveyTables';
import { openDeviceAlone } from '@testing/storedRows';
import { when } from 'mobx';
import { expect, it } from 'vitest';
import { SurveyOptionService } from './SurveyOptionService';

it('finds the option to which a reason belongs', async () => {
  const { container, store } = await openDeviceAlone();
  await store(surveyOptionTable, { id: 1, text: 'I did not pass' }, { id: 2, parentId: 1 });
  const options = container.get(SurveyOptionService);
  const reason = (await options.getOption(2))!;
  // `lazyParent` is null until the parent row has loaded, so the assertion has to wait for it.
  await when(() => reason.lazyParent !== null);
  expect([reason.lazyParent?.displayText, reason.lazyParent?.lazyParent]).toEqual(['I did not pass', null]);
  // An id without a stored row gives null instead of an error.
  expect(await options.getOption(3)).toBeNull();
});
