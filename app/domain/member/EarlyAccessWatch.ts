import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { IDbConnectionType } from '@app/data/connection/IDbConnection';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { ServiceData } from '../sync/ServiceData';
import { Roles } from './Roles';

/**
 * The web service sends again, by the new model, what it computes from rides. Everything of other riders is kept. The
 * zones belong to nobody.
 */
const COMPUTED = [
  'DELETE FROM Progression',
  'DELETE FROM CyclingRungmark WHERE memberId = ?1',
  'DELETE FROM CyclingRungmarksHistory WHERE memberId = ?1',
  'DELETE FROM ActivityProgression WHERE memberId = ?1',
];
/** Rides that the web service does not have yet, or that are still being ridden, exist only on this device. */
const RIDES = [
  'DELETE FROM WorkoutRecord WHERE isSynchronized = 1 AND isStable = 1 AND memberId = ?1',
  `DELETE FROM CyclingActivity WHERE id NOT IN (SELECT id FROM WorkoutRecord)
     AND id NOT IN (SELECT id FROM Activity WHERE memberId <> ?1)`,
];

/** Empties what was computed for a member whose fitness levels follow another model from now on. */
export class EarlyAccessWatch {
  static readonly belongsToRider = true;

  private isHeld: boolean | null = null;

  constructor(
    private readonly connection = inject(IDbConnectionType),
    private readonly messageBus = inject(MessageBus),
    private readonly settings = inject.lazy(IMemberSettingServiceType),
    private readonly serviceData = inject(ServiceData),
    private readonly memberId = inject(ICredentialServiceType).memberId,
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'MemberService'),
  ) {}

  /** The first call after a sign-in only notes the role. Later calls empty the tables if it has changed. */
  async follow(roles: readonly string[]): Promise<void> {
    const wasHeld = this.isHeld;
    this.isHeld = roles.includes(Roles.RidegradesV2EarlyAccess);
    if (wasHeld !== null && wasHeld !== this.isHeld) await this.reset();
  }

  private async reset(): Promise<void> {
    const { memberId } = this;
    if (memberId === null) return;
    try {
      // After a loss of data, the web service gets the rides from here.
      const hasLostRides = (await this.serviceData.owedTables(memberId)).includes('WorkoutRecord');
      const deletions = hasLostRides ? COMPUTED : [...COMPUTED, ...RIDES];
      await this.settings().addOrUpdate(MemberSettingKey.OndeckRefreshCache, { mobile: true, desktop: true });
      await this.connection.transaction((transaction) =>
        Promise.all(deletions.map((sql) => transaction.executeStatement(sql, sql.includes('?1') ? [memberId] : []))),
      );
      await this.messageBus.publish({ type: MessageTypes.SyncExecuteRidegradesRole });
    } catch (failure) {
      const text = 'There was a problem clearing Progression-related data on RidegradesV2EarlyAccess role change:';
      this.logger.logWithIndexing(text, failure);
    }
  }
}
