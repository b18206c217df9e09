import { loggerTo } from '@app/core/logging/loggerTo';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { MobileMessageBus } from '@app/core/messages/MobileMessageBus';
import { ThreadTimers } from '@platform/timers/ThreadTimers';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApplicationStateService } from './ApplicationStateService';

const MINUTE = 60_000;

let service: ApplicationStateService;
let bus: MobileMessageBus;
const publish = (type: MessageTypes, fields = {}) => void bus.publish({ type, ...fields });
const loadRide = (workoutRecordId: string | null) => publish(MessageTypes.RideIsLoaded, { workoutRecordId });

beforeEach(() => {
  vi.useFakeTimers();
  bus = new MobileMessageBus(null);
  service = new ApplicationStateService(
    loggerTo(() => {}),
    bus,
    new ThreadTimers(),
  );
  service.init();
});
afterEach(() => void vi.useRealTimers());

test('coming back within 20 minutes leaves no timer behind', () => {
  publish(MessageTypes.AppDeactivated);
  vi.advanceTimersByTime(19 * MINUTE);
  publish(MessageTypes.AppActivated);
  expect(service.deactivated).toBeNull();
  vi.advanceTimersByTime(60 * MINUTE);
  expect(service.isDormant).toBe(false);
});

test('the application is dormant 20 minutes after it was first put away, until it is back', () => {
  publish(MessageTypes.AppDeactivated);
  vi.advanceTimersByTime(10 * MINUTE);
  publish(MessageTypes.AppDeactivated);
  vi.advanceTimersByTime(10 * MINUTE - 1);
  expect(service.isDormant).toBe(false);
  vi.advanceTimersByTime(1);
  expect(service.isDormant).toBe(true);
  publish(MessageTypes.AppActivated);
  expect(service.isDormant).toBe(false);
});

test('a ride keeps the application in use; the 20 minutes begin when it is unloaded', () => {
  loadRide('a-guid');
  publish(MessageTypes.AppDeactivated);
  vi.advanceTimersByTime(180 * MINUTE);
  expect(service.isOperative).toBe(true);
  loadRide(null);
  vi.advanceTimersByTime(20 * MINUTE);
  expect(service.isDormant).toBe(true);
  loadRide('another-guid');
  expect(service.isDormant).toBe(false);
});
