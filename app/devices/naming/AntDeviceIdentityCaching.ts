/*
 * Remembers the manufacturer and model ids of ANT+ devices in the database and gives them back
 * when such a device is discovered again. The device first gets the stored ids that it lacks, and
 * a MobX reaction then watches its ids and sensor type. The runs of that reaction share one entry
 * object, which gathers what the device tells, is saved when it has changed, and then leads to a
 * new friendly name.
 */
import { inject } from '@app/core/container/inject';
import { SensorType } from '@app/core/enumerations';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { DbContext } from '@app/data/context/DbContext';
import { reaction, runInAction } from 'mobx';
import type { IDeviceDiscoveryAction } from '../discovery/DeviceDiscoveryModel';
import type { Device } from '../model/Device';
import { rankOf } from '../model/sensors';
import { DeviceFriendlyNames } from './DeviceFriendlyNames';

interface Identity {
  readonly id: string;
  sensorType: SensorType;
  antManufacturerId: number | null;
  antModelId: number | null;
}

/**
 * Cadence stands before Speed here, unlike in the default ranking of rankOf. So a stored Speed
 * (place 4) gives way to Cadence (place 3), but Cadence never to Speed.
 */
const RANKING = [
  SensorType.Trainer,
  SensorType.Power,
  SensorType.SpeedCadence,
  SensorType.Cadence,
  SensorType.Speed,
  SensorType.HeartRate,
];

/** An ANT+ device tells its manufacturer and model only now and then, so what it has told once is kept for next time. */
export class AntDeviceIdentityCaching implements IDeviceDiscoveryAction {
  constructor(
    private readonly cache = inject(DbContext).cachedDevices,
    private readonly names = inject(DeviceFriendlyNames),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'AntDeviceIdentityCaching'),
  ) {}

  canExecute(device: Device): boolean {
    return device.isAnt;
  }

  async execute(device: Device): Promise<void> {
    const entry = await this.findOrCreate(device);
    if (device.antManufacturerId === null && entry.antManufacturerId !== null) {
      device.antManufacturerIdChanged(entry.antManufacturerId);
      this.log('Set manufacturer ID from cache', device);
    }
    if (device.antModelId === null && entry.antModelId !== null) {
      device.antModelIdChanged(entry.antModelId);
      this.log('Set model ID from cache', device);
    }
    this.log('Monitoring device', device);
    const report = (failure: unknown) => this.logger.log(`The identity of device ${device.id} was not kept:`, failure);
    // The array is new on each run, so a change to any of the three values fires the effect. The
    // immediate first run records what the device has told before this point.
    device.registerDisposer(
      reaction(
        () => [device.antManufacturerId, device.antModelId, device.sensorType],
        () => void this.record(device, entry).catch(report),
        { fireImmediately: true },
      ),
    );
  }

  private async findOrCreate(device: Device): Promise<Identity> {
    const row = await this.cache.get(device.id);
    const entry = {
      id: device.id,
      sensorType: row?.sensorType ?? device.sensorType,
      antManufacturerId: row?.antManufacturerId ?? null,
      antModelId: row?.antModelId ?? null,
    };
    if (row) return entry;
    // A failed save is only logged: the entry still serves this device, and a later change is
    // saved again.
    if (await this.cache.save(entry).catch(() => false)) this.log('Created cache entry for device', device);
    else this.logger.logWithIndexing(`Failed to create cache entry for device ${describe(device)}`);
    return entry;
  }

  /** An id that is cached is never overwritten. */
  private async record(device: Device, entry: Identity): Promise<void> {
    // The entry is changed in place below, so its text is taken first to tell whether anything is
    // new.
    const before = JSON.stringify(entry);
    entry.antManufacturerId ??= device.antManufacturerId;
    entry.antModelId ??= device.antModelId;
    if (rankOf(device.sensorType, RANKING) < rankOf(entry.sensorType, RANKING)) entry.sensorType = device.sensorType;
    if (JSON.stringify(entry) === before) return;

    await this.cache.save({ ...entry });
    // Both ids change in one action, so the reaction runs at most once for them, and that run
    // returns early if the device has told nothing new.
    runInAction(() => {
      if (entry.antManufacturerId) device.antManufacturerIdChanged(entry.antManufacturerId);
      if (entry.antModelId) device.antModelIdChanged(entry.antModelId);
    });
    this.log('Cached ANT device updated', device);
    await this.names.antIdentityUpdated(device);
  }

  private log(event: string, device: Device): void {
    this.logger.logWithoutIndexing(`${event} ${describe(device)}`);
  }
}

/**
 * An id that is null becomes undefined, which JSON.stringify leaves out of the text.
 */
function describe(device: Device): string {
  return JSON.stringify({
    id: device.id,
    name: device.name,
    bluetoothName: device.bluetoothAdvertisingName,
    manufacturerId: device.antManufacturerId ?? undefined,
    modelId: device.antModelId ?? undefined,
    sensorType: device.sensorType,
  });
}
