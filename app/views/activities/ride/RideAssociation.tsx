/*
 * Shows which planned activity a completed ride is matched with, as a card that cannot be pressed,
 * or a text when there is no match.
 */
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import { useGetOriginalWorkoutPoints } from '@app/widgets/pictures/useGetOriginalWorkoutPoints';
import { WorkoutCard } from '@app/widgets/workout-card/WorkoutCard';
import { observer } from 'mobx-react-lite';
import { Association } from '../association/Association';

export const RideAssociation = observer(function RideAssociation({ ride }: { readonly ride: WorkoutRecord }) {
  return (
    <Association
      completed={ride}
      renderMatch={(matched) => <PlannedCard planned={matched} />}
      noMatchText={tStr('No associated ride...')}
      unplannedText={tStr('unplanned ride')}
    />
  );
});

/**
 * Kept outside the component, so that the card gets the same object on every render.
 */
const STILL_CARD = { hideBorder: true, disabled: true };

const PlannedCard = observer(function PlannedCard({ planned }: { readonly planned: PlannedActivity }) {
  const { lazyPartialWorkout: workout, racePriority, openType } = planned;
  // As long as the planned activity has no partial workout to read, it is treated as an inside
  // one.
  const points = useGetOriginalWorkoutPoints(planned.workoutId, workout?.isOutside ?? false);
  // Without a workout the planned activity itself fills the card. Progression info is left out for
  // a test and for a race.
  return (
    <WorkoutCard
      item={workout ?? planned}
      points={points}
      racePriority={racePriority}
      openType={openType}
      showProgressionInfo={!workout?.isTest && !racePriority}
      showOutsideImage
      hideFooter
      cardProps={STILL_CARD}
    />
  );
});
