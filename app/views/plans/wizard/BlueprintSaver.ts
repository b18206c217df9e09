/*
 * Joins the input of a plan with the events of the form and hands both to BlueprintService, as a
 * new plan through add or as a change through update. Both ways pass eventsOf, which parts new
 * events from existing ones, and toModels, which lays each event over what the activity service
 * holds for it. deleteEvents stands apart and works on the calendar alone.
 */
import { inject } from '@app/core/container/inject';
import { toStoredDay } from '@app/core/dates/StoredDay';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { MemberService } from '@app/domain/member/MemberService';
import type { BlueprintEvents } from '@app/domain/plans/custom/BlueprintEndpoint';
import type { BlueprintInput } from '@app/domain/plans/custom/BlueprintInput';
import { BlueprintService } from '@app/domain/plans/custom/BlueprintService';
import { raceFields } from '@app/domain/scheduling/ActivitySchedulingService';
import { CalendarSchedulingService } from '@app/domain/scheduling/CalendarSchedulingService';
import type { PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { toStageEventModel } from '@app/domain/scheduling/stageEvent';
import type { BlueprintForm } from './BlueprintForm';
import { toPlanEvents } from './serverEvents';

/** Sends the plan of one wizard, with its events. Repeated attempts make only one plan. */
export class BlueprintSaver {
  /**
   * Drawn once for each saver, so a second add after a failed one sends the same id again. A new
   * saver brings a new id.
   */
  readonly newPlanId = crypto.randomUUID();

  constructor(
    private readonly blueprint = inject(BlueprintService),
    private readonly members = inject(MemberService),
    private readonly activities = inject(IPlannedActivityServiceType),
    private readonly scheduling = inject(CalendarSchedulingService),
  ) {}

  async update(customPlanId: string, input: BlueprintInput, form: BlueprintForm): Promise<void> {
    // The stored events are read at the moment of saving, so eventsOver works from what is stored
    // now and not from what the wizard found when it opened.
    const { Events, StageEventModels } = await this.blueprint.getExistingEvents(input.startDate);
    const events = await this.eventsOf(form, form.eventsOver(toPlanEvents(Events, StageEventModels)));
    await this.blueprint.updateCustomPlan({ customPlanId, plan: { Input: input }, ...events });
  }

  /** The rider was told that this cannot be undone, so an event leaves the calendar too, and not the plan alone. */
  async deleteEvents(events: readonly PlanEvent[]): Promise<void> {
    // The deletions run one after the other, and a failure ends the loop with the later events
    // untouched.
    for (const { id, stages } of events) {
      if (stages.length > 0) await this.scheduling.deletePlannedGroupActivity(id);
      else await this.scheduling.deletePlannedActivity({ id });
    }
  }

  async add(input: BlueprintInput, form: BlueprintForm): Promise<void> {
    await this.blueprint.savePlan({ newPlanId: this.newPlanId, input, ...(await this.eventsOf(form)) });
  }

  /**
   * A new plan takes the events of the form as they are, while update passes the merged list.
   */
  private async eventsOf(form: BlueprintForm, events = form.values.events): Promise<BlueprintEvents> {
    const added = await this.toModels(events.filter((event) => !form.isExistingEvent(event)));
    const existing = await this.toModels(events.filter((event) => form.isExistingEvent(event)));
    return { ...added, existingEvents: existing.events, existingStageEvents: existing.stageEvents };
  }

  /** An event that is stored keeps what no event form shows, such as its result and its start time. */
  private async toModels(events: readonly PlanEvent[]) {
    const memberId = this.members.loggedInMember.id;
    const toSingle = async (event: PlanEvent) => {
      const [stored] = await this.activities.getAll({ id: event.id });
      const own = { id: event.id, memberId, creatorId: memberId, date: event.date && toStoredDay(event.date) };
      // The order of the spreads decides who wins: stored fields, then the race fields of the
      // form, then id, member and day. With nothing stored, the first spread adds nothing.
      return new PlannedActivity({ ...stored, ...raceFields(event), ...own });
    };
    const toStaged = async (event: PlanEvent) =>
      toStageEventModel(event, memberId, await this.activities.getAll({ plannedActivityGroupId: event.id }));
    return {
      events: await Promise.all(events.filter(({ stages }) => stages.length === 0).map(toSingle)),
      stageEvents: await Promise.all(events.filter(({ stages }) => stages.length > 0).map(toStaged)),
    };
  }
}
