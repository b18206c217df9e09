import { inject } from '@app/core/container/inject';
import type { Identifier } from '@app/core/container/Token';
import { LoggerFactory } from '@app/core/logging/LoggerFactory';
import { MessageBus } from '@app/core/messages/MessageBus';
import { GetNow } from '@app/core/system/platformTokens';
import { DeviceDiscoveryModel } from '@app/devices/discovery/DeviceDiscoveryModel';
import { TrainerModeConfigurationSession } from '@app/devices/trainer/TrainerModeConfigurationSession';
import { InAppReviewService } from '@app/domain/reviews/InAppReviewService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { NEVER, type Observable } from 'rxjs';
import { GroupModeBehaviorFactory } from '../modes/group/GroupModeBehavior';
import type { ModeBehaviorFactory } from '../modes/ModeBehavior';
import { SoloModeBehaviorFactory } from '../modes/solo/SoloModeBehavior';
import { IRideBottomSheetServiceType, IRideModalServiceType } from '../prompts/promptServices';
import { MemberServiceWrapper } from './MemberServiceWrapper';

export const IReviewServiceType: Identifier<Pick<InAppReviewService, 'report'>> = InAppReviewService;

/** Lets a ride hold up the closing of the application's window until the rider has saved or discarded it. */
export interface AppCloseStore {
  readonly closeEvents$: Observable<void>;
  setCloseBlocked(isBlocked: boolean): void;
  handleClose(): void;
}

/** A phone closes an application without asking it. The ride is then repaired at the next start. */
export class AppCloseStoreStub implements AppCloseStore {
  readonly closeEvents$ = NEVER;

  setCloseBlocked(): void {}

  handleClose(): void {}
}

/** The collaborators of one ride's controller. The container builds them anew for each ride. */
export class ControllerServices {
  constructor(
    readonly messageBus = inject(MessageBus),
    readonly loggerFactory = inject(LoggerFactory),
    readonly getNow = inject(GetNow),
    readonly member = inject(MemberServiceWrapper),
    readonly memberSettingService = inject(IMemberSettingServiceType),
    readonly deviceDiscoveryModel = inject(DeviceDiscoveryModel),
    readonly trainerModeConfigurationSession = inject(TrainerModeConfigurationSession),
    readonly modalService = inject(IRideModalServiceType),
    readonly bottomSheetService = inject(IRideBottomSheetServiceType),
    readonly reviewService = inject(IReviewServiceType),
    readonly context: AppCloseStore = new AppCloseStoreStub(),
    readonly behaviorFactories: readonly ModeBehaviorFactory[] = [
      new GroupModeBehaviorFactory(),
      new SoloModeBehaviorFactory(),
    ],
  ) {}

  /** Has to finish before the controller is made. */
  async init(): Promise<void> {
    await Promise.all(this.behaviorFactories.map((factory) => factory.init()));
  }
}
