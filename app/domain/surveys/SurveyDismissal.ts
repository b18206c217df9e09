import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { ISyncServiceType } from '../sync/ISyncService';

/** Notes the ride whose survey was skipped, so that the web service does not report it as missed. */
export class SurveyDismissal {
  static readonly singleton = true;

  constructor(
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly sync = inject(ISyncServiceType),
    private readonly logger = inject(ITaggedLoggerType, 'SurveyDismissal'),
  ) {}

  /** The device knows this before the web service does. */
  isDismissed(rideId: string): boolean {
    return this.settings.value(MemberSettingKey.DismissSurvey) === rideId;
  }

  async dismiss(rideId: string): Promise<void> {
    await this.settings.addOrUpdate(MemberSettingKey.DismissSurvey, rideId, { sync: false });
    this.sync
      .syncMemberSetting(MemberSettingKey.DismissSurvey, true)
      .catch((failure: unknown) => this.logger.log('The skipped survey was not reported:', failure));
  }
}
