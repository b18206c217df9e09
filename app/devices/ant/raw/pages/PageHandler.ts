import type { ITaggedLogger } from '@app/core/logging/TaggedLogger';
import type { Timers } from '@platform/timers/Timers';
import type { CalibrationEventListener } from '../../../model/calibration';
import { SILENCE_LIMIT } from '../../../model/CompositeDevice';
import { type Page, PAGE_LENGTH } from '../../fec/fecMessage';
import type { DataMessage } from '../antMessages';
import { DeviceType } from '../antPlusProfiles';
import type { ChannelBasedANTConnection } from '../ChannelBasedANTConnection';

export interface ReceivedPage {
  /** One unit may broadcast as several types under its number, so this need not be the type of its channel. */
  readonly deviceTypeId: number | undefined;
  readonly pageNumber: number | undefined;
  readonly bytes: Page;
  /** Milliseconds on a clock that never jumps. */
  readonly time: number;
}

/** Reads the pages that it knows and ignores all others. It is called inside an action. */
export interface PageHandler {
  onANTMessageReceived(page: ReceivedPage): void;
}

/** What a handler knows of its device. */
export interface PageContext {
  readonly connection: Pick<ChannelBasedANTConnection, 'channelConfig' | 'channelNumber' | 'send'>;
  readonly timers: Timers;
  readonly logger: ITaggedLogger;
  now(): number;
  listener(): CalibrationEventListener | null;
  /** The zero offset of the last calibration. */
  offset(): number;
  /** Millimetres. */
  wheelCircumference(): number;
}

export function toReceivedPage(message: DataMessage, time: number): ReceivedPage {
  const { deviceTypeId, payload } = message;
  return { deviceTypeId, pageNumber: pageNumberOf(message), bytes: payload.slice(0, PAGE_LENGTH), time };
}

/** These sensors toggle the top bit of the page number every fourth message. */
const TOGGLING: readonly (number | undefined)[] = [
  DeviceType.HeartRate_0x78,
  DeviceType.BicycleCadence_0x7A,
  DeviceType.BicycleSpeed_0x7B,
];

function pageNumberOf({ deviceTypeId, pageNumber }: DataMessage): number | undefined {
  // This sensor has no pages: its first byte is part of an event time.
  if (deviceTypeId === DeviceType.BicycleSpeedAndCadence_0x79) return undefined;
  return TOGGLING.includes(deviceTypeId) ? pageNumber & 0x7f : pageNumber;
}

/** No rider reaches these. A value at or above its limit is not taken, and the reading stays as it was. */
export const LIMITS = { power: 2000, cadence: 255, speed: 150 };

/**
 * A reading that comes on some pages only, and may be marked as unknown on those: a trainer whose pedals have stopped may
 * tell no cadence at all. The last value stands in for as long as one would for a silent device.
 */
export class LatestReading {
  private value: number | undefined = undefined;
  private takenAt = 0;

  /** Called at every page of the device. */
  update(time: number, value: number | undefined): number | undefined {
    if (value !== undefined || time - this.takenAt >= SILENCE_LIMIT) {
      this.value = value;
      this.takenAt = time;
    }
    return this.value;
  }
}

export function below(limit: number, value: number | undefined): number | undefined {
  return value !== undefined && value >= 0 && value < limit ? value : undefined;
}
