/*
 * Forwards three platform events to the tagged logger. Listening starts with init, which keeps the
 * functions that remove its listeners; two of the events are also published on the message bus as
 * tracked actions.
 */
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { trackedAction } from '@app/core/messages/trackedAction';
import { browserNativeLogEvents, type NativeLogEvents } from '@platform/native-log/browserNativeLogEvents';

/** Writes the platform's events into the log, and records its warnings as tracked actions. */
export class NativeEventLogger {
  static readonly singleton = true;

  private stopListening: (() => void)[] = [];

  constructor(
    private readonly messageBus = inject(MessageBus),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'NativeEventLogger'),
    private readonly events: NativeLogEvents = browserNativeLogEvents,
  ) {}

  init(): void {
    // Without this, a second init would leave two listeners for an event and log it twice.
    for (const stop of this.stopListening) stop();
    this.stopListening = [
      this.events.addListener('EVENT_LOG', (payload) => this.logger.log(payload)),
      this.events.addListener('EVENT_LOG_ON_TRIM_MEMORY', (payload) => {
        // Not awaited, so the log line below does not wait for subscribers that take time.
        void this.messageBus.publish(trackedAction('OnTrimMemoryCalled', payload));
        this.logger.log(payload);
      }),
      this.events.addListener('EVENT_LOG_ON_DESTROY', (payload) => {
        // The payload goes to the log alone; the tracked action carries no value.
        void this.messageBus.publish(trackedAction('OnDestroyCalled'));
        this.logger.log(payload);
      }),
    ];
  }
}
