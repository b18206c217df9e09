/*
 * Publishes facts about the device and system as tracked actions on the message bus. Two triggers
 * lead to the same set of facts: a change of the member's id, watched from construction on, and a
 * loaded ride, heard once init has run. The facts are read afresh each time and go out one by one,
 * so one that is missing or fails leaves the others intact.
 */
import { browserDeviceInfo } from '@platform/device-info/browserDeviceInfo';
import type { DeviceInfo } from '@platform/device-info/DeviceInfo';
import { reaction } from 'mobx';
import { inject } from '../container/inject';
import { type ITaggedLogger, TaggedLogger } from '../logging/TaggedLogger';
import { MessageBus } from '../messages/MessageBus';
import { MessageTypes } from '../messages/MessageTypes';
import { trackedAction } from '../messages/trackedAction';
import { ISignedInMemberType } from '../session/ISignedInMember';
import { SystemInfoProvider } from '../system/SystemInfoProvider';

/** Records what the application runs on, after each sign-in and with each ride. */
export class ClientDeviceInfoTracking {
  static readonly singleton = true;

  constructor(
    private readonly messageBus = inject(MessageBus),
    private readonly systemInfo = inject(SystemInfoProvider),
    member = inject(ISignedInMemberType),
    private readonly logger: ITaggedLogger = inject(TaggedLogger, 'ClientDeviceInfoTracking'),
    private readonly device: DeviceInfo = browserDeviceInfo,
  ) {
    // The reaction does not fire for the id it finds at construction, only when the id changes
    // later. Other changes to the member, such as a new locale, leave it quiet.
    reaction(
      () => member.current?.id,
      (memberId) => {
        if (memberId !== undefined) this.logClientDeviceInfo();
      },
    );
  }

  init(): void {
    this.messageBus.subscribe(MessageTypes.RideIsLoaded, ({ workoutRecordId }) => {
      // A message without a workout record is passed over.
      if (workoutRecordId) this.logClientDeviceInfo();
    });
  }

  logClientDeviceInfo(): void {
    // An empty locale becomes null, which is then left out.
    this.record('ClientDeviceLanguage', () => this.systemInfo.systemLocale || null);
    this.record('ClientDeviceScreenDimensions', () => this.describeScreen());
    this.record('ClientDeviceModel', () => this.device.model);
    this.record('ClientDeviceIdiom', () => this.systemInfo.deviceIdiom);
    this.record('ClientDeviceManufacturer', () => this.device.manufacturer);
  }

  /** The larger side first, however the device is held. */
  private describeScreen(): string {
    const { width, height } = this.device.screenSize();
    const sides = [Math.round(width), Math.round(height)];
    // A screen of 799.6 by 1279.5 is rounded to 800 and 1280 and gives 1280x800.
    return `${Math.max(...sides)}x${Math.min(...sides)}`;
  }

  /**
   * Takes a function instead of a value, so that a getter that throws does so inside this try
   * block.
   */
  private record(action: string, read: () => string | null | undefined): void {
    try {
      const value = read();
      if (value === null || value === undefined) return;
      void this.messageBus.publish(trackedAction(action, value));
    } catch (failure) {
      this.logger.logWithIndexing('Failed to retrieve client device info due to exception: ', failure);
    }
  }
}
