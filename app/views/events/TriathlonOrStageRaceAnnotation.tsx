/*
 * Opens the event form for a triathlon or stage race that is already in the calendar, and handles
 * its update and deletion. The form starts from a snapshot of the annotation, but an update lays
 * the form's values over the annotation as it is by then, so that changes arriving in the meantime
 * survive. The panels close only when the update reports success.
 */
import { useSidePanelState } from '@app/components/forms/useSidePanelState';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { durationOf } from '@app/core/dates/DateTime';
import { CustomPlanDiscipline, StressEstimateType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { StageEventData } from '@app/data/entities/Annotation';
import { AnnotationApiService } from '@app/domain/annotations/AnnotationApiService';
import type { Annotation } from '@app/domain/calendar/Annotation';
import { findDiscipline } from '@app/domain/events/disciplines';
import { ActivitySchedulingService } from '@app/domain/scheduling/ActivitySchedulingService';
import { convertIntensityValueToIntensity } from '@app/domain/scheduling/effort';
import type { EventFormValues } from '@app/domain/scheduling/PlanEvent';
import { useDeletionQuestion } from '@app/widgets/scheduling/useDeletionQuestion';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { EventForm } from './EventForm';
import { EventFormState } from './model/EventFormState';

interface RaceProps {
  readonly annotation: Annotation;
  readonly race: StageEventData;
}

/**
 * Translates the stored race into form values. It is used twice, for the opening values and for
 * the newest ones at saving, and both must be built alike for the merge to compare like with like.
 */
function valuesOf({ annotation, race }: RaceProps): Partial<EventFormValues> {
  // An estimate given as TSS becomes the 'custom' intensity, and any other type is converted from
  // its number. A missing duration becomes zero, and missing notes or group id become undefined.
  const { stressEstimateType, stressEstimateValue } = race;
  return {
    eventId: annotation.plannedActivityGroupId ?? undefined,
    name: race.name,
    type: race.isTri ? findDiscipline(race.discipline)?.value : CustomPlanDiscipline.StageRace,
    targetDiscipline: findDiscipline(race.targetDiscipline)?.value,
    race: race.racePriority,
    date: annotation.date,
    duration: race.duration ?? durationOf(0),
    description: race.notes ?? undefined,
    intensity:
      stressEstimateType === StressEstimateType.Tss ? 'custom' : convertIntensityValueToIntensity(stressEstimateValue),
    tss: stressEstimateValue,
  };
}

/**
 * Mounted only once the race data is there, since the form state below is created a single time
 * and would not pick up data that came later.
 */
function EditRace({ annotation, race }: RaceProps) {
  useSubscribeToLanguageChanges();
  const scheduling = useContainer(ActivitySchedulingService);
  const api = useContainer(AnnotationApiService);
  const closePanels = useClosePanels();
  const ask = useDeletionQuestion();
  // Stays the same object when the annotation changes, so a refresh from elsewhere does not
  // overwrite what is being typed.
  const [eventForm] = useState(() => new EventFormState(valuesOf({ annotation, race })));
  const { sidePanelState, runFormSubmitFn } = useSidePanelState();
  const { isTri } = race;

  const update = async () => {
    // The merge is passed as a function so that it can run late, after the scheduling service has
    // refreshed the annotation. Computed here in advance, it would send back outdated values for
    // fields the rider never touched. If the annotation has lost its stage data by then, the race
    // from the last render stands in.
    const saved = await scheduling.updateStageEvent(eventForm.values.eventId, () =>
      eventForm.valuesOver(valuesOf({ annotation, race: annotation.stageEventData ?? race })),
    );
    // On a falsy result the panel stays open with the input intact. The result is also returned,
    // as runFormSubmitFn receives it.
    if (saved) closePanels();
    return saved;
  };
  const askToDelete = () =>
    ask({
      title: isTri ? tStr('Delete this Triathlon Race?') : tStr('Delete this Stage Race?'),
      text: isTri
        ? tStr('Are you sure you want to delete this triathlon race? This action cannot be undone.')
        : tStr('Are you sure you want to delete this stage race? This action cannot be undone.'),
      // The kind passed on must agree with the question above, which is worded by the same flag.
      remove: () => api.deletePlannedGroupActivity(annotation, isTri ? 'triathlon' : 'stageRace'),
    });

  // A stage race has its type locked, while a triathlon may switch to another triathlon. onSubmit
  // ignores the values it is offered, because update merges them itself.
  return (
    <EventForm
      eventForm={eventForm}
      title={tStr('Edit Event')}
      submitButtonText={tStr('Update')}
      disciplinePickerType={isTri ? 'triathlon-only' : 'all'}
      isEventTypeDisabled={!isTri}
      sidePanelState={sidePanelState}
      onSubmit={() => void runFormSubmitFn(update)}
      onDelete={askToDelete}
    />
  );
}

/** Edits a triathlon or a stage race as a whole. Its legs or stages are edited on their own days. */
export const TriathlonOrStageRaceAnnotation = observer(function TriathlonOrStageRaceAnnotation({
  annotation,
}: Pick<RaceProps, 'annotation'>) {
  // Until the stage data is present, a loading panel takes the form's place.
  const race = annotation.stageEventData;
  return race ? (
    <EditRace annotation={annotation} race={race} />
  ) : (
    <BasicSidePanel loading title={tStr('Edit Event')} />
  );
});
