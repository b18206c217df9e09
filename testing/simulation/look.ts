/*
 * Flattens what a device shows into a map of strings, so that two devices, or a device and what
 * its rider was told, can be compared key by key. A ride, entry or annotation stands under its own
 * name, and its details under "name: field". Services are loaded before their lists are read. The
 * steps build their expected keys with the same naming functions, so a change to a name or a
 * format here must be made there too.
 */
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { CyclingRungmarkChangeReasonSimplified as Reason } from '@app/core/enumerations';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { CyclingRungmarkService } from '@app/domain/levels/CyclingRungmarkService';
import { ActivityDataService } from '@app/domain/rides/ActivityDataService';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';
import { ICalendarRecurrenceServiceType } from '@app/domain/scheduling/CalendarRecurrenceService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { ISurveyResponseServiceType } from '@app/domain/surveys/rideOutcomes';
import { WorkoutFavoriteService } from '@app/domain/workouts/WorkoutFavoriteService';
import type { TestDevice } from '../testDevice';
import type { View } from './Told';

export const WORKOUTS = [20401, 20402, 20403];

export const rideName = (id: string) => `ride ${id.slice(0, 8)}`;
/** A series is one thing for each of its days: devices may change different days of it. */
export const entryName = ({ name, date }: Pick<PlannedActivity, 'name' | 'date'>) =>
  isOccurrence(name) ? `${name} on ${dayIdOf(date)}` : name;

/**
 * Goes by the name alone, so other entries must not begin with this word. Those keep one key when
 * they move to another day, and the day is then a field that changes.
 */
export const isOccurrence = (name: string) => name.startsWith('Series');

/** Everything that the rider sees on a device, as its screens get it. */
export async function look(app: TestDevice): Promise<View> {
  const view = new Map<string, string>();
  const add = (thing: string, fields: Readonly<Record<string, string | number | boolean | null>>) => {
    // Two things with one name share their keys, and the fields of the later one replace those of
    // the earlier. The mark keeps such a duplicate from passing unnoticed.
    view.set(thing, view.has(thing) ? 'there twice' : 'there');
    // Null becomes an empty text, which is also what the steps expect for an entry without a ride;
    // false and 0 stay visible.
    for (const [field, value] of Object.entries(fields)) view.set(`${thing}: ${field}`, String(value ?? ''));
  };
  const { container, members, settings } = app;
  const { ftp, weightKg, isMetric, firstName } = members.loggedInMember;
  for (const [field, value] of Object.entries({ FTP: ftp, weight: weightKg, isMetric, firstName })) {
    view.set(field, String(value));
  }
  view.set('own word for the gender', String(settings.value(MemberSettingKey.GenderCustomText)));
  view.set('pedals to extend', String(settings.value(MemberSettingKey.PedalToExtendWorkout)));

  const favorites = container.get(WorkoutFavoriteService);
  await favorites.load();
  view.set('has a favourite', String(await favorites.isFavorite(WORKOUTS[0]!)));

  // The few hours of a simulation are too short for any.
  const levels = container.get(CyclingRungmarkService);
  await levels.load();
  view.set('levels lost to time', String(levels.entityList.filter(({ reason }) => reason === Reason.TimeDecay).length));

  const rides = container.get(WorkoutRecordService);
  const surveys = container.get(ISurveyResponseServiceType);
  await Promise.all([rides.load(), surveys.load()]);
  for (const ride of rides.entityList.filter(({ isDeleted }) => !isDeleted)) {
    const { workoutData } = await container.get(ActivityDataService).readData(ride.id);
    // Ticks 0, 1, 2 are whole; 0, 1, 3 have a gap, and a repeated tick counts as one too.
    const isWhole = workoutData.every(({ ticks }, index) => ticks === index);
    // Tick 0 is the start, so 101 ticks are 100 seconds. A ride without data gives -1.
    const seconds = `${workoutData.length - 1}${isWhole ? '' : ' with gaps'}`;
    const { notes, ftp: FTP, useInTssScore, renderDate } = ride;
    const survey = (await surveys.getSurveyResponse(ride.id))?.surveyOptionId ?? null;
    const day = dayIdOf(toStoredDay(renderDate));
    add(rideName(ride.id), { seconds, day, notes, FTP, survey, 'counts for TSS': useInTssScore });
  }

  const planned = container.get(IPlannedActivityServiceType);
  const annotations = container.get(IAnnotationServiceType);
  await Promise.all([planned.load(), annotations.load(), container.get(ICalendarRecurrenceServiceType).load()]);
  // Days of a series come from the expander and not from the stored list. A day that is in both
  // would be there twice.
  for (const entry of [...planned.entityList, ...container.get(CalendarRecurrenceExpanderService).plannedActivities]) {
    const { notes, date, isManualComplete, workoutRecordId } = entry;
    const ride = workoutRecordId && rideName(workoutRecordId);
    add(entryName(entry), { notes, day: dayIdOf(date), 'is done': isManualComplete, ride });
  }
  for (const { title, text, date } of annotations.entityList) add(title, { text, day: dayIdOf(date) });
  return view;
}
