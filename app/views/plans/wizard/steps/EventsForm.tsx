/*
 * Lets the rider gather the events of the plan, or go on without them. The list is read from the
 * shared blueprint form, and adding or editing happens in a side panel that hands the finished
 * event back. Changes go through the form, which also supplies the error that blocks the next
 * step. As the components are observers, a change in the form redraws the list and its buttons.
 */
import { FormNotification } from '@app/components/forms/FormNotification';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { Transitioner } from '@app/components/wizard/Transitioner';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { isStageRace, type PlanEvent } from '@app/domain/scheduling/PlanEvent';
import { EventFormView, type EventFormViewProps } from '@app/slots/scheduling';
import { SwitchRow } from '@app/widgets/details/switches';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import moment from 'moment';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useBlueprint } from '../BlueprintContext';
import { BlueprintField, BlueprintFooterButton, BlueprintPage } from '../BlueprintPage';
import { useQuestion } from '../useQuestion';
import { EventCard } from './EventCard';
import { NoEventsForm } from './NoEventsForm';

/**
 * The view number picks a child by position, so the order of the two pages must match it: 0 for
 * the events, 1 for the page without events.
 */
export const EventsFormManager = observer(function EventsFormManager() {
  const { steps } = useBlueprint();
  return (
    <Transitioner view={steps.isNoEventsPageChosen ? 1 : 0}>
      <EventsForm />
      <NoEventsForm />
    </Transitioner>
  );
});

const EventsForm = observer(function EventsForm() {
  const blueprint = useBlueprint();
  const panels = useContainer(SidePanelService);
  const ask = useQuestion();
  // Asks for the calendar's events when the page mounts, and again only for another blueprint. The
  // promise is not awaited, and void keeps the effect from returning it as a cleanup.
  useEffect(() => void blueprint.offerCalendarEvents(), [blueprint]);

  const { form, steps } = blueprint;
  const { events, startDate, existingPlans, addOpeners } = form.values;
  const error = form.eventsError;

  // Opens the panel for a new event when start is empty, otherwise for the given event or stage. A
  // new event gets no deleteEvent. The earliest date is a week after the start but not before
  // today: a plan starting in 3 days allows day 10, while one that began 10 days ago allows today.
  // The start is cloned because add would change the form's own date.
  const openForm = (start: Pick<EventFormViewProps, 'event' | 'startsOnStages' | 'currentStageFormId'>) =>
    panels.openPrimary(EventFormView, {
      ...start,
      isStored: start.event && form.isExistingEvent(start.event),
      minDate: moment.max(startDate.clone().add(1, 'week'), blueprint.today),
      existingEvents: events,
      existingPlans,
      deleteEvent: start.event && ((id) => form.deleteEvent(id)),
      onSave: async (event) => {
        // The event is stored before the panels close, and then returned to the form view that
        // awaits it.
        form.setEvent(event);
        panels.closeAll();
        return event;
      },
    });
  // The event stays in the form until the rider confirms.
  const askToDelete = ({ id }: PlanEvent) =>
    ask({
      title: tStr('Delete Event'),
      message: tStr('Are you sure you want to delete this event? This cannot be undone.'),
      primaryLabel: tStr('Delete'),
      clickEvent: 'delete',
      onConfirm: () => form.deleteEvent(id),
    });

  // An empty list offers the way past events and makes adding the main button. With events, Next
  // takes that place and stays disabled while there is an error.
  const isEmpty = events.length === 0;
  const buttons = (
    <>
      {isEmpty && (
        <BlueprintFooterButton
          type="secondary"
          text={isTablet ? tStr('No Events') : tStr('Skip')}
          onPress={() => steps.chooseNoEventsPage(true)}
        />
      )}
      <BlueprintFooterButton
        type={isEmpty ? 'primary' : 'secondary'}
        icon="plus"
        text={tStr('Add Event')}
        onPress={() => openForm({})}
      />
      {!isEmpty && (
        <BlueprintFooterButton text={tStr('Next')} isDisabled={!!error} onPress={() => void blueprint.submitGoal()} />
      )}
    </>
  );
  // Editing a stage race opens the form with its last stage as the current one, or with none if it
  // has no stages.
  return (
    <BlueprintPage
      title={tStr('Events')}
      description={tStr(
        'An effective training plan is centered around your goals and prioritizing your events is the first step.',
      )}
      buttons={buttons}
    >
      {error && <FormNotification type="error" text={error} />}
      <View style={{ gap: 16 }}>
        {events.map((event) => (
          <EventCard
            key={event.id}
            event={event}
            onEdit={() =>
              openForm({ event, currentStageFormId: isStageRace(event.type) ? event.stages.at(-1)?.id : undefined })
            }
            onDelete={() => askToDelete(event)}
            onStageAdd={() => openForm({ event, startsOnStages: true })}
            onStageEdit={({ id }) => openForm({ event, startsOnStages: true, currentStageFormId: id })}
          />
        ))}
      </View>
      {!isEmpty && (
        <BlueprintField>
          <SwitchRow
            label={tStr('Add openers to A and B races')}
            value={addOpeners}
            onValueChange={(isOn) => form.updateValues({ addOpeners: isOn })}
          />
        </BlueprintField>
      )}
    </BlueprintPage>
  );
});
