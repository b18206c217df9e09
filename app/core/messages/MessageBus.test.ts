/*
 * Exercises the bus in two ways of use: plain publishing, where handlers run before the call
 * returns, and waiting, where the promise settles by the first reply, a handler's error or the
 * time-out. Fake timers let the time-outs pass without real delay. One test is checked by the
 * compiler more than by its run.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MessageBus } from './MessageBus';
import { MessageTypes } from './MessageTypes';

describe('MessageBus', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('delivers in the order of subscription before publish returns, also when a handler leaves meanwhile', () => {
    const bus = new MessageBus();
    const heard: string[] = [];
    // The first handler removes itself during delivery. The second must still hear the same
    // message, so the removal must not shift the list that is being walked.
    const leave = bus.subscribe(MessageTypes.AppActivated, () => {
      heard.push('first');
      leave();
    });
    bus.subscribe(MessageTypes.AppActivated, () => heard.push('second'));

    void bus.publish({ type: MessageTypes.AppActivated });
    expect(heard).toEqual(['first', 'second']);
    void bus.publish({ type: MessageTypes.AppActivated });
    expect(heard).toEqual(['first', 'second', 'second']);
  });

  it('leaves out a handler that an earlier one has sent away', () => {
    const bus = new MessageBus();
    const disposed = vi.fn();
    // `leave` is assigned only on the next line. That works because this handler first runs at the
    // publish below.
    bus.subscribe(MessageTypes.AppActivated, () => leave());
    const leave = bus.subscribe(MessageTypes.AppActivated, disposed);
    void bus.publish({ type: MessageTypes.AppActivated });
    expect(disposed).not.toHaveBeenCalled();
  });

  it('fails a waiting publisher whose handler throws, once', async () => {
    const bus = new MessageBus();
    // The bus runs handlers inside the promise's executor, so a throw there becomes a rejection.
    // No reply clears the 30-second timer, which is why it is run out below.
    bus.subscribe(MessageTypes.ProcessIosLogs, () => {
      throw new Error('broken');
    });
    // A second, unhandled failure after the time-out would fail the test run.
    await expect(bus.publish({ type: MessageTypes.ProcessIosLogs }, { wait: {} })).rejects.toThrow('broken');
    await vi.runAllTimersAsync();
  });

  it('gives a waiting publisher the first reply', async () => {
    const bus = new MessageBus();
    bus.subscribe(MessageTypes.ProcessIosLogs, (_message, reply) => {
      reply?.({ type: MessageTypes.ProcessIosLogsPayload, paths: ['a'] });
      // The first reply has already deleted the private reply channel, so this one finds no
      // handler.
      reply?.({ type: MessageTypes.ProcessIosLogsPayload, paths: ['b'] });
    });
    await expect(bus.publish({ type: MessageTypes.ProcessIosLogs }, { wait: {} })).resolves.toMatchObject({
      paths: ['a'],
    });
  });

  it('refuses a misspelt or missing field at compile time', () => {
    const bus = new MessageBus();
    // @ts-expect-error The field is named `workoutRecordId`.
    bus.subscribe(MessageTypes.RideStarted, (message) => message.workoutRecordID);
    // @ts-expect-error The field is named `workoutRecordId`.
    void bus.publish({ type: MessageTypes.RideStarted, workoutRecordID: 'a-guid' });
    // @ts-expect-error The message needs the member's id.
    void bus.publish({ type: MessageTypes.DidLogin });
    // @ts-expect-error The id belongs to another type of message.
    void bus.publish({ type: MessageTypes.RequestLogout, id: 7 });
  });

  it('fails a waiting publisher that nobody answers', async () => {
    const waiting = new MessageBus().publish(
      { type: MessageTypes.ProcessIosLogs },
      { wait: { timeout: 2, debugName: 'LogCollection' } },
    );
    // The expectation is attached before the clock moves; otherwise the promise would reject with
    // nobody handling it.
    const outcome = expect(waiting).rejects.toMatchObject({ name: 'PublishTimedOutError', debugName: 'LogCollection' });
    // The time-out of 2 is in seconds, so it fires at exactly 2000 milliseconds.
    await vi.advanceTimersByTimeAsync(2000);
    await outcome;
  });
});
