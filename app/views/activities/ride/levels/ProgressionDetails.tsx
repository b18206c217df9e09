/*
 * Shows how a ride moved the rider's levels, as lists of before and after rows under a dated
 * heading. An ordinary ride gets its own zone first, taken from the scored result, then the other
 * zones that rose. A ramp test gets one untitled list of all the changes it is given. Both share
 * the same frame, and LevelList drops a list that ends up without rows.
 */
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useDateFormatter } from '@app/components/translation/useDateFormatter';
import { hasRungmarkChanged, hasRungmarkIncreased } from '@app/core/training/levels';
import { tStr } from '@app/core/translation/tStr';
import type { ActivityProgression } from '@app/data/entities/plainEntities';
import type { WorkoutRecord } from '@app/domain/rides/WorkoutRecord';
import {
  useProgressionOrder,
  useRampTestProgressionChanges,
  useSecondaryProgressionChanges,
} from '@app/widgets/levels/levelHooks';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { LevelChangeRow, LevelList } from './levelRows';

interface RideProps {
  readonly ride: WorkoutRecord;
}

/** The change in the ride's own zone, and the gains in others. */
export const ProgressionDetails = observer(function ProgressionDetails(
  props: RideProps & { readonly scored: ActivityProgression },
) {
  // The scored result names its levels differently from RungmarkChange, so they are renamed here
  // to fit LevelChangeRow.
  const { progressionId, levelBeforeActivity: fromRungmark, levelAfterActivity: toRungmark } = props.scored;
  // A level that is absent or 0 on either side is dropped, so a zone going from 0 to 2.1 is not
  // listed as a gain. While the hook has no value yet, gains is undefined and the secondary list
  // stays hidden.
  const gains = useSecondaryProgressionChanges(props.ride.id)?.filter(
    ({ fromRungmark: from, toRungmark: to }) => from && to && hasRungmarkIncreased(from, to),
  );
  return (
    <Progressions ride={props.ride}>
      <LevelList title={tStr('Primary Progression')}>
        <LevelChangeRow change={{ progressionId, fromRungmark, toRungmark }} />
      </LevelList>
      <LevelList title={tStr('Secondary Progressions')}>
        {gains?.map((change) => (
          <LevelChangeRow key={change.progressionId} change={change} />
        ))}
      </LevelList>
    </Progressions>
  );
});

/** A new FTP moves the levels of all zones. Nothing is shown if none has moved. */
export const RampTestProgressionDetails = observer(function RampTestProgressionDetails({ ride }: RideProps) {
  const changes = useRampTestProgressionChanges(ride.id, useProgressionOrder());
  // An absent level counts as 0 in this test. One moved zone is enough to show the whole list,
  // including rows for zones that stayed the same.
  if (!changes?.some(({ fromRungmark, toRungmark }) => hasRungmarkChanged(fromRungmark ?? 0, toRungmark ?? 0)))
    return null;
  return (
    <Progressions ride={ride}>
      <LevelList>
        {changes.map((change) => (
          <LevelChangeRow key={change.progressionId} change={change} />
        ))}
      </LevelList>
    </Progressions>
  );
});

/**
 * The note tells the rider that the levels are those from the day of the ride, which may differ
 * from the current ones.
 */
function Progressions({ ride, children }: RideProps & { readonly children: ReactNode }) {
  const displayDate = useDateFormatter().withLocaleAndTz(ride.dateTime, 'ddd, ll');
  const note = tStr({
    id: 'This data is time relevant to when it was completed on {displayDate}',
    values: { displayDate },
  });
  return (
    <View testID="progressions">
      <Heading text={tStr('Progressions')} level="7" />
      <BodyText text={note} level="micro" color="grey9" style={{ marginTop: 4, lineHeight: 18 }} />
      {children}
    </View>
  );
}
