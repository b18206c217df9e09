/*
 * Gathers the app-wide services that a ride on screen uses into one object. PlayerVisit has the
 * container build it and hands it to the view model, whose parts reach the services through that.
 * Besides holding them it answers whether the web service can be used at present, and it takes
 * care of promises that no caller waits for.
 */
import { OnlineService } from '@app/api/OnlineService';
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { QueuedAnnouncer } from '@app/components/accessibility/QueuedAnnouncer';
import { BannerService } from '@app/components/banners/BannerService';
import { BottomSheetService } from '@app/components/bottom-sheet/BottomSheetService';
import { ModalService } from '@app/components/modal/ModalService';
import { PickerService } from '@app/components/picker/PickerService';
import { UIStore } from '@app/components/screen-info/UIStore';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { ContainerType } from '@app/core/container/Container';
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import { ActionTracker } from '@app/core/tracking/ActionTracker';
import { DeviceDiscoveryModel } from '@app/devices/discovery/DeviceDiscoveryModel';
import { MemberService } from '@app/domain/member/MemberService';
import { RidesUnderWay } from '@app/domain/rides/RidesUnderWay';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { MobileCredentialService } from '@app/domain/session/MobileCredentialService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MobileSurveyViewModel } from '@app/domain/surveys/MobileSurveyViewModel';
import { ISyncServiceType } from '@app/domain/sync/ISyncService';
import { IWorkoutServiceType } from '@app/domain/workouts/WorkoutService';
import { NavigationService } from '@app/navigation/NavigationService';
import { RidePlatform } from '../background/RidePlatform';

/** The collaborators that the parts of the player's view model share. */
export class PlayerServices {
  /**
   * Each default is evaluated when its argument is left out, so building without arguments
   * resolves the whole list, in this order, before the object exists. The survey's view model is
   * the exception among them: it is built by the container, as this class is, and not injected.
   */
  constructor(
    readonly ui = inject(UIStore),
    readonly navigation = inject(NavigationService),
    readonly modals = inject(ModalService),
    readonly sheets = inject(BottomSheetService),
    readonly pickers = inject(PickerService),
    readonly panels = inject(SidePanelService),
    readonly banners = inject(BannerService),
    readonly accessibility = inject(AccessibilityService),
    readonly announcer = inject(QueuedAnnouncer),
    readonly members = inject(MemberService),
    readonly settings = inject(IMemberSettingServiceType),
    readonly workouts = inject(IWorkoutServiceType),
    readonly rides = inject(IWorkoutRecordServiceType),
    readonly devices = inject(DeviceDiscoveryModel),
    readonly online = inject(OnlineService),
    readonly credentials = inject(MobileCredentialService),
    readonly ridesUnderWay = inject(RidesUnderWay),
    readonly sync = inject(ISyncServiceType),
    readonly survey = inject(ContainerType).build(MobileSurveyViewModel),
    readonly messageBus = inject(MessageBus),
    readonly tracker = inject(ActionTracker),
    readonly timers = inject(TimerFactoryType),
    readonly platform = inject(RidePlatform),
    readonly logger = inject(ITaggedLoggerType, 'WorkoutPlayerViewModel'),
  ) {}

  /** Offline, and after the password was changed elsewhere, nothing of a ride can be sent or asked for. */
  get isServiceOpen(): boolean {
    // Both conditions are read on each access, so the answer can change in the middle of a ride. A
    // caller should ask right before it sends something and not keep the result.
    return this.online.isOnline && !this.credentials.isRefused;
  }

  /** For work that nobody awaits, and whose failure must not reach the ride. */
  logFailureOf(work: Promise<unknown>, message: string): void {
    // Returns at once and gives the caller no sign of a failure. Without the handler a rejection
    // would surface as an unhandled one. An error thrown before the promise exists is not caught
    // here.
    work.catch((failure: unknown) => this.logger.logWithIndexing(message, failure));
  }
}
