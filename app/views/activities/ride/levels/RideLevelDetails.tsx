/*
 * Loads the rating of one ride from RidegradeService and shows it as up to two blocks, prescribed
 * and performed, each with a primary zone and a list of secondary ones. Nothing is rendered until
 * a rating is there.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import type { WorkoutLevels } from '@app/domain/levels/RidegradeEndpoint';
import { RidegradeService } from '@app/domain/levels/RidegradeService';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { LevelList, LevelRow } from './levelRows';

/** How hard the ride was meant to be in each zone and how hard it was, as the web service rates it. */
export const RideLevelDetails = observer(function RideLevelDetails({ rideId }: { readonly rideId: string }) {
  // The hooks stand before the early return, as React needs the same hooks on each render. The
  // screen view is therefore reported even for a ride that turns out to have no rating.
  useSendScreenViewEvent('activity');
  const ridegrades = useContainer(RidegradeService);
  // The loader takes the id as an argument instead of closing over rideId, so it asks for the ride
  // that useLoaded was given.
  const { value: levels } = useLoaded(rideId, (id) => ridegrades.getRideLevel(id));
  if (!levels) return null;
  // A ride may have no prescribed level, in which case only the performance block appears.
  return (
    <View style={styles.box}>
      <Heading text="Ridegrades V2" level="7" />
      {levels.prescribed && <Levels title={tStr('Prescribed')} levels={levels.prescribed} />}
      <Levels title={tStr('Performance')} levels={levels.performance} />
    </View>
  );
});

const Levels = observer(function Levels(props: { readonly title: string; readonly levels: WorkoutLevels }) {
  const { primary, secondary } = props.levels;
  // Secondary rows are keyed by zone, so a zone may occur only once in that list. If it is empty,
  // LevelList hides the title as well.
  return (
    <View>
      <Heading text={props.title} level="8" />
      <LevelList title={tStr('Primary Progression')}>
        <LevelRow {...primary} />
      </LevelList>
      <LevelList title={tStr('Secondary Progressions')}>
        {secondary.map((level) => (
          <LevelRow key={level.zone} {...level} />
        ))}
      </LevelList>
    </View>
  );
});

const styles = StyleSheet.create({
  box: { gap: 16, padding: 16, borderWidth: 1, borderRadius: 2, borderColor: colors.grey5 },
});
