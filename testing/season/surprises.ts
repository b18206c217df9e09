/*
 * Holds the events that disturb a season, each under a sentence that says what the rider does. An
 * entry takes the rider, acts through the application's services or view models, and in most cases
 * checks the result and complains about it. Some also leave a mark on the rider for later, such as
 * the reasons for which a level may change or the day until which the rider is ill. The entries of
 * secondThoughts join the same record last, so one with an equal name would replace the one here.
 */
import { dayIdOf, parseDay } from '@app/core/dates/StoredDay';
import { ActivityType, AnnotationTypes, RecurType } from '@app/core/enumerations';
import { delay } from '@app/core/tools/timing';
import { AnnotationEditingService } from '@app/domain/annotations/AnnotationEditingService';
import { TimeOffAdaptation } from '@app/domain/annotations/TimeOffAdaptation';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';
import { EndCriteria } from '@app/domain/scheduling/recurrenceFields';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import { SurveyViewModel } from '@app/domain/surveys/SurveyViewModel';
import { AccountViewModel } from '@app/views/account/AccountViewModel';
import { newActivityValues } from '@app/views/scheduling/activity/miscActivityValues';
import { onScreen } from '../onScreen';
import { MINUTE } from '../simulation/World';
import { reschedule } from './planned';
import { nameOf, type Rider } from './Rider';
import { EVERY_REASON, secondThoughts } from './secondThoughts';
import { chooseAnswer, typeFtp } from './training';

/** What comes between a rider and the plan. */
export const surprises: Readonly<Record<string, (rider: Rider) => Promise<void>>> = {
  async 'mistypes the FTP, and corrects it'({ app }) {
    // The value is taken before the first change, so the second call types the true FTP: 250
    // becomes 350 and then 250 again.
    const { ftp } = app.members.loggedInMember;
    await typeFtp(app, ftp + 100);
    await typeFtp(app, ftp);
  },

  async 'enters old habits anew'({ app, today, screen, complain }) {
    const scheduling = app.container.get(ActivitySchedulingService);
    const habits = [
      { name: 'Stretching', since: today.clone().subtract(2, 'years'), recurType: RecurType.Daily },
      { name: 'End of the month', since: parseDay('2026-01-31'), recurType: RecurType.Monthly },
    ];
    const names = habits.map(({ name }) => name);
    // A copy of the list, because deleting a series may change the map while the loop goes through
    // it.
    const series = [...app.container.get(CalendarRecurrenceExpanderService).recurringPlannedActivitiesById.values()];
    // Removes what an earlier visit left. Otherwise the same habit would stand in the calendar
    // twice and the count below would be 2.
    for (const [first] of series)
      if (first && names.includes(first.name)) await scheduling.deleteRecurrence(first, UpdateSelection.ThisAndFuture);
    for (const { name, since, recurType } of habits) {
      const recurrence = { recurType, recurEndCriteria: EndCriteria.Never };
      const form = { ...newActivityValues(since, ActivityType.Other), name, recurrence, durationHours: 1 };
      await scheduling.createPlannedActivityFromFormValues({ ...form, intensity: 'easy' });
    }
    // From 15 March this goes to 1 March, then 1 May, and a day back to 30 April. Going by the
    // start of the month avoids trouble with months of different lengths.
    const endOfNextMonth = dayIdOf(today.clone().startOf('month').add(2, 'months').subtract(1, 'day'));
    const then = onScreen(() => screen.calendar.plannedActivitiesOn(endOfNextMonth)).map(({ name }) => name);
    for (const name of names) {
      const times = then.filter((each) => each === name).length;
      // Both habits are due on that day. The monthly one began on a 31st and has to fall on the
      // last day of a shorter month, neither missing nor doubled.
      if (times !== 1) complain(`${endOfNextMonth} says "${name}" ${times} times`);
    }
  },

  async 'wants a workout every week'(rider) {
    const { chance, planned, today } = rider;
    const coming = planned.filter(
      ({ customPlanId, workoutId, date }) => customPlanId && workoutId && date.isAfter(today),
    );
    // A plan that ends has none left.
    if (coming.length === 0) return;
    // With fewer than four left, the choice is among those.
    const entry = chance.pick(coming.slice(0, 4));
    const recurEndCriteria = EndCriteria.AfterOccurrences;
    await reschedule(rider, entry, {
      recurrence: { recurType: RecurType.Weekly, recurEndCriteria, recurOccurrences: 6 },
    });
    // Asks the rider again instead of using `planned`, which was taken before the change. The
    // entry must keep its id as well as its link to the plan.
    if (!rider.planned.some(({ id, customPlanId }) => id === entry.id && customPlanId))
      rider.complain(`${nameOf(entry)} has left the plan`);
  },

  async 'mistypes the weight, and corrects it'({ app }) {
    const account = app.container.build(AccountViewModel);
    const { weight } = account.form;
    // Both values are worked out before anything is typed, so a weight of 70 becomes 79 and then
    // 70 again.
    for (const typed of [weight + 9, weight]) {
      account.form.updateModel('weight', typed);
      await account.leave('weight');
      await delay(MINUTE);
    }
    account.dispose();
  },

  async 'changes the answer to a survey'(rider) {
    const { container } = rider.app;
    const rides = container.get(WorkoutRecordService).entityList.toSorted((a, b) => b.dateTime.diff(a.dateTime));
    const survey = container.build(SurveyViewModel);
    if (rides[0]) await survey.init(rides[0]);
    // Without a ride the survey is never initialised. With no options there is nothing to press,
    // and chooseAnswer would not come to an answer.
    if (survey.listedOptions.length === 0) return;
    chooseAnswer(rider, survey);
    // The ride is judged anew, and the level may return to where something earlier had left it.
    for (const reason of EVERY_REASON) rider.reasons.add(reason);
    await survey.saveSurveySelection();
  },

  async 'falls ill, and has the plan adapted'(rider) {
    const { app, chance, today } = rider;
    // Time off of a single day has equal dates, so the end belongs to it: 2 days added to today
    // make three days of illness.
    const endDate = today.clone().add(chance.pick([2, 4, 8]), 'days');
    const form = { id: crypto.randomUUID(), name: 'Flu', typeId: AnnotationTypes.Sickness, description: '' };
    const saved = await app.container.get(AnnotationEditingService).addAnnotation({ ...form, date: today, endDate });
    // Set before the check, so the rider is ill even if the annotation could not be saved.
    rider.illUntil = endDate;
    if (!saved) return rider.complain('The illness was not saved');
    // The plan may be over.
    if (!rider.planned.some(({ customPlanId, date }) => customPlanId && !date.isBefore(today))) return;
    // The check above found something of the plan today or later, so an annotation without a plan
    // is an error by now.
    if (!saved.customPlanId) return rider.complain('Nobody sees that the illness falls in the plan');
    if (!(await app.container.get(TimeOffAdaptation).followEdit(saved.annotation, 'adapt')))
      rider.complain('The plan was not adapted to the illness');
  },

  ...secondThoughts,
};
