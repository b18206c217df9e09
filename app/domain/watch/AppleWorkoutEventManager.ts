/*
 * Decides when the planned workouts are pushed to the watch, and leaves the push itself to
 * `AppleWorkoutService`. The end of the prime synchronisation and an activation can push at once,
 * while saved or deleted rows push after a delay. The row listeners exist only while the last
 * reported permission is `Authorized`. Work that fails is logged and not passed on, so no caller
 * has to handle it.
 */
import { Endpoint } from '@app/api/Endpoint';
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { todayOf } from '@app/core/dates/StoredDay';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { OUTSIDE_WORKOUT_TYPE_ID } from '@app/core/training/workoutIds';
import { type EntitiesSavedEvent, EntityChangeManager, type EntityKey } from '@app/data/changes/EntityChangeManager';
import { DbContext } from '@app/data/context/DbContext';
import { type DbPlannedActivity, plannedActivityTable } from '@app/data/tables/calendarTables';
import { fitnessThresholdTable } from '@app/data/tables/levelTables';
import { reaction, when } from 'mobx';
import moment from 'moment';
import { MemberService } from '../member/MemberService';
import { LoginService } from '../session/LoginService';
import { IMemberSettingServiceType } from '../settings/IMemberSettingService';
import { MemberSettingKey } from '../settings/MemberSettingKey';
import { ISyncServiceType } from '../sync/ISyncService';
import { AppleWorkoutService } from './AppleWorkoutService';
import { WorkoutKitAuthState } from './permissionStates';

/** A burst of changes leads to one push, this many milliseconds after the last. */
export const PUSH_DELAY = 5000;
const DAYS_AHEAD = 7;

/** Keeps the planned outside workouts on the watch current. It lives as long as the application. */
export class AppleWorkoutEventManager {
  static readonly singleton = true;

  private initialized = false;
  /**
   * The state last reported by the listener. A first report of `NotDetermined` equals this start
   * value and is therefore ignored.
   */
  private workoutKitAuthState = WorkoutKitAuthState.NotDetermined;
  /**
   * Kept apart from `workoutKitAuthState`, because it compares one activation with the next. Null
   * until the first activation has read the state.
   */
  private lastAppActivatedAuthState: WorkoutKitAuthState | null = null;
  private pushToWatchTimeout: ReturnType<typeof setTimeout> | undefined;
  private entityListenerRemovers: readonly (() => void)[] = [];

  constructor(
    private readonly watch = inject(AppleWorkoutService),
    private readonly login = inject(LoginService),
    private readonly settings = inject(IMemberSettingServiceType),
    private readonly changes = inject(EntityChangeManager),
    private readonly db = inject(DbContext),
    private readonly sync = inject(ISyncServiceType),
    private readonly bus = inject(MessageBus),
    private readonly members = inject(MemberService),
    private readonly logger = inject(TaggedLogger, 'AppleWorkoutEventManager'),
  ) {}

  init(): void {
    // Where WorkoutKit cannot be used, the flag stays false and nothing is subscribed, so a later
    // call tests again.
    if (this.initialized || !this.watch.canUseWorkoutKit) return;
    this.initialized = true;
    const isPrimed = () => this.sync.isPrimeSyncComplete;
    when(
      () => this.login.isLoggedIn,
      // Reading the permissions stores them for the web service.
      () => this.attempt(Promise.all([this.watch.getWkAuthorizationState(), this.watch.pushNotificationStatus()])),
    );
    when(isPrimed, () => {
      this.attempt(this.watch.startAuthListener());
      this.attempt(this.watch.startWorkoutObserver());
      this.watch.addAuthStateListener((state) => this.authStateUpdated(state));
    });
    // `fireImmediately` covers a prime synchronisation that had ended before `init`. Without it,
    // that launch would get no push from here.
    reaction(isPrimed, (isComplete) => isComplete && this.push(), { fireImmediately: true });
    this.bus.subscribe(MessageTypes.AppActivated, () => {
      // An activation during the prime synchronisation waits for its end. The rider may have
      // signed out by then, which is why `push` tests the sign-in again.
      if (this.login.isLoggedIn) this.attempt(when(isPrimed).then(() => this.onActivated()));
    });
  }

  /**
   * Each call restarts the wait: changes at 0, 2 and 4 seconds give one push at 9 seconds.
   */
  private pushToWatch(): void {
    clearTimeout(this.pushToWatchTimeout);
    this.pushToWatchTimeout = setTimeout(() => this.push(), PUSH_DELAY);
  }

  private push(): void {
    if (this.login.isLoggedIn) this.attempt(this.watch.pushPlannedWorkouts());
  }

  /** Pushes once a day, and when the rider has given the permission in the Watch app meanwhile. */
  private async onActivated(): Promise<void> {
    const lastPush = moment.utc(this.settings.value(MemberSettingKey.WorkoutKitPushDate));
    // Due from exactly 24 hours after the last push: one at 10:00 UTC makes the next due at 10:00
    // UTC the day after.
    const isDue = !lastPush.add(1, 'day').isAfter(utcNow());
    if (isDue) this.push();
    const state = await this.watch.getWkAuthorizationState();
    const before = this.lastAppActivatedAuthState;
    this.lastAppActivatedAuthState = state;
    // The first activation only records the state, as there is nothing to compare it with.
    // `!isDue` prevents a second push right after the daily one.
    if (!isDue && before !== null && before !== state && state === WorkoutKitAuthState.Authorized) this.push();
  }

  private authStateUpdated(state: WorkoutKitAuthState): void {
    if (state === this.workoutKitAuthState) return;
    this.workoutKitAuthState = state;
    // The old listeners go before new ones are added, so one change is never heard twice. In a
    // state other than `Authorized` the list stays empty.
    for (const remove of this.entityListenerRemovers) remove();
    this.entityListenerRemovers = state === WorkoutKitAuthState.Authorized ? this.addEntityChangeListeners() : [];
    this.attempt(this.settings.addOrUpdate(MemberSettingKey.WorkoutKitAuthState, state));
  }

  private addEntityChangeListeners(): (() => void)[] {
    const { changes } = this;
    const pushIf = (concernsWatch: Promise<boolean>) =>
      this.attempt(concernsWatch.then((does) => does && this.pushToWatch()));
    // A deletion brings only ids, so it cannot be tested by date or workout, and only the ledger
    // can tell whether it matters. A saved threshold needs no lookup.
    return [
      changes.addEntitiesSavedListener(plannedActivityTable.tableName, (event) => pushIf(this.concernsWatch(event))),
      changes.addEntitiesDeletedListener(plannedActivityTable.tableName, (ids) => pushIf(this.isAnyOnWatch(ids))),
      changes.addEntitiesSavedListener(
        fitnessThresholdTable.tableName,
        ({ type }) => type === 'mobile' && this.pushToWatch(),
      ),
    ];
  }

  /** A workout that is on the watch counts whatever its new date is, because the watch may have to remove it. */
  private async concernsWatch(event: EntitiesSavedEvent): Promise<boolean> {
    if (event.type !== 'mobile') return false;
    const saved: readonly Partial<DbPlannedActivity>[] = event.entities;
    const today = todayOf(this.members);
    // Moments change in place, hence the clones. Both ends count as whole days: if today is the
    // 10th, the 9th to the 17th are included.
    const [first, last] = [today.clone().subtract(1, 'day'), today.clone().add(DAYS_AHEAD, 'days')];
    // Saved entities can be partial, so those without a workout or a date drop out here. They
    // still count below if the ledger has their id.
    const workoutIds = saved.flatMap(({ date, workoutId }) =>
      workoutId && date?.isBetween(first, last, 'day', '[]') ? [workoutId] : [],
    );
    const outsideWorkout = await this.db.workouts.firstOrDefaultAsync(({ id, type }) =>
      id.isIn(workoutIds).and(type.equals(OUTSIDE_WORKOUT_TYPE_ID)),
    );
    // The ledger is asked only when no outside workout was found in the window.
    return outsideWorkout !== null || this.isAnyOnWatch(saved.flatMap(({ id }) => id ?? []));
  }

  /**
   * One match is enough. Keys are turned into text before they are compared with the ledger's
   * `plannedActivityId`.
   */
  private async isAnyOnWatch(plannedIds: readonly EntityKey[]): Promise<boolean> {
    const item = await this.db.externalWorkoutLedgerItems.firstOrDefaultAsync(({ plannedActivityId }) =>
      plannedActivityId.isIn(plannedIds.map(String)),
    );
    return item !== null;
  }

  /** Nothing is retried: the next change or activation asks again. */
  private attempt(work: Promise<unknown>): void {
    work.catch((failure: unknown) => this.logger.log('The watch was not brought up to date:', failure));
  }
}

/** The planned workouts that belong on the watch, as the web service sees them. */
export class AppleActivitiesEndpoint extends Endpoint {
  readonly path = 'v1/externalworkouts/apple';

  /**
   * Resolves with the client's whole response, not just its data. The items are `unknown`, so a
   * caller has to establish their shape before using them.
   */
  getPlanned(signal?: AbortSignal) {
    return this.client.get<unknown[]>(this.path, { camelCase: true, signal });
  }
}
