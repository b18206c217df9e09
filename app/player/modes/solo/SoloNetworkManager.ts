/*
 * Gives a solo ride one set of calls for its network, in a form that does nothing and in one that
 * streams. The streaming form turns readings and ticks into events with short keys and the workout
 * name into an actor property, and leaves it to the client whether an event can be sent.
 */
import type { PlayerDeviceState } from '../../PlayerDeviceState';
import type { SoloStreamingPhotonClient } from './SoloStreamingPhotonClient';

export enum SoloEventCode {
  Device = 99,
  WorkoutTime = 100,
}

/** For a ride that is not streamed. It does nothing. */
export class SoloNetworkManager {
  async start(): Promise<void> {}

  stop(): void {}

  setDeviceState(_state: PlayerDeviceState): void {}

  setWorkoutName(_name: string | null): void {}

  setWorkoutTime(_tick: number | null): void {}
}

/**
 * `implements` takes over just the shape of the class, so a method added there has to be written
 * here too and cannot silently stay empty.
 */
export class StreamingSoloNetworkManager implements SoloNetworkManager {
  constructor(private readonly client: SoloStreamingPhotonClient) {}

  start(): Promise<void> {
    return this.client.start();
  }

  stop(): void {
    this.client.stop();
  }

  setDeviceState({ cadence, heartRate, instantaneousPower, speed, smoothedPower }: PlayerDeviceState): void {
    this.client.send(SoloEventCode.Device, {
      c: cadence,
      h: heartRate,
      iP: instantaneousPower,
      s: speed,
      sP: smoothedPower,
    });
  }

  setWorkoutName(name: string | null): void {
    this.client.setActorProperty('workoutName', name);
  }

  setWorkoutTime(tick: number | null): void {
    this.client.send(SoloEventCode.WorkoutTime, { t: tick });
  }
}
