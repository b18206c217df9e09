import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MobileMessageBus } from './MobileMessageBus';

describe('MessageBus', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('delivers in the order of subscription before publish returns, also when a handler leaves meanwhile', () => {
    const bus = new MobileMessageBus(null);
    const heard: string[] = [];
    const leave = bus.subscribe('ride', () => {
      heard.push('first');
      leave();
    });
    bus.subscribe('ride', () => heard.push('second'));

    void bus.publish({ type: 'ride' });
    expect(heard).toEqual(['first', 'second']);
    void bus.publish({ type: 'ride' });
    expect(heard).toEqual(['first', 'second', 'second']);
  });

  it('leaves out a handler that an earlier one has sent away', () => {
    const bus = new MobileMessageBus(null);
    const disposed = vi.fn();
    bus.subscribe('ride', () => leave());
    const leave = bus.subscribe('ride', disposed);
    void bus.publish({ type: 'ride' });
    expect(disposed).not.toHaveBeenCalled();
  });

  it('fails a waiting publisher whose handler throws, once', async () => {
    const bus = new MobileMessageBus(null);
    bus.subscribe('ask', () => {
      throw new Error('broken');
    });
    // A second, unhandled failure after the time-out would fail the test run.
    await expect(bus.publish({ type: 'ask' }, { wait: {} })).rejects.toThrow('broken');
    await vi.runAllTimersAsync();
  });

  it('gives a waiting publisher the first reply, whatever its type', async () => {
    const bus = new MobileMessageBus(null);
    bus.subscribe('ask', (_message, reply) => {
      reply?.({ type: 'anything', paths: ['a'] });
      reply?.({ type: 'anything', paths: ['b'] });
    });
    await expect(bus.publish({ type: 'ask' }, { wait: {} })).resolves.toMatchObject({ paths: ['a'] });
  });

  it('fails a waiting publisher that nobody answers', async () => {
    const waiting = new MobileMessageBus(null).publish(
      { type: 'ask' },
      { wait: { timeout: 2, debugName: 'LogCollection' } },
    );
    const outcome = expect(waiting).rejects.toMatchObject({ name: 'PublishTimedOutError', debugName: 'LogCollection' });
    await vi.advanceTimersByTimeAsync(2000);
    await outcome;
  });
});
