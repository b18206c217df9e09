/*
 * Drives the service through the message bus alone, as the application does, and moves a fake
 * clock to see when it turns dormant. Each test starts with a new bus and a service that is
 * active, without a ride. What the tests pin down is which message starts the 20 minutes, and what
 * cancels them.
 */
import { loggerTo } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ThreadTimers } from '@platform/timers/ThreadTimers';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApplicationStateService } from './ApplicationStateService';

const MINUTE = 60_000;

let service: ApplicationStateService;
let bus: MessageBus;
/**
 * An id stands for a loaded ride, and null for its unloading.
 */
const loadRide = (workoutRecordId: string | null) =>
  void bus.publish({ type: MessageTypes.RideIsLoaded, workoutRecordId, workoutId: null, workoutName: null });

beforeEach(() => {
  // The fake clock comes first, so that the timers of the service run on it.
  vi.useFakeTimers();
  bus = new MessageBus();
  service = new ApplicationStateService(
    loggerTo(() => {}),
    bus,
    new ThreadTimers(),
  );
  service.init();
});
afterEach(() => void vi.useRealTimers());

test('coming back within 20 minutes leaves no timer behind', () => {
  void bus.publish({ type: MessageTypes.AppDeactivated });
  vi.advanceTimersByTime(19 * MINUTE);
  void bus.publish({ type: MessageTypes.AppActivated });
  expect(service.deactivated).toBeNull();
  // A timer left over from the first message would fire one minute into this hour.
  vi.advanceTimersByTime(60 * MINUTE);
  expect(service.isDormant).toBe(false);
});

test('the application is dormant 20 minutes after it was first put away, until it is back', () => {
  void bus.publish({ type: MessageTypes.AppDeactivated });
  vi.advanceTimersByTime(10 * MINUTE);
  // The application is already out of use, so this second message must not start the 20 minutes
  // again.
  void bus.publish({ type: MessageTypes.AppDeactivated });
  // One millisecond short of 20 minutes since the first message.
  vi.advanceTimersByTime(10 * MINUTE - 1);
  expect(service.isDormant).toBe(false);
  vi.advanceTimersByTime(1);
  expect(service.isDormant).toBe(true);
  void bus.publish({ type: MessageTypes.AppActivated });
  expect(service.isDormant).toBe(false);
});

test('a ride keeps the application in use; the 20 minutes begin when it is unloaded', () => {
  loadRide('a-guid');
  void bus.publish({ type: MessageTypes.AppDeactivated });
  // Three hours away would be far past the threshold, but the loaded ride holds the timer back.
  vi.advanceTimersByTime(180 * MINUTE);
  expect(service.isOperative).toBe(true);
  loadRide(null);
  vi.advanceTimersByTime(20 * MINUTE);
  expect(service.isDormant).toBe(true);
  loadRide('another-guid');
  expect(service.isDormant).toBe(false);
});
