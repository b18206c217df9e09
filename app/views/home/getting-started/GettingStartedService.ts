/*
 * Works out whether each first step is open, done or skipped. The service keeps no state for this:
 * stateOf derives it at each call from the member, the settings, the rides, the planned activities
 * and the ride sync. Call load first, as the answers rest on what those services hold. Skipping
 * and finishing write settings, which are also sent to the server by sync.
 */
import { inject } from '@app/core/container/inject';
import { isTestId } from '@app/core/training/workoutIds';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { MemberService } from '@app/domain/member/MemberService';
import { RideSyncService } from '@app/domain/outside-services/RideSyncService';
import { IWorkoutRecordServiceType } from '@app/domain/rides/WorkoutRecordService';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { MemberSettingKeyOf } from '@app/domain/settings/MemberSettings';

const SKIP_SETTINGS = {
  rampTest: MemberSettingKey.GettingStartedSkipRampTest,
  trainingPlan: MemberSettingKey.GettingStartedSkipTrainingPlan,
  rideSync: MemberSettingKey.GettingStartedSkipRideSync,
};

/**
 * A new key above widens this type, but TASKS has to be extended by hand, or the new task is not
 * counted.
 */
export type Task = keyof typeof SKIP_SETTINGS;
export type TaskState = 'open' | 'done' | 'skipped';

export const TASKS: readonly Task[] = ['rampTest', 'trainingPlan', 'rideSync'];

/** Knows which of a new member's first steps are still open. Observable. */
export class GettingStartedService {
  static readonly belongsToRider = true;

  constructor(
    private readonly members = inject(MemberService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly rides = inject(IWorkoutRecordServiceType),
    private readonly plannedActivities = inject(IPlannedActivityServiceType),
    private readonly rideSync = inject(RideSyncService),
    private readonly initialRoute = inject(InitialRouteService),
  ) {}

  async load(): Promise<void> {
    await Promise.all([this.settings.load(), this.rides.load(), this.plannedActivities.load()]);
  }

  /**
   * Skipped tasks leave the count just as done ones do: with one done, one skipped and one open it
   * is 1.
   */
  get tasksRemaining(): number {
    return TASKS.filter((task) => this.stateOf(task) === 'open').length;
  }

  /**
   * Done is asked first, so a task that was skipped and completed later shows as done.
   */
  stateOf(task: Task): TaskState {
    if (this.isDone(task)) return 'done';
    return this.settings.value(SKIP_SETTINGS[task]) ? 'skipped' : 'open';
  }

  skip(task: Task): Promise<void> {
    return this.settings.addOrUpdate(SKIP_SETTINGS[task], true, { sync: true });
  }

  /** Takes the checklist out of the menu, and leads on to the member's usual first screen. */
  async finish(): Promise<void> {
    // The setting is awaited first. If that fails, the promise rejects and the member stays on
    // this screen.
    await this.settings.addOrUpdate(MemberSettingKey.ShowOnboardingNotification, false, { sync: true });
    await this.initialRoute.navigateToInitialRoute();
  }

  /**
   * One source is enough, and none can overrule another. While there is no member, the other
   * sources still count.
   */
  private isDone(task: Task): boolean {
    const member = this.members.current;
    const isSet = (key: MemberSettingKeyOf<boolean>) => this.settings.value(key);
    switch (task) {
      case 'rampTest':
        return (
          !!member?.hasCompletedRampTest ||
          isSet(MemberSettingKey.HasCompletedRampTest) ||
          this.rides.entityList.some(({ workoutId }) => isTestId(workoutId))
        );
      case 'trainingPlan':
        return (
          !!member?.hasPlannedTraining ||
          isSet(MemberSettingKey.HasPlannedTraining) ||
          this.plannedActivities.entityList.length > 0
        );
      // An empty or missing list has no length to count, so the second list decides: none on the
      // member and one in the ride sync gives true.
      case 'rideSync':
        // The Activity Sync screen learns of a new connection before the member is synchronised.
        return !!(member?.connectedProviders?.length || this.rideSync.rideSyncState?.connectedProviders.length);
    }
  }
}
