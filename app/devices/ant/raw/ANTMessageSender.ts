import { inject } from '@app/core/container/inject';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { type ChannelEvent, type OutgoingMessage, unpackChannelEvent } from './antMessages';
import { ANTEventID as Code, ANTMessageID as Id } from './antProtocol';
import { WFConnectorModuleWrapper } from './WFConnectorModuleWrapper';

/** Milliseconds. The stick answers at once, a sensor within its period of a quarter of a second. */
const ANSWER_LIMIT = 2000;

interface Wait {
  readonly message: OutgoingMessage;
  readonly end: (failure?: Error) => void;
}

/** Sends messages to the stick, and waits until each has taken effect. */
export class ANTMessageSender {
  static readonly singleton = true;

  private readonly lists = new OneAtATime();
  private readonly waits = new Set<Wait>();

  constructor(
    private readonly hardware = inject(WFConnectorModuleWrapper),
    private readonly timers = inject(TimerFactoryType),
  ) {
    hardware.addANTMessageReceivedEventListener((message) => {
      const event = unpackChannelEvent(message);
      if (event) this.onEvent(event);
    });
    hardware.addHardwareConnectorStateChangeEventListener(() => {
      for (const { end } of this.waits) end(new Error('The ANT stick is gone'));
    });
  }

  /** Configures the radio. Lists are not mixed, and a list ends at its first failure. */
  send(messages: readonly OutgoingMessage[]): Promise<void> {
    return this.lists.run(async () => {
      for (const message of messages) await this.exchange(message);
    });
  }

  /**
   * Sends one message and waits for its outcome. Data for a sensor is sent this way and not through `send`, so that a
   * sensor out of range does not delay other channels. A channel takes one transfer at a time.
   */
  exchange(message: OutgoingMessage): Promise<void> {
    return new Promise((resolve, reject) => {
      const end = (failure?: Error) => {
        limit.dispose();
        this.waits.delete(wait);
        if (failure) reject(failure);
        else resolve();
      };
      const wait = { message, end };
      const limit = this.timers.setTimeout('ANT answer', ANSWER_LIMIT, () =>
        end(new Error(`${Id[message.messageId]} was not answered`)),
      );
      this.waits.add(wait);
      this.hardware.write(message).catch(end);
    });
  }

  private onEvent(event: ChannelEvent): void {
    for (const { message, end } of this.waits) {
      const outcome = message.data[0] === event.channel ? judge(message.messageId, event) : 'pending';
      if (outcome === 'done') end();
      // The error names the message but not its content, which may be the network key.
      if (outcome === 'failed') end(new Error(`${Id[message.messageId]} failed: ${Code[event.code] ?? event.code}`));
    }
  }
}

const WRONG_STATE: readonly number[] = [Code.CHANNEL_IN_WRONG_STATE_0x15, Code.CHANNEL_NOT_OPENED_0x16];
const TRANSFER_FAILED: readonly number[] = [Code.EVENT_TRANSFER_TX_FAILED_0x06, Code.EVENT_CHANNEL_CLOSED_0x07];

/** What an event on its channel means for a message that was sent. */
function judge(sent: Id, { messageId, code }: ChannelEvent): 'done' | 'failed' | 'pending' {
  const isClosing = sent === Id.CLOSE_CHANNEL_0x4C;
  const isTransfer = sent === Id.ACKNOWLEDGED_DATA_0x4F;

  if (messageId === sent) {
    // A channel can be unassigned only after the event that says it has closed.
    if (code === Code.RESPONSE_NO_ERROR_0x00) return isClosing || isTransfer ? 'pending' : 'done';
    // A channel that has closed by itself, or was never assigned, is already as it should be.
    return (isClosing || sent === Id.UNASSIGN_CHANNEL_0x41) && WRONG_STATE.includes(code) ? 'done' : 'failed';
  }
  if (messageId !== Id.EVENT_0x01) return 'pending';
  if (isClosing && code === Code.EVENT_CHANNEL_CLOSED_0x07) return 'done';
  if (isTransfer && code === Code.EVENT_TRANSFER_TX_COMPLETED_0x05) return 'done';
  return isTransfer && TRANSFER_FAILED.includes(code) ? 'failed' : 'pending';
}
