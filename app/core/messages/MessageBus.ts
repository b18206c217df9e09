import type { Message } from './Message';
import type { MessageTypes } from './MessageTypes';

export class PublishTimedOutError extends Error {
  override readonly name = 'PublishTimedOutError';

  constructor(
    readonly debugName: string | undefined,
    seconds: number,
  ) {
    super(`No reply to ${debugName ?? 'a message'} within ${seconds} seconds`);
  }
}

export type Reply = (message: Message) => void;
export type MessageHandler<Type extends MessageTypes = MessageTypes> = (
  message: Message<Type>,
  reply?: Reply,
) => unknown;

export interface PublishOptions {
  /** Waits for the first reply; the time-out is in seconds. */
  readonly wait?: { readonly timeout?: number; readonly debugName?: string };
}

/**
 * Carries typed messages between services that have no reference to each other. A message has reached every handler, in
 * the order of subscription, before `publish` returns.
 */
export class MessageBus {
  static readonly DEFAULT_WAIT_TIMEOUT = 30;

  private readonly channels = new Map<string, MessageHandler[]>();

  publish(message: Message, options: PublishOptions = {}): Promise<Message | undefined> {
    return this.internalPublish(message.type, message, options);
  }

  subscribe<Type extends MessageTypes>(type: Type, handler: MessageHandler<Type>): () => void {
    // A channel carries only messages of its own type.
    this.addHandler(type, handler as MessageHandler);
    return () => this.unsubscribe(type, handler);
  }

  unsubscribe<Type extends MessageTypes>(type: Type, handler: MessageHandler<Type>): void {
    this.removeHandler(type, handler as MessageHandler);
  }

  private async internalPublish(
    type: string,
    message: Message,
    options: PublishOptions = {},
  ): Promise<Message | undefined> {
    if (options.wait) return this.publishAndWait(type, message, options.wait);
    this.localPublish(type, message);
    return undefined;
  }

  private localPublish(type: string, message: Message, replyChannel?: string): void {
    const reply = replyChannel ? (answer: Message) => void this.internalPublish(replyChannel, answer) : undefined;
    for (const handler of this.channels.get(type) ?? []) {
      // An earlier handler may have ended this subscription.
      if (this.channels.get(type)?.includes(handler)) handler(message, reply);
    }
  }

  private addHandler(channel: string, handler: MessageHandler): void {
    this.channels.set(channel, [...(this.channels.get(channel) ?? []), handler]);
  }

  private removeHandler(channel: string, handler: MessageHandler): void {
    // The list is copied, because a handler may unsubscribe while a message is being delivered.
    const handlers = [...(this.channels.get(channel) ?? [])];
    const position = handlers.indexOf(handler);
    if (position < 0) return;
    handlers.splice(position, 1);
    if (handlers.length > 0) this.channels.set(channel, handlers);
    else this.channels.delete(channel);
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
        this.channels.delete(channel);
        reject(new PublishTimedOutError(debugName, seconds));
      }, seconds * 1000);
      this.addHandler(channel, (answer) => {
        clearTimeout(timer);
        this.channels.delete(channel);
        resolve(answer);
      });
      this.localPublish(type, message, channel);
    });
  }
}
