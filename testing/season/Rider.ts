import { dayIdOf, type StoredDay, todayOf } from '@app/core/dates/StoredDay';
import { ActivityType, type CyclingRungmarkChangeReasonSimplified as Reason } from '@app/core/enumerations';
import { TimerFactoryType } from '@app/core/system/platformTokens';
import { delay } from '@app/core/tools/timing';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { RidePlatform } from '@app/views/workout-player/background/RidePlatform';
import { ThreadTimers } from '@platform/timers/ThreadTimers';
import type { Timers } from '@platform/timers/Timers';
import type { Chance } from '@service/sample/Chance';
import moment from 'moment-timezone';
import { openCalendarScreen } from '../calendarScreen';
import { onScreen } from '../onScreen';
import { ScriptedRidePlatform } from '../playerScreen';
import { recordPrompts } from '../scriptedPrompts';
import type { TestDevice } from '../testDevice';

/** A ride's clock plays all seconds since its timer last fired. With few of them, an hour passes a hundred times as fast. */
const TIMER_PERIOD = 10_000;

/** Somebody with the application in hand, whose choices come from `chance`. */
export class Rider {
  /** What is wrong with the application. */
  readonly complaints: string[] = [];
  readonly complain = (text: string): void => void this.complaints.push(text);
  /** Why a level may have moved today. */
  readonly reasons = new Set<Reason>();
  surprisesMet = 0;
  /** By planned activity: the workout that the last accepted adaptation gave it. */
  readonly adapted = new Map<string, number | null>();
  /** The last day of an illness. */
  illUntil: StoredDay | null = null;

  private constructor(
    readonly app: TestDevice,
    readonly chance: Chance,
    readonly screen: Awaited<ReturnType<typeof openCalendarScreen>>,
    /** Adds to the diary of the season. */
    readonly note: (text: string) => void,
  ) {}

  /** Opens the calendar, which then stays open for the whole season. */
  static async takeUp(app: TestDevice, chance: Chance, note: (text: string) => void): Promise<Rider> {
    app.container.rebind(TimerFactoryType).toConstant(seldom(new ThreadTimers()));
    app.container.rebind(RidePlatform).toConstant(new ScriptedRidePlatform());
    recordPrompts(app.container);
    return new Rider(app, chance, await openCalendarScreen(app), note);
  }

  get today(): StoredDay {
    return todayOf(this.app.members);
  }

  get isIll(): boolean {
    return !!this.illUntil && !this.today.isAfter(this.illUntil);
  }

  /** The planned activities that are stored one by one, in the order of their days. */
  get planned(): readonly PlannedActivity[] {
    const { entityList } = this.app.container.get(IPlannedActivityServiceType);
    return entityList.toSorted((one, other) => one.date.diff(other.date) || (one.id < other.id ? -1 : 1));
  }

  /** The training that is still to be done today, with the occurrences of what repeats. */
  get due(): readonly PlannedActivity[] {
    const isOpen = ({ type, workoutRecordId, isManualComplete }: PlannedActivity) =>
      ![ActivityType.Rest, ActivityType.Other].includes(type) && !workoutRecordId && !isManualComplete;
    return onScreen(() => this.screen.calendar.plannedActivitiesOn(dayIdOf(this.today)).filter(isOpen));
  }

  /** Lets time pass until this hour of the rider's day, or of the next one if it is later already. */
  async waitUntil(hour: number): Promise<void> {
    const now = moment.tz(this.app.members.timezoneId);
    const then = now.clone().startOf('day').hour(hour);
    if (then.isBefore(now)) then.add(1, 'day');
    await delay(then.diff(now));
  }
}

export const nameOf = ({ name, date }: Pick<PlannedActivity, 'name' | 'date'>) => `${name} of ${dayIdOf(date)}`;

function seldom(timers: Timers): Timers {
  return {
    setTimeout: (name, ms, callback) => timers.setTimeout(name, ms, callback),
    setInterval: (name, due, period, callback) =>
      timers.setInterval(name, due, Math.max(period, TIMER_PERIOD), callback),
  };
}
