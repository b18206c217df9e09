import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { DevicePairingRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { devicePairingTable } from '@app/data/tables/deviceTables';
import { observableRow } from '../entities/observableRow';

type Row = RowOf<typeof devicePairingTable>;

/** Whether a device connects by itself for a member, and when the member last connected it. */
export class DevicePairing extends observableRow(devicePairingTable) {}

/** Callers name the member. The rows stay on this device. */
export class DevicePairingService extends DomainService<DevicePairing, Row> {
  static readonly singleton = true;

  constructor(repository = inject(DevicePairingRepository)) {
    super(repository);
  }

  /** Creates the row, without autoconnect, if there is none. */
  getDeviceSetting(memberId: number, deviceId: string): Promise<DevicePairing> {
    return this.findOrAddEntity({ memberId, deviceId });
  }

  async setShouldAutoconnect(memberId: number, deviceId: string, autoconnect: boolean): Promise<void> {
    const changes = { autoconnect, ...(autoconnect && { lastConnected: utcNow() }) };
    // The insert and the update are queued together. One after the other, each would wait for a transaction of the first
    // synchronisation, and a reload during those seconds would lose the pairing.
    const [{ id }] = await Promise.all([
      this.getDeviceSetting(memberId, deviceId),
      this.repository.executeUpdate(changes, { memberId, deviceId }),
    ]);
    this.repository.publishEntitiesSaved([{ id, ...changes }], this._identifier, true);
  }

  createDomainEntity(row: Row): DevicePairing {
    return new DevicePairing(row);
  }
}
