/*
 * Puts the workout player into a test without rendering it, and records what it asks of its
 * surroundings. `visitPlayer` binds the recording platform and prompts, spies on navigation and
 * announcements, and builds a `PlayerVisit` last, so that whatever the visit resolves from the
 * container is already replaced. `openPlayer` goes through it, awaits `init` and adds `rideTo`,
 * which lets time pass up to a chosen tick. The platform instance handed back is the one bound in
 * the container, so a test reads its fields to see what the ride did.
 */
import { QueuedAnnouncer } from '@app/components/accessibility/QueuedAnnouncer';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES, type WorkoutPlayerParams } from '@app/navigation/routes';
import { RidePlatform } from '@app/views/workout-player/background/RidePlatform';
import { PlayerVisit, SLOTS_OF_A_RIDE } from '@app/views/workout-player/model/PlayerVisit';
import type { AppStateName } from '@platform/app-state/browserAppState';
import type { NotificationContent } from '@platform/notification/ongoingNotification';
import type { Note } from '@platform/sound/tones';
import { onTestFinished, vi } from 'vitest';
import { pass } from './controlledRides';
import { TEST_WORKOUT_ID } from './rides';
import { recordPrompts } from './scriptedPrompts';
import type { TestDevice } from './testDevice';

// Tests of the player check which panels it opens, and do not need the panels themselves.
for (const slot of SLOTS_OF_A_RIDE) slot.bindTo(async () => () => null);

/** Records what a ride asks of the machine. */
export class ScriptedRidePlatform implements RidePlatform {
  readonly manufacturer = 'Test';
  /** What is switched on at present. */
  readonly held = new Set<'screen' | 'hidden page' | 'closing' | 'notification'>();
  readonly sounds: (readonly Note[])[] = [];
  notification: NotificationContent | null = null;
  /**
   * Does nothing until a notification has been started, then becomes the callback that was passed
   * along. A test calls it to press a button.
   */
  pressNotification: (pressId: string) => void = () => {};
  changeAppState: (state: AppStateName) => void = () => {};

  /**
   * Keeps one listener, the latest, which `changeAppState` then calls. `current` stays "active"
   * whatever state a test announces.
   */
  readonly appState: RidePlatform['appState'] = {
    current: 'active',
    onChange: (listener) => {
      this.changeAppState = listener;
      return () => {};
    },
  };
  readonly idleTimer = {
    disable: async () => void this.held.add('screen'),
    enable: async () => void this.held.delete('screen'),
  };
  readonly tones: RidePlatform['tones'] = {
    play: (notes) => void this.sounds.push(notes),
    pause() {},
    resume() {},
    release() {},
  };
  /**
   * Makes a fresh rejection for each call. A single promise rejected at construction would count
   * as unhandled in tests that never read the battery.
   */
  readonly readPowerState = () => Promise.reject(new Error('There is no battery'));
  readonly is24HourTimeFormat = async () => true;
  readonly askBeforeClosing = () => this.hold('closing');
  readonly stayAwakeWhileHidden = () => this.hold('hidden page');
  /**
   * `hold` runs while the result is being built, so "notification" is held from the start, before
   * any `show`. Stopping releases it but leaves the last content readable in `notification`.
   */
  readonly startOngoingNotification: RidePlatform['startOngoingNotification'] = (_, onPress) => {
    this.pressNotification = onPress;
    return { show: (content) => void (this.notification = content), stop: this.hold('notification') };
  };

  /**
   * Marks something as switched on and returns the function that switches it off. `held` is a set
   * and does not count: after two calls for the same thing, one release clears it.
   */
  private hold(what: 'hidden page' | 'closing' | 'notification'): () => void {
    this.held.add(what);
    return () => void this.held.delete(what);
  }
}

/** Arrives at the player's route without rendering it, and leaves when the test ends. Nothing is loaded yet. */
export function visitPlayer({ container }: TestDevice) {
  const platform = new ScriptedRidePlatform();
  container.bind(RidePlatform).toConstant(platform);
  const navigation = container.get(NavigationService);
  navigation.setRoutes([ROUTES.WORKOUT_PLAYER], 0);
  // A spy without a replacement calls through, so navigation still takes place while the calls are
  // recorded.
  const wentTo = vi.spyOn(navigation, 'navigateToRootRoute');
  const announced = vi.spyOn(container.get(QueuedAnnouncer), 'announce');
  const prompts = recordPrompts(container);
  const visit = container.build(PlayerVisit);
  // Registers with the running test, so this function has to be called from inside one. The visit
  // is disposed of after a failure, too.
  onTestFinished(() => visit.dispose());
  return { visit, platform, prompts, wentTo, announced };
}

/** Loads a ride into the player's view model. */
export async function openPlayer(device: TestDevice, params: WorkoutPlayerParams = { id: TEST_WORKOUT_ID }) {
  const screen = visitPlayer(device);
  await screen.visit.init(params);
  const viewModel = screen.visit.viewModel!;
  const ride = viewModel.controller;

  /** Plays from the tick that is shown until this one has just been played. */
  async function rideTo(tick: number): Promise<void> {
    // Starts only a ride that is waiting, so a test can call `rideTo` several times with rising
    // ticks.
    if (ride.isWaitingToPlay) ride.play(true);
    // Compares for equality, so a tick that has already gone by is never met, and the loop ends in
    // the error after 10,000 turns.
    for (let left = 10_000; ride.lastPlayedTick !== tick; left--) {
      if (left === 0) throw new Error(`The ride stands at ${ride.lastPlayedTick}, ${ride.stage}, short of ${tick}`);
      await pass(0.5);
    }
  }
  return { ...screen, viewModel, ride, rideTo };
}
