/*
 * Checks how a producer hands a value to consumers over one bus. Delivery is synchronous, so no
 * expectation has to wait.
 */
import { expect, test, vi } from 'vitest';
import { BusValueConsumer } from './BusValueConsumer';
import { BusValueProducer } from './BusValueProducer';
import { KnownBusValues } from './KnownBusValues';
import { MessageBus } from './MessageBus';

const GATE = KnownBusValues.RaygunCustomData;

test('a value reaches consumers that came before it and after it, on its own gate only', () => {
  const bus = new MessageBus();
  const [early, late, once, elsewhere] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
  new BusValueConsumer(GATE, bus).whenValue(early);
  new BusValueConsumer(GATE, bus).whenValueOnce(once);
  // Listens on the same bus, where all gates share one message type, so only the comparison of
  // gate names keeps it silent.
  new BusValueConsumer(KnownBusValues.SystemInfo, bus).whenValue(elsewhere);

  const producer = new BusValueProducer<number>(GATE, bus);
  // The asks sent above met no producer, and a new producer stays silent until it has a value.
  expect(early).not.toHaveBeenCalled();
  producer.produce(5);
  new BusValueConsumer(GATE, bus).whenValue(late);
  producer.produce(6);

  // A late consumer makes the producer send its value again, and all consumers receive it.
  expect(early.mock.calls).toEqual([[5], [5], [6]]);
  expect(late.mock.calls).toEqual([[5], [6]]);
  expect(once.mock.calls).toEqual([[5]]);
  expect(elsewhere).not.toHaveBeenCalled();
});
