/*
 * Supplies the steps in which a simulated rider plans, changes and deletes calendar entries and
 * notes. A step that needs an existing entry or note draws one from what the device holds at that
 * moment, and ends with null if none suits. Otherwise the step works out what the rider should see
 * afterwards and gives that to `hand.change` together with the call that saves. Both must describe
 * the same change, because `Told` later compares the predictions with what is shown. New things
 * carry the number of the step in their name, which is also the key of their fields.
 */
import { durationOf, utcNow } from '@app/core/dates/DateTime';
import { dayIdOf, toStoredDay } from '@app/core/dates/StoredDay';
import { ActivityType, AnnotationTypes, RecurType } from '@app/core/enumerations';
import { AnnotationEditingService, type AnnotationFormValues } from '@app/domain/annotations/AnnotationEditingService';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { IPlannedActivityServiceType } from '@app/domain/calendar/IPlannedActivityService';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { CalendarRecurrenceExpanderService } from '@app/domain/scheduling/CalendarRecurrenceExpanderService';
import { EndCriteria } from '@app/domain/scheduling/recurrenceFields';
import type { MiscActivityValues } from '@app/domain/scheduling/schedulingForms';
import { UpdateSelection } from '@app/domain/scheduling/UpdateSelection';
import {
  asActualValues,
  getInitialFormValuesFromPlannedActivity,
  newActivityValues,
} from '@app/views/scheduling/activity/miscActivityValues';
import type { Hand, Step } from './Hand';
import { entryName, isOccurrence, WORKOUTS } from './look';

const HOUR = 3_600_000;
const SERIES_LENGTH = 5;

const dayIn = (days: number) => toStoredDay(utcNow()).add(days, 'days');
const someDay = ({ chance }: Hand) => dayIn(Math.floor(chance.between(0, 10)));
const scheduling = ({ app }: Hand) => app.container.get(ActivitySchedulingService);
const occurrences = ({ app }: Hand) => app.container.get(CalendarRecurrenceExpanderService);

/**
 * Single entries and the expanded occurrences of series are drawn from one list, so a step must
 * cope with either kind unless its filter excludes one.
 */
function anyEntry(hand: Hand, isWanted: (entry: PlannedActivity) => boolean = () => true): PlannedActivity | null {
  const single = hand.app.container.get(IPlannedActivityServiceType).entityList;
  const entries = [...single, ...occurrences(hand).plannedActivities].filter(isWanted);
  return entries.length > 0 ? hand.chance.pick(entries) : null;
}

/** The names of the entries that a change of this entry affects. */
function reach(hand: Hand, entry: PlannedActivity, selection: UpdateSelection): string[] {
  // An entry without a known series stands alone, whatever the selection. With `ThisAndFuture`,
  // the third of five weekly occurrences reaches itself and the two after it, while the first two
  // keep their predictions.
  const series = occurrences(hand).recurringPlannedActivitiesById.get(entry.recurrenceId ?? '') ?? [entry];
  const isReached = ({ date }: PlannedActivity) => !date.isBefore(entry.date);
  return (selection === UpdateSelection.ThisOnly ? [entry] : series.filter(isReached)).map(entryName);
}

/** A changed occurrence no longer belongs to its series, so another device that deletes the series may leave it. */
const changed = (names: readonly string[], field: string, value: string) => ({
  ...toEach(names.filter(isOccurrence), '', 'there'),
  ...toEach(names, field, value),
});

/**
 * An empty `field` stands for the thing itself, and an undefined `value` says that it is gone.
 */
const toEach = (names: readonly string[], field: string, value: string | undefined) =>
  Object.fromEntries(names.map((name) => [name + field, value]));

const chooseSelection = ({ chance }: Hand) => chance.pick([UpdateSelection.ThisOnly, UpdateSelection.ThisAndFuture]);

/** Saves the form of an entry as its screen does. */
function saveForm(
  hand: Hand,
  entry: PlannedActivity,
  changes: Partial<MiscActivityValues>,
  selection: UpdateSelection,
) {
  const values = getInitialFormValuesFromPlannedActivity(entry, scheduling(hand).recurrenceOf(entry));
  // The form starts from all that the entry holds, its recurrence included, so that the fields the
  // rider leaves alone are sent as they were.
  const changed = { ...values, ...changes };
  return scheduling(hand).updateActivity(
    entry,
    entry.isManualComplete ? asActualValues(changed as typeof values) : changed,
    selection,
  );
}

const anyNote = (hand: Hand): Annotation | null => {
  const notes = hand.app.container.get(IAnnotationServiceType).entityList;
  return notes.length > 0 ? hand.chance.pick(notes) : null;
};

function changeNote(change: (hand: Hand) => [field: string, changes: Partial<AnnotationFormValues>]): Step {
  return async (hand) => {
    const note = anyNote(hand);
    if (!note) return null;
    const { id, title: name, typeId, date, endDate, text } = note;
    const [field, changes] = change(hand);
    const form = { id, name, typeId, date, endDate, description: text ?? '', ...changes };
    // The prediction comes from the same values as the form. In step 12, a new description for
    // "Note 3" predicts "Note 3: text" as "Text 12"; without a description, the day of the form is
    // predicted.
    return hand.change(
      { [`${name}: ${field}`]: changes.description ?? dayIdOf(toStoredDay(form.date)) },
      ({ container }) => container.get(AnnotationEditingService).updateAnnotation(form, note),
    );
  };
}

export const calendar: Readonly<Record<string, Step>> = {
  'plans an activity'(hand) {
    // The day and the id are fixed before saving, because `hand.change` may call the save again
    // after a failure. The repeated attempt then sends the same form, and the day matches the
    // prediction.
    const [name, date, formId] = [`Run ${hand.number}`, someDay(hand), crypto.randomUUID()];
    const form = {
      ...newActivityValues(date, ActivityType.Running),
      name,
      durationHours: 1,
      intensity: 'hard' as const,
    };
    return hand.change({ [name]: 'there', [`${name}: day`]: dayIdOf(date) }, () =>
      scheduling(hand).createPlannedActivityFromFormValues(form, formId),
    );
  },

  'plans a workout'(hand) {
    const [name, date, formId] = [`Workout ${hand.number}`, someDay(hand), crypto.randomUUID()];
    const inside = { id: hand.chance.pick(WORKOUTS), name, duration: durationOf(HOUR), tss: 60 };
    // Only the recurrence of a new activity is needed here, as a workout's form has a shape of its
    // own.
    const { recurrence } = newActivityValues(date, ActivityType.Cycling);
    const form = { date, recurrence, workoutState: { inside, outside: null, selection: 'inside' as const } };
    return hand.change({ [name]: 'there', [`${name}: day`]: dayIdOf(date) }, () =>
      scheduling(hand).scheduleWorkout(form, formId),
    );
  },

  'plans a series'(hand) {
    const [name, first, formId] = [`Series ${hand.number}`, someDay(hand), crypto.randomUUID()];
    // Moment's `add` changes its object, so each day starts from a clone. The days lie 0, 7, 14,
    // 21 and 28 days after the first, as the weekly recurrence below should place them.
    const days = Array.from({ length: SERIES_LENGTH }, (_, index) => first.clone().add(7 * index, 'days'));
    const recurEndCriteria = EndCriteria.AfterOccurrences;
    const recurrence = { recurType: RecurType.Weekly, recurEndCriteria, recurOccurrences: SERIES_LENGTH };
    const values = { name, durationHours: 1, intensity: 'easy' as const, recurrence };
    const form = { ...newActivityValues(first, ActivityType.Running), ...values };
    const names = days.map((date) => entryName({ name, date }));
    return hand.change(toEach(names, '', 'there'), () =>
      scheduling(hand).createPlannedActivityFromFormValues(form, formId),
    );
  },

  async 'describes an entry'(hand) {
    const entry = anyEntry(hand, ({ isManualComplete }) => !isManualComplete);
    if (!entry) return null;
    const { told, device, shown } = hand;
    const selection = chooseSelection(hand);
    const description = `Notes ${hand.number}`;
    const names = reach(hand, entry, selection);
    // The rider changes the uncompleted days. Another device may have ticked one off, and it may lack the description then.
    const isDone = (name: string) =>
      name !== entryName(entry) && told.possibleValues(`${name}: is done`).includes('true');
    // Reporting these as failed keeps both outcomes possible, the old notes and the new ones. "Not
    // sent" would remove the change again, and "saved" would demand the new notes.
    told.begin(device.name, shown, changed(names.filter(isDone), ': notes', description))('failed');
    // The chosen entry is never counted as done, so at least one name remains. If four days are
    // reached and one of the later ones may be ticked off, three are predicted firmly and one is
    // left open.
    const uncompleted = names.filter((name) => !isDone(name));
    return hand.change(changed(uncompleted, ': notes', description), () =>
      saveForm(hand, entry, { description }, selection),
    );
  },

  async 'moves an entry'(hand) {
    // Occurrences are left out because `entryName` receives their day as well as their name, while
    // the prediction below uses a name taken before the move.
    const entry = anyEntry(hand, ({ name }) => !isOccurrence(name));
    if (!entry) return null;
    const date = someDay(hand);
    return hand.change({ [`${entryName(entry)}: day`]: dayIdOf(date) }, () =>
      saveForm(hand, entry, { date }, UpdateSelection.ThisOnly),
    );
  },

  async 'ticks an entry off'(hand) {
    const entry = anyEntry(hand, ({ workoutRecordId }) => !workoutRecordId);
    if (!entry) return null;
    // The step also takes a tick back. The new state is worked out once, before saving, so a
    // repeated attempt asks for the same state instead of reversing it. Entries with a workout
    // record are left alone.
    const isDone = !entry.isManualComplete;
    return hand.change(changed([entryName(entry)], ': is done', String(isDone)), () =>
      scheduling(hand).updatePlannedActivityIsComplete(entry, isDone),
    );
  },

  async 'deletes an entry'(hand) {
    const entry = anyEntry(hand);
    if (!entry) return null;
    const selection = chooseSelection(hand);
    // The names are collected before the deletion, while the series can still be looked up. For an
    // entry outside any series the drawn selection makes no difference, since `reach` yields that
    // entry alone.
    return hand.change(toEach(reach(hand, entry, selection), '', undefined), () =>
      entry.isRecurring
        ? scheduling(hand).deleteRecurrence(entry, selection)
        : scheduling(hand).deletePlannedActivity(entry),
    );
  },

  'adds a note'(hand) {
    const [id, name, date] = [crypto.randomUUID(), `Note ${hand.number}`, someDay(hand)];
    const form = { id, name, typeId: AnnotationTypes.Note, date, description: '' };
    return hand.change({ [name]: 'there', [`${name}: day`]: dayIdOf(date) }, ({ container }) =>
      container.get(AnnotationEditingService).addAnnotation(form),
    );
  },

  'changes a note': changeNote(({ number }) => ['text', { description: `Text ${number}` }]),

  'moves a note': changeNote((hand) => ['day', { date: someDay(hand), endDate: undefined }]),

  async 'deletes a note'(hand) {
    const note = anyNote(hand);
    return (
      note &&
      hand.change({ [note.title]: undefined }, async ({ container }) => {
        // Throwing makes `hand.change` record a failure, so the note may be there or gone. Without
        // it, the callback would resolve with undefined, which counts as saved, and a note that is
        // still there would be reported as a fault.
        if (!(await container.get(AnnotationEditingService).deleteAnnotation(note))) throw new Error('Not deleted');
      })
    );
  },
};
