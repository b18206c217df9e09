/*
 * Shows which planned activity belongs to a completed one. Association picks the case: it hands a
 * match to renderMatch, which draws the plan's figures, or falls back on one of the two texts
 * given here.
 */
import { Divider } from '@app/components/feedback/Divider';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { tStr } from '@app/core/translation/tStr';
import { formatClock } from '@app/core/units/clockTexts';
import type { Activity } from '@app/data/entities/Activity';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import { DataGroup } from '@app/widgets/workout-card/dataGroups';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { Association } from '../association/Association';

export const AssociatedActivity = observer(function AssociatedActivity({ activity }: { readonly activity: Activity }) {
  return (
    <Association
      completed={activity}
      renderMatch={(matched) => <PlannedActivityStats planned={matched} />}
      noMatchText={tStr('No associated activity...')}
      unplannedText={tStr('unplanned activity')}
    />
  );
});

/**
 * A missing estimate is written as 0 and others are rounded, so 41.6 reads 42. Notes that are
 * missing or empty leave out the divider as well, so no line is drawn above nothing.
 */
const PlannedActivityStats = observer(function PlannedActivityStats(props: { readonly planned: PlannedActivity }) {
  // Read from an observable plan inside an observer of its own, so a change to the plan redraws
  // this block without redrawing AssociatedActivity.
  const { name, duration, estimatedTss, notes } = props.planned;
  return (
    <View role="group" aria-label={name} style={styles.plan}>
      <Heading text={name} level="8" />
      <View style={styles.figures}>
        <DataGroup label={tStr('ESTIMATED DURATION')} metric={formatClock(duration.asMilliseconds(), 'hh:mm:ss')} />
        <DataGroup label={tStr('ESTIMATED TSS')} metric={String(Math.round(estimatedTss ?? 0))} />
      </View>
      {notes ? (
        <>
          <Divider color="grey5" />
          <BodyText text={notes} level="micro" />
        </>
      ) : null}
    </View>
  );
});

const styles = StyleSheet.create({
  plan: { padding: 12, gap: 8 },
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 8 },
});
