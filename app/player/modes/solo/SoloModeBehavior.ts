/*
 * Decides whether a ride without a group is streamed, and connects the ride to the network for as
 * long as it lasts. The factory's `init` fetches the setting and keeps it if it names a room;
 * `create` then picks the streaming or the silent network manager, so `init` has to finish first.
 * The behavior passes on device readings, workout name and tick without knowing which of the two
 * it has. A failure to fetch the setting or to start the streaming is logged and does not stop the
 * ride.
 */
import { listOf } from '@app/api/Endpoint';
import { OnlineService } from '@app/api/OnlineService';
import { inject } from '@app/core/container/inject';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { RealtimeType } from '@app/core/system/platformTokens';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { UniqueInstanceId } from '@app/data/services/UniqueInstanceId';
import { MemberService } from '@app/domain/member/MemberService';
import { SettingEndpoint, SettingKey } from '@app/domain/settings/SettingEndpoint';
import { autorun } from 'mobx';
import type { WorkoutPlayerController } from '../../controller/WorkoutPlayerController';
import { ModeBehavior, type ModeBehaviorFactory } from '../ModeBehavior';
import { SoloNetworkManager, StreamingSoloNetworkManager } from './SoloNetworkManager';
import { SoloStreamingPhotonClient, type StreamingServices, type StreamingSettings } from './SoloStreamingPhotonClient';

/** The ride waits for the streaming setting, so a web service that hangs must not hold it up for long. */
const SETTING_TIME_OUT = 3000;

export class SoloModeBehaviorFactory implements ModeBehaviorFactory {
  private streaming: StreamingSettings | null = null;

  constructor(
    private readonly settingEndpoint = new SettingEndpoint(),
    private readonly services: StreamingServices = {
      realtime: inject(RealtimeType),
      members: inject(MemberService),
      online: inject(OnlineService),
      systemInfo: inject(SystemInfoProvider),
      instanceId: inject(UniqueInstanceId),
      logger: inject(ITaggedLoggerType, 'SoloModeBehavior'),
    },
  ) {}

  async init(): Promise<void> {
    if (!this.services.online.isOnline) return;
    const request = new AbortController();
    const timer = setTimeout(() => request.abort(), SETTING_TIME_OUT);
    try {
      const value = listOf(await this.settingEndpoint.get([SettingKey.SoloDataStreaming], request.signal))[0]?.value;
      // An empty list gives undefined here, which counts as no room just as null does.
      this.streaming = namesARoom(value) ? value : null;
    } catch (failure) {
      this.services.logger.log('The streaming setting could not be fetched.', failure);
    } finally {
      // Runs after success and failure alike, so that the timer does not linger and abort a
      // request that is already over.
      clearTimeout(timer);
    }
  }

  create(controller: WorkoutPlayerController): SoloModeBehavior {
    const network = this.streaming
      ? new StreamingSoloNetworkManager(new SoloStreamingPhotonClient(this.services, this.streaming))
      : new SoloNetworkManager();
    return new SoloModeBehavior(controller, network);
  }
}

function namesARoom(value: unknown): value is StreamingSettings {
  return typeof value === 'object' && value !== null && 'room' in value && typeof value.room === 'string';
}

/** The rider is alone. The ride is streamed when the web service names a room for it. */
export class SoloModeBehavior extends ModeBehavior {
  constructor(
    ride: WorkoutPlayerController,
    private readonly network: SoloNetworkManager,
  ) {
    super(ride);
  }

  /**
   * The start is not awaited, so the ride does not depend on the connection. Both autoruns run
   * once right away: the name is set as an actor property before the client connects, whereas the
   * first tick is dropped because the client is not in the room yet.
   */
  override activate(): void {
    const { ride, network, cleanUps } = this;
    network.start().catch((failure: unknown) => ride.logger.log('Streaming could not start.', failure));
    cleanUps.add(() => network.stop());
    cleanUps.add(autorun(() => network.setWorkoutName(ride.workoutName)));
    cleanUps.add(autorun(() => network.setWorkoutTime(ride.tickToDisplay)));
    super.activate();
  }

  override onDeviceStateChanged(): void {
    this.network.setDeviceState(this.ride.deviceState);
  }
}
