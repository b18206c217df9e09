/*
 * Turns tracked actions from the message bus into comma-separated log lines. Between actions it
 * remembers the record id of the last ride preview, which becomes part of the lines that follow.
 * Nothing arrives from the bus until init has run, though track can be called directly.
 */
import { inject } from '../container/inject';
import { LoggerFactory } from '../logging/LoggerFactory';
import { MessageBus } from '../messages/MessageBus';
import { MessageTypes } from '../messages/MessageTypes';
import { ISignedInMemberType } from '../session/ISignedInMember';
import { SystemInfoProvider } from '../system/SystemInfoProvider';

/** Writes every tracked action into the log, with who did it, on what, and during which ride. */
export class ActionTracker {
  static readonly singleton = true;

  private workoutRecordGuid: string | null = null;
  private initialized = false;
  private readonly ownLogger;
  private readonly trackedActionLogger;

  constructor(
    private readonly messageBus = inject(MessageBus),
    private readonly systemInfo = inject(SystemInfoProvider),
    private readonly member = inject(ISignedInMemberType),
    loggerFactory = inject(LoggerFactory),
  ) {
    this.ownLogger = loggerFactory.makeTaggedLogger('ActionTracker');
    this.trackedActionLogger = loggerFactory.makeTaggedLogger('TrackedAction');
  }

  init(): void {
    // A second subscription would write each action twice.
    if (this.initialized) return;
    this.initialized = true;
    this.messageBus.subscribe(MessageTypes.PreviewRideIsLoaded, ({ workoutRecordId }) => {
      // A preview without a record sends null, which empties the ride field again.
      this.workoutRecordGuid = workoutRecordId;
    });
    this.messageBus.subscribe(MessageTypes.TrackedAction, ({ value: { action, value } }) => this.track(action, value));
  }

  track(action: string, value?: unknown): void {
    try {
      this.trackedActionLogger.logWithoutIndexing(this.buildTrackedActionLogString(action, value));
    } catch (failure) {
      // The failure ends here and goes to the other logger, so a value that JSON cannot hold, such
      // as a circular one, does not disturb the caller.
      this.ownLogger.logWithIndexing(`Failed to log tracking action ${action}`, failure);
    }
  }

  /** Seven fields between commas. Only the last, the value as JSON, may hold further commas. */
  buildTrackedActionLogString(action: string, value?: unknown): string {
    const { osVersion, appVersion } = this.systemInfo;
    const memberId = this.member.current?.id ?? '';
    // Null is caught first because JSON would write it as the word null. For undefined,
    // JSON.stringify returns undefined, which also becomes an empty field. A string keeps its
    // quotes.
    const valueText = value === null ? '' : (JSON.stringify(value) ?? '');
    return [action, memberId, osVersion, appVersion, 'Mobile', this.workoutRecordGuid ?? '', valueText].join(',');
  }
}
