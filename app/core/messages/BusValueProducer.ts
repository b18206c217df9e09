/*
 * Keeps the latest value of a gate and publishes it when it is produced or asked for. The
 * subscription to asks is never ended here.
 */
import type { KnownBusValues } from './KnownBusValues';
import type { MessageBus } from './MessageBus';
import { MessageTypes } from './MessageTypes';

/** Announces a value on a gate, and again whenever a consumer asks. */
export class BusValueProducer<T> {
  private value: T | undefined = undefined;
  /**
   * Kept apart from the value, so that a produced `undefined` still counts as one.
   */
  private hasValue = false;

  constructor(
    private readonly gateName: KnownBusValues,
    private readonly messageBus: MessageBus,
  ) {
    messageBus.subscribe(MessageTypes.AskBusValue, (message) => {
      if (message.gateName === gateName && this.hasValue) this.announce();
    });
  }

  produce(value: T): void {
    this.value = value;
    this.hasValue = true;
    this.announce();
  }

  private announce(): void {
    void this.messageBus.publish({ type: MessageTypes.BusValue, gateName: this.gateName, payload: this.value });
  }
}
