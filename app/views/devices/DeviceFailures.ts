import { BannerService } from '@app/components/banners/BannerService';
import { inject } from '@app/core/container/inject';
import { type ITaggedLogger, TaggedLogger } from '@app/core/logging/TaggedLogger';
import { tStr } from '@app/core/translation/tStr';

/** Tells the rider when something that a press on a device screen started has failed. */
export class DeviceFailures {
  static readonly singleton = true;

  constructor(
    private readonly banners = inject(BannerService),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'DeviceScreens'),
  ) {}

  /** Whether the work has succeeded. Never rejects. */
  async watch(work: Promise<unknown>, title = tStr('The change could not be saved.')): Promise<boolean> {
    try {
      await work;
      return true;
    } catch (failure) {
      this.logger.log(title, failure);
      this.banners.error.show(title);
      return false;
    }
  }
}
