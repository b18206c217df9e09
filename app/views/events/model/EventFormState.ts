/*
 * Holds the values of an event's own form and decides which of them are required for its
 * discipline. A change is merged into the draft first and then passed to the owner, which can so
 * bring the other steps into line with it.
 */
import { type DateTime, durationOf } from '@app/core/dates/DateTime';
import { CustomPlanDiscipline, RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { validateDuration, validateIntensity, validateName, validateTss } from '@app/domain/events/eventValidation';
import { type EventFormValues, isStageRace, isTriathlon } from '@app/domain/scheduling/PlanEvent';
import { Draft } from './Draft';

/**
 * Gives the error text, or `undefined` for a day that is allowed.
 */
type DayRule = (date: DateTime | undefined, race: RacePriority) => string | undefined;

const anyDay: DayRule = (date) => (date ? undefined : tStr('Please select a date.'));

/**
 * Defaults replace only absent fields, so a stored event keeps its id. The type has no default,
 * which leaves the choice to the rider.
 */
export function createEventFormValues(fields: Partial<EventFormValues> = {}): EventFormValues {
  return {
    ...fields,
    eventId: fields.eventId ?? crypto.randomUUID(),
    name: fields.name ?? '',
    race: fields.race ?? RacePriority.A,
    targetDiscipline: fields.targetDiscipline ?? CustomPlanDiscipline.RollingRoadRace,
  };
}

function validateEvent({ name, type, race, date, duration, intensity, tss }: EventFormValues, validateDay: DayRule) {
  const general = {
    name: validateName(name),
    type: type === undefined ? tStr('Please select a discipline.') : undefined,
  };
  // The stages of a stage race carry its days and its effort, and the legs of a triathlon its durations.
  if (isStageRace(type)) return general;
  // Intensity and TSS share one key, and the TSS is checked only when the intensity has no error.
  return {
    ...general,
    date: validateDay(date, race),
    duration: isTriathlon(type) ? undefined : validateDuration(duration),
    intensity: validateIntensity(intensity) ?? validateTss(tss),
  };
}

export interface EventFormOptions {
  readonly validateDay?: DayRule;
  /** Receives the fields that have changed. */
  readonly onChange?: (changes: Partial<EventFormValues>) => void;
}

/** The first step of every event. */
export class EventFormState extends Draft<EventFormValues> {
  private readonly onChange: EventFormOptions['onChange'];

  constructor(fields: Partial<EventFormValues>, { validateDay = anyDay, onChange }: EventFormOptions = {}) {
    super(createEventFormValues(fields), (values) => validateEvent(values, validateDay));
    this.onChange = onChange;
  }

  /**
   * The values must be updated before `onChange`, whose receiver may read them back, as the
   * prefilling of the legs does. It gets the changes as passed in, without the zero duration that
   * a triathlon is given.
   */
  readonly change = (changes: Partial<EventFormValues>): void => {
    this.updateValues(isTriathlon(changes.type) ? { ...changes, duration: durationOf(0) } : changes);
    this.onChange?.(changes);
  };
}
