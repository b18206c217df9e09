import { inject } from '@app/core/container/inject';
import { DeviceNamePriority } from '@app/core/enumerations';
import { DbContext } from '@app/data/context/DbContext';
import { MemberService } from '@app/domain/member/MemberService';
import { OneAtATime } from '@platform/scheduling/OneAtATime';

/** What is stored of a device's name. `name` is shown, `deviceName` is the last reported name that was accepted. */
export interface DeviceName {
  name: string;
  userSpecifiedName: string | null;
  deviceName: string;
  priority: DeviceNamePriority;
}

/** Keeps one name for each device of the signed-in member. */
export class DeviceNameService {
  static readonly singleton = true;

  /** Requests run one at a time: two devices of one model are often found together, and need different names. */
  private readonly requests = new OneAtATime();

  constructor(
    private readonly dbSet = inject(DbContext).deviceNames,
    private readonly members = inject(MemberService),
  ) {}

  get isEnabled(): boolean {
    return this.members.member !== null;
  }

  find(deviceId: string) {
    return this.dbSet.firstOrDefaultAsync((row) => row.deviceId.equals(deviceId));
  }

  /** A reported name replaces a stored one of the same or a lower priority, but never the name that the rider chose. */
  get(deviceId: string, reportedName: string, priority: DeviceNamePriority): Promise<DeviceName> {
    return this.change(deviceId, async (row) => {
      if (row && (reportedName === row.deviceName || reportedName === row.name || row.priority > priority)) return row;
      const userSpecifiedName = row?.userSpecifiedName ?? null;
      const name = userSpecifiedName || (await this.getUniqueFormOfReportedName(deviceId, reportedName));
      return { name, userSpecifiedName, deviceName: reportedName, priority };
    });
  }

  /** A blank name brings the reported one back. */
  setUserSpecifiedName(deviceId: string, typedName: string, originalName: string): Promise<DeviceName> {
    const chosen = typedName.trim();
    return this.change(deviceId, async (row) => {
      if (chosen && chosen === row?.name) return row;
      const { deviceName, priority } = row ?? { deviceName: originalName, priority: DeviceNamePriority.Original };
      return { name: chosen || deviceName, userSpecifiedName: chosen || null, deviceName, priority };
    });
  }

  async getUniqueFormOfReportedName(deviceId: string, reportedName: string): Promise<string> {
    const others = await this.dbSet.where((row) => row.deviceId.differsFrom(deviceId)).toArrayAsync();
    const taken = new Set(others.map(({ name }) => name));
    let candidate = reportedName;
    for (let counter = 2; taken.has(candidate); counter++) candidate = `${reportedName} #${counter}`;
    return candidate;
  }

  /** Stores what `decide` gives, unless it gives the stored row itself. */
  private change(deviceId: string, decide: (row: DeviceName | null) => Promise<DeviceName>): Promise<DeviceName> {
    return this.requests.run(async () => {
      const memberId = this.members.loggedInMember.id;
      const row = await this.find(deviceId);
      const decided = await decide(row);
      if (decided !== row) await this.dbSet.save({ id: row?.id, memberId, deviceId, ...decided });
      return decided;
    });
  }
}
