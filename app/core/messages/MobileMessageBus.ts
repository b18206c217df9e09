/*
 * Bridges native events onto the message bus. The first subscription to a native type starts one
 * shared listener, which publishes each event to the handlers of that type. When the last handler
 * leaves, that listener is stopped. The map of stop functions also records which types are already
 * being listened to.
 */
import { inject } from '../container/inject';
import { Token } from '../container/Token';
import { MessageBus, type MessageHandler } from './MessageBus';
import type { MessageTypes } from './MessageTypes';

export type NativeEventType = Extract<MessageTypes, `native-event--${string}`>;

/** Events raised by native code. Bound only where the device has such code. */
export interface INativeEvents {
  isNativeEvent(type: string): type is NativeEventType;
  addSharedListener(type: string, listener: (data: unknown) => void): () => void;
  triggerEvent(type: string, data: unknown): void;
}

export const INativeEventsType = Token.for<INativeEvents>('INativeEvents');

/** The application's bus. It also forwards the native events that have a subscriber. */
export class MobileMessageBus extends MessageBus {
  private readonly nativeListeners = new Map<string, () => void>();

  constructor(private readonly nativeEvents: INativeEvents | null = inject.optional(INativeEventsType)) {
    super();
  }

  override subscribe<Type extends MessageTypes>(type: Type, handler: MessageHandler<Type>): () => void {
    const unsubscribe = super.subscribe(type, handler);
    // Without native events this is a plain bus. A second handler adds no listener, or both
    // handlers would get each event twice.
    if (this.nativeEvents?.isNativeEvent(type) && !this.nativeListeners.has(type)) {
      const event: NativeEventType = type;
      const stop = this.nativeEvents.addSharedListener(type, (data) => {
        console.debug('<MobileMessageBus> Native Event Received:', type, data);
        void this.publish({ type: event, data });
      });
      this.nativeListeners.set(type, stop);
    }
    // This function goes through `this.unsubscribe`, the override below, so it too can stop the
    // native listener.
    return unsubscribe;
  }

  override unsubscribe<Type extends MessageTypes>(type: Type, handler: MessageHandler<Type>): void {
    super.unsubscribe(type, handler);
    if (this.channels.has(type)) return;
    this.nativeListeners.get(type)?.();
    this.nativeListeners.delete(type);
  }
}
