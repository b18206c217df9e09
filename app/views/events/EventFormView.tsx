/*
 * Runs the steps of adding or editing an event. One EventFormManager, made on the first render,
 * holds the values of all steps and says by its currentFormIndex which form is drawn: the event
 * itself, the legs of a triathlon or the stages of a stage race. The first form either moves on to
 * the further form or saves at once, and every path to saving ends in the same save function,
 * which sends manager.event through the side panel's submission state.
 */
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { useContainer } from '@app/core/container/useContainer';
import { toStoredDay, todayOf } from '@app/core/dates/StoredDay';
import { RacePriority } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { earliestDay, type EventDateRules } from '@app/domain/events/eventValidation';
import { MemberService } from '@app/domain/member/MemberService';
import { isStageRace, isTriathlon } from '@app/domain/scheduling/PlanEvent';
import type { EventFormViewProps } from '@app/slots/scheduling';
import { observer } from 'mobx-react-lite';
import moment from 'moment';
import { useState } from 'react';
import { EventForm } from './EventForm';
import { EventFormManager, STAGE_RACE_FORM_INDEX, TRIATHLON_FORM_INDEX } from './model/EventFormManager';
import { StageRaceForm } from './StageRaceForm';
import { TriathlonForm } from './TriathlonForm';

/**
 * Collects the limits for the day. Without a minDate from the caller, the earliest day is worked
 * out from today in the member's time zone, and editedId is undefined for a new event.
 */
function dateRulesOf(props: EventFormViewProps, timezoneId: string): EventDateRules {
  const today = todayOf({ timezoneId });
  const { minDate = earliestDay(today), existingEvents = [], existingPlans = [], event } = props;
  return { today, minDate: toStoredDay(minDate), existingEvents, existingPlans, editedId: event?.id };
}

/**
 * Keeps a stored event within its kind: a stage race cannot change type at all, a triathlon can
 * only become another triathlon, and a single event another single one. An event that is not
 * stored yet is free to become anything.
 */
function typeLimitsOf({ event, isStored }: EventFormViewProps) {
  if (!event || !isStored) return {};
  if (isStageRace(event.type)) return { isEventTypeDisabled: true };
  return { disciplinePickerType: isTriathlon(event.type) ? 'triathlon-only' : 'single-only' } as const;
}

/** Shows an event's own form, then those of its legs or stages, and passes on the finished event. */
export const EventFormView = observer(function EventFormView(props: EventFormViewProps) {
  const { event, onSave, deleteEvent } = props;
  const { timezoneId, current: member } = useContainer(MemberService);
  // The initialiser runs once, so today and the limits stay fixed while the form is open. Later
  // changes of the props reach neither the rules nor the manager.
  const [rules] = useState(() => dateRulesOf(props, timezoneId));
  const [manager] = useState(() => new EventFormManager(props, rules, member?.isMetric));
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  // manager.event is read when the submission runs, so it contains the latest input of every step.
  const save = () => void runFormSubmitFn(() => onSave(manager.event));

  const further = { manager, sidePanelState, onSave: save };
  // These returns must stay below all the hooks above, as React needs the same hooks on each
  // render.
  if (manager.currentFormIndex === TRIATHLON_FORM_INDEX) return <TriathlonForm {...further} />;
  if (manager.currentFormIndex === STAGE_RACE_FORM_INDEX) {
    return <StageRaceForm {...further} minDate={rules.minDate} deleteEvent={deleteEvent} />;
  }

  const { eventForm, hasFurtherForm } = manager;
  const saveText = event ? tStr('Save') : tStr('Add');
  const isMain = eventForm.values.race === RacePriority.A;
  // A race of priority A keeps the full lead time, others may be a week earlier, and none before
  // tomorrow. With today 10 June and a minDate of 14 June, an A race starts at 14 June; a B race
  // would get 7 June, which the max below lifts to 11 June. The clones matter because moment
  // changes a date in place.
  const firstDay = isMain ? rules.minDate : rules.minDate.clone().subtract(1, 'week');
  return (
    <EventForm
      hasBack
      {...typeLimitsOf(props)}
      eventForm={eventForm}
      isChanged={manager.isChanged}
      title={event ? tStr('Edit Event') : tStr('Add Event')}
      minDate={moment.max(rules.today.clone().add(1, 'day'), firstDay)}
      sidePanelState={sidePanelState}
      submitButtonText={hasFurtherForm ? tStr('Next') : saveText}
      onSubmit={hasFurtherForm ? () => manager.showFurtherForm() : save}
    />
  );
});
