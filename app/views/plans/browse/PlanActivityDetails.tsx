/*
 * Draws the side panel for a single planned activity from its prop alone, with no loading and no
 * state of its own. The activity's type picks the title icon and decides which figures appear, so
 * a swim is described by its distance and other types by their duration. PlanWeekDetails opens
 * this component and uses the exported key to find out whether it is already showing.
 */
import type { GlyphName } from '@app/components/icons/unicodes';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import { durationAsTime } from '@app/core/units/clockTexts';
import type { PlanActivity } from '@app/domain/plans/catalogue/PlanWeek';
import { writePlannedDistance } from '@app/domain/scheduling/plannedDistance';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { DetailsDataGroup, WorkoutDetailsTitle } from '@app/widgets/details/detailsTexts';
import { StyleSheet, View } from 'react-native';

/**
 * The panel's own sidePanelKey and the slide-out calls in PlanWeekDetails have to share this
 * value, or an open panel is not recognised.
 */
export const PLAN_ACTIVITY_KEY = 'PlanActivityDetails';

/**
 * A type missing from this map gives undefined, and the title icon then falls back to the bicycle.
 */
const ICONS: Partial<Record<ActivityType, GlyphName>> = {
  [ActivityType.Running]: 'run',
  [ActivityType.Swimming]: 'swim',
  [ActivityType.Other]: 'bar-graph',
};

/** The panel of a plan's swim, run or other activity that is not a workout. */
export function PlanActivityDetails({ planActivity }: { readonly planActivity: PlanActivity }) {
  useSubscribeToLanguageChanges();
  const { type, name, description, duration, distance, tss } = planActivity;
  const isSwim = type === ActivityType.Swimming;
  // A swim whose distance is 0 or absent gets no figure. The ternary yields null there, because a
  // bare 0 would be rendered as text outside a Text element.
  return (
    <BasicSidePanel
      scroll
      fullSize
      title={tStr('Planned')}
      titleIcon={ICONS[type] ?? 'bicycle'}
      sidePanelKey={PLAN_ACTIVITY_KEY}
      footer={{ type: 'back-only' }}
    >
      <View style={styles.inset}>
        <WorkoutDetailsTitle text={name} />
      </View>
      <View style={styles.figures}>
        {!isSwim && (
          <DetailsDataGroup
            variant="secondary"
            label={tStr('Duration')}
            metric={durationAsTime(duration)}
            numberFormat={false}
          />
        )}
        {type === ActivityType.Running && tss > 0 && (
          <DetailsDataGroup variant="secondary" label={tStr('TSS')} metric={tss} />
        )}
        {isSwim && distance ? (
          <DetailsDataGroup
            variant="secondary"
            label={tStr('Distance')}
            metric={writePlannedDistance(type, distance)}
            numberFormat={false}
          />
        ) : null}
      </View>
      {description ? <ContentRenderer name={tStr('Description')} content={description} style={styles.inset} /> : null}
    </BasicSidePanel>
  );
}

const styles = StyleSheet.create({
  inset: { padding: 24 },
  figures: { flexDirection: 'row', gap: 1 },
});
