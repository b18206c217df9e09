import { inject } from '@app/core/container/inject';
import type { DbWorkoutRecord } from '@app/data/tables/activityTables';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { IClassificationDomainServiceType } from '@app/domain/surveys/rideOutcomes';
import { runInAction } from 'mobx';

/** What became of the part of a ride that was ridden before the ride was resumed. */
export class EarlierPart {
  static readonly singleton = true;

  constructor(
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly classifications = inject(IClassificationDomainServiceType),
  ) {}

  /** False for a ride that broke off before its rider could save it, and that they have resumed since. */
  isSaved(rideId: string): boolean {
    return this.settings.value(MemberSettingKey.UnsavedRideId) !== rideId;
  }

  /** To be told of each ride that has broken off, before its figures are stored: a ride that was saved has some. */
  async onBrokenOff({ id, activeDuration }: DbWorkoutRecord): Promise<void> {
    if (!activeDuration) await this.settings.addOrUpdate(MemberSettingKey.UnsavedRideId, id);
  }

  /** A rider who leaves a resumed ride as it is has accepted it. From then on, discarding no longer deletes it. */
  async onAccepted(rideId: string): Promise<void> {
    if (!this.isSaved(rideId)) await this.settings.addOrUpdate(MemberSettingKey.UnsavedRideId, null);
  }

  /** The whole ride is about to be saved, and must not count as cut short because its first part was. */
  async onWholeSaved(rideId: string): Promise<void> {
    await this.onAccepted(rideId);
    const classification = await this.classifications.getClassification(rideId);
    if (!classification?.isCutShort) return;
    runInAction(() => (classification.isCutShort = false));
    await this.classifications.addOrUpdateEntity(classification);
  }
}
