import type { MessageTypes } from './MessageTypes';
import { PublishTimedOutError } from './PublishTimedOutError';

export interface Message {
  readonly type: MessageTypes | (string & {});
  readonly [field: string]: unknown;
}

export type Reply = (message: Message) => void;
export type MessageHandler = (message: Message, reply?: Reply) => unknown;

export interface PublishOptions {
  /** Waits for the first reply; the time-out is in seconds. */
  readonly wait?: { readonly timeout?: number; readonly debugName?: string };
}

/**
 * Carries typed messages between parts that do not hold each other. A message has reached every handler, in the
 * order of subscription, before `publish` returns.
 */
export abstract class MessageBus {
  static readonly DEFAULT_WAIT_TIMEOUT = 30;

  protected readonly channels = new Map<string, MessageHandler[]>();

  publish(message: Message, options: PublishOptions = {}): Promise<Message | undefined> {
    return this.internalPublish(message.type, message, options);
  }

  subscribe(type: string, handler: MessageHandler): () => void {
    this.channels.set(type, [...(this.channels.get(type) ?? []), handler]);
    return () => this.unsubscribe(type, handler);
  }

  unsubscribe(type: string, handler: MessageHandler): void {
    // A new list each time: a handler may leave while a message is being delivered.
    const handlers = [...(this.channels.get(type) ?? [])];
    const position = handlers.indexOf(handler);
    if (position < 0) return;
    handlers.splice(position, 1);
    if (handlers.length > 0) this.channels.set(type, handlers);
    else this.channels.delete(type);
  }

  async internalPublish(type: string, message: Message, options: PublishOptions = {}): Promise<Message | undefined> {
    if (options.wait) return this.publishAndWait(type, message, options.wait);
    this.localPublish(type, message);
    return undefined;
  }

  localPublish(type: string, message: Message, replyChannel?: string): void {
    const reply = replyChannel ? (answer: Message) => void this.internalPublish(replyChannel, answer) : undefined;
    for (const handler of this.channels.get(type) ?? []) {
      // An earlier handler may have ended this subscription.
      if (this.channels.get(type)?.includes(handler)) handler(message, reply);
    }
  }

  private publishAndWait(
    type: string,
    message: Message,
    { timeout, debugName }: NonNullable<PublishOptions['wait']>,
  ): Promise<Message> {
    return new Promise((resolve, reject) => {
      const channel = `${type}-${Math.floor(Number.MAX_SAFE_INTEGER * Math.random()).toString(36)}`;
      const seconds = timeout || MessageBus.DEFAULT_WAIT_TIMEOUT;
      const timer = setTimeout(() => {
        stopListening();
        reject(new PublishTimedOutError(debugName, seconds));
      }, seconds * 1000);
      const stopListening = this.subscribe(channel, (answer) => {
        clearTimeout(timer);
        stopListening();
        resolve(answer);
      });
      this.localPublish(type, message, channel);
    });
  }
}
