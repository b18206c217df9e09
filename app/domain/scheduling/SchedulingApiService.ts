import { type ApiRequest, BaseApiService } from '@app/api/BaseApiService';
import { MobileOnlineService } from '@app/api/MobileOnlineService';
import { inject } from '@app/core/container/inject';
import { RacePriority } from '@app/core/enumerations';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { DbPlannedActivity } from '@app/data/tables/calendarTables';
import type { Deletion } from '../calendar/calendarEndpoints';
import type { PlannedActivity } from '../calendar/PlannedActivity';
import type { CalendarRecurrence } from './CalendarRecurrence';
import { CalendarSchedulingService, type SeriesChange } from './CalendarSchedulingService';
import { type EventChange, guidIsEmpty, IAdaptPlanPromptType, ICalendarBannerType } from './schedulingFeedback';
import { addPlannedActivityMessages, bannerTestId, deletePlannedActivityMessages } from './schedulingMessages';
import { SeriesChanges } from './SeriesChanges';
import type { StageEventModel } from './stageEvent';
import { UpdateSelection } from './UpdateSelection';

/**
 * Sends the changes of planned activities and tells the rider how they ended. Every operation resolves with true when
 * the web service has accepted the change and with false when the device is offline, and rejects when a request fails.
 */
export class SchedulingApiService extends BaseApiService {
  static readonly singleton = true;

  constructor(
    private readonly scheduling = inject(CalendarSchedulingService),
    private readonly series = inject(SeriesChanges),
    private readonly online = inject(MobileOnlineService),
    private readonly banner = inject(ICalendarBannerType),
    private readonly prompt = inject(IAdaptPlanPromptType),
  ) {
    super();
  }

  /**
   * `known` is empty, apart from the id: an earlier attempt may have stored the activity, and another device may have
   * changed it since. `ended` is a series that such an attempt may have made in its place.
   */
  addPlannedActivity(activity: PlannedActivity, known?: DbPlannedActivity, ended?: CalendarRecurrence) {
    const { success, error } = addPlannedActivityMessages(activity);
    return this.send({
      request: () =>
        ended && known
          ? this.scheduling.changeSeries({ series: [ended], edit: { row: activity, known } })
          : this.scheduling.addOrUpdatePlannedActivity(activity, known),
      onSuccess: (answer) => {
        this.banner.showAddedToCalendarBanner(success, activity.date, bannerTestId(success));
        if (answer.CanAddToCustomPlan) this.offerAdaptation(answer, { addedEventId: activity.id });
      },
      onError: () => this.banner.show(error, true, bannerTestId(error)),
    });
  }

  /** `replacedId` is that of an activity which an earlier attempt may have made in place of the series. */
  addCalendarRecurrence(first: PlannedActivity, series: CalendarRecurrence, replacedId?: string): Promise<boolean> {
    const success = tStr('Recurrent Activity Added Successfully');
    return this.send<unknown>({
      request: () =>
        replacedId
          ? this.scheduling.changeSeries({ series: [series], replacedId })
          : this.scheduling.addOrUpdateCalendarRecurrence(series),
      onSuccess: () => this.banner.showAddedToCalendarBanner(success, first.date, 'recurrentActivityAddedBanner'),
      onError: () => this.banner.show(tStr('Error Adding Recurrent Activity'), true),
    });
  }

  /** `known` is the activity as the rider found it. */
  updatePlannedActivity(activity: PlannedActivity, known: DbPlannedActivity): Promise<boolean> {
    return this.send({
      request: () => this.scheduling.addOrUpdatePlannedActivity(activity, known),
      onSuccess: (answer) => {
        if (answer.CanAddToCustomPlan) this.offerAdaptation(answer, { addedEventId: activity.id, isUpdate: true });
      },
    });
  }

  updatePlannedActivityToCalendarRecurrence(single: PlannedActivity, series: CalendarRecurrence): Promise<boolean> {
    return this.send({ request: () => this.scheduling.changeSeries({ series: [series], replacedId: single.id }) });
  }

  refreshSeries(occurrence: PlannedActivity, selection: UpdateSelection, successorId?: string): Promise<boolean> {
    return this.send({ request: () => this.series.refresh(occurrence, selection, successorId) });
  }

  /** `ended` is the old series, which stops where the new one takes over. `edit` is a day that has left both. */
  updateCalendarRecurrence(
    series: CalendarRecurrence,
    ended: CalendarRecurrence,
    edit?: SeriesChange['edit'],
  ): Promise<boolean> {
    const request = () => this.scheduling.changeSeries({ series: [series, ended], edit });
    return this.send({ request: () => this.series.begin(series, request) });
  }

  /** `series` are those that the activity has left, or that it begins and stays beside. */
  updateCalendarRecurrenceToPlannedActivity(
    edit: SeriesChange['edit'],
    ...series: readonly CalendarRecurrence[]
  ): Promise<boolean> {
    return this.send({ request: () => this.scheduling.changeSeries({ series, edit }) });
  }

  updateCalendarRecurrenceOnly(series: CalendarRecurrence): Promise<boolean> {
    return this.send({ request: () => this.scheduling.addOrUpdateCalendarRecurrence(series) });
  }

  deletePlannedActivity(activity: PlannedActivity): Promise<boolean> {
    const { success, error } = deletePlannedActivityMessages(activity);
    return this.send({
      request: () => this.scheduling.deletePlannedActivity(activity),
      onSuccess: (answer) => {
        this.banner.show(success, false, bannerTestId(success));
        if (activity.racePriority !== RacePriority.None) this.offerAdaptation(answer, { deletedEventId: activity.id });
      },
      onError: () => this.banner.show(error, true, bannerTestId(error)),
    });
  }

  deleteOccurrence(occurrence: PlannedActivity, selection: UpdateSelection): Promise<boolean> {
    const success = tStr('Recurrent Activity Deleted Successfully');
    const isSeries = selection === UpdateSelection.ThisAndFuture;
    return this.send({
      request: () => this.scheduling.deleteOccurrence(occurrence, selection),
      onSuccess: () => isSeries && this.banner.show(success, false, 'recurrentActivityDeletedBanner'),
      onError: () => this.banner.show(tStr('Error Deleting Recurrent Activity'), true),
    });
  }

  refreshStageRace(groupId: string): Promise<boolean> {
    return this.send({ request: () => this.scheduling.refreshStageRace(groupId) });
  }

  addOrUpdateStageRace(event: StageEventModel, mode: 'create' | 'update'): Promise<boolean> {
    const isNew = mode === 'create';
    const success = event.isTri ? tStr('Triathlon Added Successfully') : tStr('Stage Event Added Successfully');
    const error = event.isTri ? tStr('Error Creating Triathlon') : tStr('Error Creating Event');
    return this.send({
      request: () => this.scheduling.addOrUpdateStageRace(event),
      onSuccess: (answer) => {
        if (isNew) this.banner.show(success);
        if (!isNew || answer.CanAddToCustomPlan) this.offerAdaptation(answer, { addedStageEventId: event.id });
      },
      onError: isNew ? () => this.banner.show(error, true) : undefined,
    });
  }

  private async send<Answer>(request: ApiRequest<Answer>): Promise<boolean> {
    if (!this.online.ensureOnline()) return false;
    await this.makeRequest(request);
    return true;
  }

  private offerAdaptation({ CustomPlanId: customPlanId }: Deletion, change: Omit<EventChange, 'customPlanId'>): void {
    if (guidIsEmpty(customPlanId)) return;
    logFailureOf(this.prompt.openAdjustPlanModal({ ...change, customPlanId }), 'No adaptation of the plan was offered');
  }
}
