import { dayIdOf } from '@app/core/dates/StoredDay';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';
import { ICalendarRecurrenceServiceType } from '@app/domain/scheduling/CalendarRecurrenceService';
import { ICalendarBannerType } from '@app/domain/scheduling/schedulingFeedback';
import type { RunningService } from '@service/startService';
import type { InternalAxiosRequestConfig } from 'axios';
import { when } from 'mobx';
import { robin } from './service';
import { syncFully } from './synchronisation';
import { newTestDisk, openTestDevice, type TestDevice, type TestDeviceOptions } from './testDevice';

export type TestCalendar = Awaited<ReturnType<typeof calendarOf>>;

/** A device on which the first sample rider has signed in, with its calendar loaded. */
export async function openCalendar(address: string, options?: TestDeviceOptions): Promise<TestCalendar> {
  const device = await openTestDevice(address, await newTestDisk({ workouts: true }), options);
  await device.login.login(robin.member.Username, robin.password);
  return calendarOf(device);
}

export async function calendarOf(device: TestDevice) {
  const { container } = device;
  const banners: string[] = [];
  const show = (title: string) => void banners.push(title);
  container.rebind(ICalendarBannerType).toConstant({ show, showAddedToCalendarBanner: show });
  const activities = container.get(IPlannedActivityServiceType);
  const annotations = container.get(IAnnotationServiceType);
  const expander = container.get(CalendarRecurrenceExpanderService);
  await Promise.all([activities.load(), annotations.load(), container.get(ICalendarRecurrenceServiceType).load()]);

  const all = () => [...activities.entityList, ...expander.plannedActivities].toSorted((a, b) => a.date.diff(b.date));
  const dayOf = ({ date }: PlannedActivity) => dayIdOf(date).slice(5);
  /** The planned activities and occurrences, as "03-31 Run", with a tick where they are marked as done. */
  const entries = () => all().map((each) => `${dayOf(each)} ${each.name}${each.isManualComplete ? ' ✓' : ''}`);
  return {
    device,
    banners,
    annotations,
    scheduling: container.get(ActivitySchedulingService),
    all,
    entries,
    /** The first activity on a day such as "03-31". */
    on(day: string): PlannedActivity {
      const found = all().find((each) => dayOf(each) === day);
      if (!found) throw new Error(`Nothing is planned on ${day}`);
      return found;
    },
    /** The entries after a full synchronisation. */
    async synchronised(): Promise<string[]> {
      const failed = await syncFully(device);
      if (failed.length > 0) throw new Error(`The synchronisation failed: ${failed.join(', ')}`);
      return entries();
    },
  };
}

export const FAILURES = ['refuses', 'is away', 'loses its answer'] as const;

/**
 * Makes one write fail; `position` counts the writes from 1. When the service is away or loses its answer, all later
 * requests fail too, until the returned function is called. When it loses one answer, it can be asked again at once.
 */
export function failAt(
  service: RunningService,
  { client, online }: TestDevice,
  position: number,
  failure: (typeof FAILURES)[number] | 'loses one answer',
): () => Promise<void> {
  let writes = 0;
  let isAway = false;
  const isLost = failure === 'loses its answer' || failure === 'loses one answer';
  const isDue = ({ method }: InternalAxiosRequestConfig) => method !== 'get' && ++writes === position;
  // The device notices only with the next request that the connection is lost. Otherwise it would wait for its return.
  const loseConnection = () => {
    isAway = failure !== 'loses one answer';
    throw new Error('Network Error');
  };
  for (const { interceptors } of [client.cachedInstance, client.uncachedInstance]) {
    interceptors.request.use((request) => {
      if (isAway) {
        online.setConnectionAvailable(false);
        throw new Error('Network Error');
      }
      if (isLost || !isDue(request)) return request;
      if (failure === 'is away') loseConnection();
      const [path] = request.url!.split('?');
      service.faults.set(`${request.method!.toUpperCase()} ${path}`, { status: 500, times: 1 });
      return request;
    });
    interceptors.response.use((response) => {
      if (isLost && isDue(response.config)) loseConnection();
      return response;
    });
  }
  return async () => {
    isAway = false;
    online.setConnectionAvailable(true);
    await when(() => online.isOnline);
  };
}
