/*
 * Checks the banner reaction across a logout: the connection breaks while a member is signed in,
 * and comes back when nobody is.
 */
import { BannerService } from '@app/components/banners/BannerService';
import { robin, serviceForEachTest } from '@testing/service';
import { openTestDevice } from '@testing/testDevice';
import { expect, it } from 'vitest';
import { setupGlobalReactions } from './setupGlobalReactions';

const { current } = serviceForEachTest();

it('takes the banner of a lost connection away once it is back, also on the login screen', async () => {
  const { container, network, online, login } = await openTestDevice(current.service.apiAddress);
  const { connectionError } = container.get(BannerService);
  await login.login('robin', robin.password);
  setupGlobalReactions(container);
  current.service.faults.set('*', { disconnects: true });
  online.setConnectionAvailable(false);
  expect(connectionError.isOpen).toBe(true);
  // From here on no new banner may appear, but the open one stays until the service is reachable
  // again, which takes a while and is therefore polled.
  await login.logout();
  current.service.faults.clear();
  await expect.poll(() => connectionError.isOpen).toBe(false);
  network.setConnected(false);
});
