/*
 * Listens for value messages, passes on those of its own gate, and asks for a value that may
 * already exist. The ask must follow the subscription, because the bus delivers the answer before
 * the ask returns.
 */
import type { KnownBusValues } from './KnownBusValues';
import type { MessageBus } from './MessageBus';
import { MessageTypes } from './MessageTypes';

/** Receives the values of a gate: at once if its producer already has one. */
export class BusValueConsumer<T> {
  constructor(
    private readonly gateName: KnownBusValues,
    private readonly messageBus: MessageBus,
  ) {}

  whenValue(callback: (value: T) => void): void {
    this.messageBus.subscribe(MessageTypes.BusValue, (message) => {
      if (message.gateName === this.gateName) callback(message.payload as T);
    });
    this.ask();
  }

  whenValueOnce(callback: (value: T) => void): void {
    const stop = this.messageBus.subscribe(MessageTypes.BusValue, (message) => {
      if (message.gateName !== this.gateName) return;
      // Leaves before the callback runs, so a value published from within the callback cannot call
      // it again.
      stop();
      callback(message.payload as T);
    });
    this.ask();
  }

  private ask(): void {
    void this.messageBus.publish({ type: MessageTypes.AskBusValue, gateName: this.gateName });
  }
}
