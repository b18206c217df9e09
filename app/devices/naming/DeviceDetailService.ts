/*
 * Looks up the catalogue row that describes a device, by its ANT+ ids or its advertised Bluetooth
 * name, with a generic row of the sensor type as the last resort. getDeviceDetails waits until the
 * device can be identified or a timer runs out, and then goes through bestMatch. The matches made
 * there share withHelp, which limits them to rows of the sensor type that have best practices.
 */
import { inject } from '@app/core/container/inject';
import type { SensorType } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import type { Condition, FieldsOf } from '@app/data/query/Condition';
import { when } from 'mobx';
import type { Device } from '../model/Device';

export type DeviceDetail = Awaited<ReturnType<DbContext['deviceDetails']['toArrayAsync']>>[number];
type Match = Promise<DeviceDetail | null>;

const LONGEST_WAIT_FOR_IDENTITY = 3000;

/** Finds a device's make and model in the catalogue that the web service supplies. */
export class DeviceDetailService {
  static readonly singleton = true;

  constructor(
    private readonly dbSet = inject(DbContext).deviceDetails,
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceDetailService'),
  ) {}

  /**
   * Calls back once with the device's row, or with the generic row of its sensor type. An ANT+ device first gets a moment
   * to tell its identity; the returned function ends that wait.
   */
  getDeviceDetails(device: Device, callback: (detail: DeviceDetail | null) => void): () => void {
    const match = () => {
      // Whichever of the timer and the watcher comes first ends the other, so the lookup and the
      // callback happen once.
      stop();
      void this.bestMatch(device)
        .catch((failure: unknown) => {
          this.logger.log(`No details were found for device ${device.id}:`, failure);
          return null;
        })
        .then(callback);
    };
    // A device that asks for 5 seconds gets 3000 ms, and one that asks for 2 gets 2000.
    const patience = Math.min(LONGEST_WAIT_FOR_IDENTITY, 1000 * device.antProductIdentificationTimeoutInSeconds);
    const timer = setTimeout(match, patience);
    // If its condition already holds, when runs match before it has returned a disposer, so stop
    // needs this empty function to call. For the same reason the timer is set first: stop can then
    // clear it.
    let stopWatching = () => {};
    const stop = () => {
      clearTimeout(timer);
      stopWatching();
    };
    stopWatching = when(
      () => device.isBluetooth || (device.antManufacturerId !== null && device.antModelId !== null),
      match,
    );
    return stop;
  }

  bestMatchAntAsync(sensorType: SensorType, manufacturerId: number, modelId: number): Match {
    return this.withHelp(sensorType, (row) => hasAntIdentity(row, manufacturerId, modelId));
  }

  /**
   * The exact match goes first because a less specific row can also be part of the name: "crank 2"
   * contains "crank".
   */
  async bestMatchBluetoothAsync(sensorType: SensorType, advertisedName: string): Match {
    const exact = await this.bluetoothExactMatchAsync(sensorType, advertisedName);
    return exact ?? this.bluetoothFuzzyMatchAsync(sensorType, advertisedName);
  }

  bluetoothExactMatchAsync(sensorType: SensorType, advertisedName: string): Match {
    return this.withHelp(sensorType, (row) =>
      row.supportsBluetooth.isTrue().and(row.advertisingData.toLowerCase().trim().equals(normalised(advertisedName))),
    );
  }

  /**
   * The row's text has to occur within the advertised name, not the reverse: "My Crank 3" finds a
   * row with "crank".
   */
  bluetoothFuzzyMatchAsync(sensorType: SensorType, advertisedName: string): Match {
    return this.withHelp(sensorType, (row) =>
      row.supportsBluetooth
        .isTrue()
        .and(row.advertisingData.differsFrom(null))
        .and(row.advertisingData.toLowerCase().trim().isPartOf(normalised(advertisedName))),
    );
  }

  /**
   * A generic row is told by its blanks: no radio supported, no advertising text and no ANT+ ids.
   */
  bestMatchFallbackAsync(sensorType: SensorType): Match {
    return this.withHelp(sensorType, (row) =>
      row.supportsAnt
        .isFalse()
        .and(row.supportsBluetooth.isFalse())
        .and(row.advertisingData.equals(null).or(row.advertisingData.trim().equals('')))
        .and(row.antManufacturerId.equals(null))
        .and(row.antModelId.equals(null)),
    );
  }

  /**
   * Serves naming, so unlike bestMatchAntAsync it asks for neither a sensor type nor best
   * practices.
   */
  getAntDeviceDetail(manufacturerId: number, modelId: number): Match {
    return this.dbSet.firstOrDefaultAsync((row) => hasAntIdentity(row, manufacturerId, modelId));
  }

  devicesBySensor(sensorType: SensorType): Promise<DeviceDetail[]> {
    return this.dbSet.where((row) => row.sensorType.equals(sensorType)).toArrayAsync();
  }

  private async bestMatch(device: Device): Match {
    return (await this.matchByIdentity(device)) ?? this.bestMatchFallbackAsync(device.sensorType);
  }

  /**
   * With both ids known, only the ANT+ match is tried, even if the device has a Bluetooth name
   * too. Otherwise the name decides, and null sends bestMatch on to the generic row.
   */
  private async matchByIdentity(device: Device): Match {
    const { sensorType, antManufacturerId, antModelId } = device;
    if (antManufacturerId !== null && antModelId !== null) {
      return this.bestMatchAntAsync(sensorType, antManufacturerId, antModelId);
    }
    return device.isBluetooth ? this.bestMatchBluetoothAsync(sensorType, device.bluetoothAdvertisingName) : null;
  }

  /** Only rows with best practices to show count as a match. */
  private withHelp(sensorType: SensorType, condition: (row: FieldsOf<DeviceDetail>) => Condition): Match {
    return this.dbSet.firstOrDefaultAsync((row) =>
      row.sensorType.equals(sensorType).and(row.bestPracticesId.differsFrom(null)).and(condition(row)),
    );
  }
}

function hasAntIdentity(row: FieldsOf<DeviceDetail>, manufacturerId: number, modelId: number): Condition {
  return row.supportsAnt.isTrue().and(row.antManufacturerId.equals(manufacturerId)).and(row.antModelId.equals(modelId));
}

/**
 * Must treat the name as the queries treat the advertisingData column, or equal texts would
 * differ.
 */
function normalised(name: string): string {
  return name.toLowerCase().trim();
}
