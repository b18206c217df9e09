import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { DevicePairingRepository } from '@app/data/repositories/plainRepositories';
import { DomainService } from '@app/data/services/DomainService';
import type { RowOf } from '@app/data/tables/DatabaseTable';
import { devicePairingTable } from '@app/data/tables/deviceTables';
import { browserNotes, type Notes } from '@platform/notes/browserNotes';
import { observableRow } from '../entities/observableRow';

type Row = RowOf<typeof devicePairingTable>;

const noteKey = (memberId: number, deviceId: string) => `pairing ${memberId} ${deviceId}`;

/** Whether a device connects by itself for a member, and when the member last connected it. */
export class DevicePairing extends observableRow(devicePairingTable) {}

/** Callers name the member. The rows stay on this device. */
export class DevicePairingService extends DomainService<DevicePairing, Row> {
  static readonly singleton = true;

  constructor(
    repository = inject(DevicePairingRepository),
    private readonly notes: Notes = browserNotes,
  ) {
    super(repository);
  }

  /** Creates the row, without autoconnect, if there is none. */
  async getDeviceSetting(memberId: number, deviceId: string): Promise<DevicePairing> {
    const unwritten = this.notes.get(noteKey(memberId, deviceId));
    if (unwritten) await this.setShouldAutoconnect(memberId, deviceId, unwritten === 'true');
    return this.findOrAddEntity({ memberId, deviceId });
  }

  async setShouldAutoconnect(memberId: number, deviceId: string, autoconnect: boolean): Promise<void> {
    // The write may have to wait for the first synchronisation. If the page is reloaded meanwhile, the note remains.
    const [key, note] = [noteKey(memberId, deviceId), String(autoconnect)];
    this.notes.set(key, note);
    const changes = { autoconnect, ...(autoconnect && { lastConnected: utcNow() }) };
    // The insert and the update are queued together, so that no later read comes between them.
    const [{ id }] = await Promise.all([
      this.findOrAddEntity({ memberId, deviceId }),
      this.repository.executeUpdate(changes, { memberId, deviceId }),
    ]);
    if (this.notes.get(key) === note) this.notes.delete(key);
    this.repository.publishEntitiesSaved([{ id, ...changes }], this._identifier, true);
  }

  createDomainEntity(row: Row): DevicePairing {
    return new DevicePairing(row);
  }
}
