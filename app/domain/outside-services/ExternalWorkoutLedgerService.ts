/*
 * Keeps a copy of the recent ledger rows in memory, so that screens can ask at once whether a
 * workout is on the watch. Messages from the native side trigger a load, which replaces the whole
 * list. Three lookup maps are computed from that list, and the check for a single workout reads
 * two of them. Signing out empties the list, and the maps with it.
 */
import { inject } from '@app/core/container/inject';
import { utcNow } from '@app/core/dates/DateTime';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ApplePlatformType } from '@app/core/system/platformTokens';
import { DbContext } from '@app/data/context/DbContext';
import type { ExternalWorkoutLedgerItem } from '@app/data/entities/plainEntities';
import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import { emptyAtSignOut } from '../session/MemberCache';

type Index = ReadonlyMap<string, ExternalWorkoutLedgerItem>;

/** The planned workouts that were sent to the watch. Only iOS has a watch integration; elsewhere this stays empty. */
export class ExternalWorkoutLedgerService {
  static readonly singleton = true;

  /**
   * Assign a new array instead of changing this one: only the reference is observed, so a change
   * in place would leave the maps stale.
   */
  items: readonly ExternalWorkoutLedgerItem[] = [];

  constructor(
    private readonly hasWatch = inject(ApplePlatformType) !== null,
    private readonly db = inject(DbContext),
    bus = inject(MessageBus),
  ) {
    makeObservable(this, {
      items: observableRef,
      idMap: computed,
      plannedActivityIdMap: computed,
      recurrenceIdMap: computed,
    });
    emptyAtSignOut({ unloadService: () => runInAction(() => (this.items = [])) });
    // Nothing is loaded on construction; the list stays empty until one of these messages arrives
    // or a caller loads it.
    bus.subscribe(MessageTypes.NativeExternalWorkoutsUpdated, () => this.load());
    bus.subscribe(MessageTypes.NativeDummyEvent, () => this.load());
  }

  get idMap(): Index {
    return this.indexBy('id');
  }

  get plannedActivityIdMap(): Index {
    return this.indexBy('plannedActivityId');
  }

  get recurrenceIdMap(): Index {
    return this.indexBy('calendarRecurrenceId');
  }

  /** Only outside workouts go to the watch, singly or as a series. */
  isOnWatch({ id, isOutside, recurrenceId }: Pick<PlannedActivity, 'id' | 'isOutside' | 'recurrenceId'>): boolean {
    // An occurrence of a series may have an id that the ledger lacks, so its series is looked up
    // as well.
    return isOutside && (this.plannedActivityIdMap.has(id) || this.recurrenceIdMap.has(recurrenceId ?? ''));
  }

  /** Replaces the items by the rows from a day ago on. */
  async load(): Promise<void> {
    if (!this.hasWatch) return;
    // The limit is fixed at loading time. A row that grows older than a day afterwards stays until
    // the next load.
    const since = utcNow().subtract(1, 'day');
    const items = await this.db.externalWorkoutLedgerItems.where(({ date }) => date.isAfter(since)).toArrayAsync();
    runInAction(() => (this.items = items));
  }

  private indexBy(column: 'id' | 'plannedActivityId' | 'calendarRecurrenceId'): Index {
    // Items without a value in the column are left out. If several share one, as rows of the same
    // series may, the last in the list is kept, so a map can be smaller than the list.
    return new Map(this.items.flatMap((item) => (item[column] ? [[item[column], item]] : [])));
  }
}
