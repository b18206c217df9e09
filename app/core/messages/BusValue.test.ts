import { expect, test, vi } from 'vitest';
import { BusValueConsumer } from './BusValueConsumer';
import { BusValueProducer } from './BusValueProducer';
import { KnownBusValues } from './KnownBusValues';
import { MessageTypes } from './MessageTypes';
import { MobileMessageBus, type NativeEventType } from './MobileMessageBus';

const GATE = KnownBusValues.RaygunCustomData;

test('a value reaches consumers that came before it and after it, on its own gate only', () => {
  const bus = new MobileMessageBus(null);
  const [early, late, once, elsewhere] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
  new BusValueConsumer(GATE, bus).whenValue(early);
  new BusValueConsumer(GATE, bus).whenValueOnce(once);
  new BusValueConsumer(KnownBusValues.SystemInfo, bus).whenValue(elsewhere);

  const producer = new BusValueProducer<number>(GATE, bus);
  expect(early).not.toHaveBeenCalled();
  producer.produce(5);
  new BusValueConsumer(GATE, bus).whenValue(late);
  producer.produce(6);

  // The second 5 answers the late consumer, and everybody hears it.
  expect(early.mock.calls).toEqual([[5], [5], [6]]);
  expect(late.mock.calls).toEqual([[5], [6]]);
  expect(once.mock.calls).toEqual([[5]]);
  expect(elsewhere).not.toHaveBeenCalled();
});

test('a native event is published once, however many listen, and no more when all have left', () => {
  vi.spyOn(console, 'debug').mockReturnValue();
  const listeners = new Set<(data: unknown) => void>();
  const bus = new MobileMessageBus({
    isNativeEvent: (type): type is NativeEventType => type.startsWith('native-event--'),
    addSharedListener: (_, listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    triggerEvent: () => {},
  });
  const [first, second] = [vi.fn(), vi.fn()];
  const leave = [
    bus.subscribe(MessageTypes.NativeDummyEvent, first),
    bus.subscribe(MessageTypes.NativeDummyEvent, second),
  ];
  bus.subscribe(MessageTypes.Simple, first);

  for (const raise of listeners) raise('some-data');
  expect(first.mock.calls.map(([message]) => message)).toEqual([
    { type: 'native-event--dummy-event', data: 'some-data' },
  ]);
  expect(second).toHaveBeenCalledOnce();

  for (const stop of leave) stop();
  expect(listeners.size).toBe(0);
});
