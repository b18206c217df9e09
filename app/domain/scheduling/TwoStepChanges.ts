import { HttpClient } from '@app/api/HttpClient';
import { repeatIfUnanswered } from '@app/api/lostAnswers';
import { inject } from '@app/core/container/inject';
import { logFailure } from '@app/core/logging/failures';
import { ITaggedLoggerType } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { GlobalSettingKeys } from '@app/data/repositories/GlobalSettingKeys';
import { GlobalSettingRepository } from '@app/data/repositories/GlobalSettingRepository';
import { CalendarRecurrenceRepository, PlannedActivityRepository } from '@app/data/repositories/plainRepositories';
import { OneAtATime } from '@platform/scheduling/OneAtATime';
import { reaction } from 'mobx';
import { PlannedActivityEndpoint } from '../calendar/calendarEndpoints';
import { parseInstant } from '../entities/modelFields';
import type { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarRecurrenceEndpoint } from './CalendarRecurrenceEndpoint';

interface Shortening {
  readonly seriesId: string;
  readonly excludedIndices: readonly number[];
  readonly endDate: string | null;
}

/** `isDone` tells whether the activity was done already when it was sent. */
export type Created = { readonly activityId: string; readonly isDone?: boolean } | { readonly seriesId: string };

interface Change {
  readonly creates: Created;
  readonly removes: { readonly activityId: string } | Shortening;
}

const KEY = GlobalSettingKeys.UnfinishedCalendarChanges;

/**
 * Runs the changes that take two requests: one creates an entry, the next removes what it replaces. In that order
 * nothing is lost, but a failure between the two leaves both entries. So each change is written down before it
 * begins, and one that did not finish is taken back: at once, or as soon as the web service allows it.
 */
export class TwoStepChanges {
  static readonly singleton = true;

  /** A change that is under way must not be mistaken for an unfinished one. */
  private readonly turns = new OneAtATime();

  constructor(
    private readonly credentials = inject(ICredentialServiceType),
    private readonly settings = inject(GlobalSettingRepository),
    private readonly activities = inject(PlannedActivityRepository),
    private readonly recurrences = inject(CalendarRecurrenceRepository),
    private readonly activityEndpoint = inject(PlannedActivityEndpoint),
    private readonly recurrenceEndpoint = inject(CalendarRecurrenceEndpoint),
    private readonly client = inject(HttpClient),
    private readonly bus = inject(MessageBus),
    private readonly logger = inject(ITaggedLoggerType, 'TwoStepChanges'),
  ) {
    reaction(
      () => client.online.isOnline,
      (isOnline) => isOnline && void this.takeBackUnfinished(),
    );
  }

  static shortening({ id, excludedIndices, endDate }: CalendarRecurrence): Shortening {
    return { seriesId: id, excludedIndices, endDate: endDate?.toISOString() ?? null };
  }

  run<Created, Removed>(
    change: Change,
    create: () => Promise<Created>,
    remove: () => Promise<Removed>,
  ): Promise<[Created, Removed]> {
    return this.turns.run(async () => {
      const { memberId } = this.credentials;
      if (memberId === null) throw new Error('Member does not exist');
      const earlier = await this.settle(memberId);
      await this.settings.setList(memberId, KEY, [...earlier, change]);
      try {
        const answers: [Created, Removed] = [
          await repeatIfUnanswered(this.bus, this.client, create),
          await repeatIfUnanswered(this.bus, this.client, remove),
        ];
        await this.settings.setList(memberId, KEY, earlier);
        return answers;
      } catch (failure) {
        await this.settle(memberId);
        throw failure;
      }
    });
  }

  /** Never rejects. What cannot be taken back now stays written down. */
  async takeBackUnfinished(): Promise<void> {
    const { memberId } = this.credentials;
    if (memberId === null) return;
    await this.turns
      .run(() => this.settle(memberId))
      .catch((failure: unknown) => logFailure('An unfinished change was not taken back', failure));
  }

  /**
   * Removes the entry if there is one, here too, since a synchronisation may have brought it. Gives false for an activity
   * that stays, because the rider has found it on another device and trained by it.
   */
  async takeBack(created: Created, memberId: number): Promise<boolean> {
    if ('activityId' in created) {
      const { activityId, isDone } = created;
      const latest = isDone ? undefined : await this.activityEndpoint.getLatest(activityId);
      if (latest?.WorkoutRecordId || latest?.IsManualComplete) return false;
      await this.activityEndpoint.delete(activityId, memberId);
      await this.activities.deleteByIdBatch([activityId]);
      return true;
    }
    const series = await this.recurrenceEndpoint.find(created.seriesId);
    if (!series) return true;
    await this.recurrenceEndpoint.save(series.endingBefore(series.startDate));
    await this.recurrences.deleteByIdBatch([series.id]);
    return true;
  }

  /** Gives the changes that are still unfinished. */
  private async settle(memberId: number): Promise<Change[]> {
    const changes = await this.settings.getList<Change>(memberId, KEY);
    if (changes.length === 0 || !this.client.online.isOnline || memberId !== this.credentials.memberId) return changes;
    const unfinished: Change[] = [];
    for (const change of changes) {
      try {
        // The removal may have arrived although its answer did not. The new entry is then the only one.
        if (await this.hasArrived(change.removes)) continue;
        if (!(await this.takeBack(change.creates, memberId))) await this.remove(change.removes);
      } catch (failure) {
        this.logger.log('An unfinished change could not be taken back yet:', String(failure));
        unfinished.push(change);
      }
    }
    await this.settings.setList(memberId, KEY, unfinished);
    return unfinished;
  }

  /** Takes the days of a single activity out of their series. The next synchronisation brings the result. */
  private async remove(removal: Change['removes']): Promise<void> {
    const model = 'seriesId' in removal && (await this.recurrenceEndpoint.getLatest(removal.seriesId));
    if (!model) return;
    const ExcludedIndices = [...new Set([...model.ExcludedIndices, ...removal.excludedIndices])];
    await this.recurrenceEndpoint.post({ ...model, ExcludedIndices, EndDate: removal.endDate ?? model.EndDate });
  }

  private async hasArrived(removal: Change['removes']): Promise<boolean> {
    if ('activityId' in removal) return !(await this.activityEndpoint.getLatest(removal.activityId));
    const series = await this.recurrenceEndpoint.getLatest(removal.seriesId);
    if (!series) return true;
    const { endDate, excludedIndices } = removal;
    const hasEnded = endDate === null || (series.EndDate !== null && !parseInstant(series.EndDate).isAfter(endDate));
    return hasEnded && excludedIndices.every((index) => series.ExcludedIndices.includes(index));
  }
}
