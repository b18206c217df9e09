/*
 * Draws one entry in a list of proposed plan changes, and tells how high that entry will be. A
 * pair is shown in one of three ways: a removed activity with a toggle to keep it, an unchanged
 * activity dimmed, or an original beside its adapted version. The height is worked out from
 * constants and not measured, so it has to follow the same cases and sizes as the drawing.
 */
import { Icon } from '@app/components/icons/Icon';
import { CapsLabel } from '@app/components/text/CapsLabel';
import { useContainer } from '@app/core/container/useContainer';
import { ActivityType } from '@app/core/enumerations';
import { tStr } from '@app/core/translation/tStr';
import type { PlannedActivity } from '@app/domain/calendar/PlannedActivity';
import type { AdaptPair } from '@app/domain/plans/adaptation/adaptPairs';
import { PlanAdaptationViewModel } from '@app/domain/plans/adaptation/PlanAdaptationViewModel';
import { ITEM_SPACING, TODAY_FOOTER_KESTREL_HEIGHT, WORKOUT_HEIGHT } from '@app/widgets/calendar-cards/cardHeights';
import { PlannedActivityCard, type PlannedActivityCardProps } from '@app/widgets/calendar-cards/PlannedActivityCard';
import { RestDayCard } from '@app/widgets/calendar-cards/RestDayCard';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';

const ROW_HEIGHT = WORKOUT_HEIGHT + ITEM_SPACING;
const HEADING_HEIGHT = 28;
const PORTRAIT_HEIGHT = 171;
/** A tablet's panel is narrower than a phone, and the calendar's picture would crowd out the name. */
const PICTURE = isTablet ? { width: 64, height: 48 } : undefined;
const ARROW_SIZE = 16;
/**
 * On a tablet the two cards are stacked with the arrow and its margin between them. On a phone
 * they stand side by side, so one heading and one portrait card decide the height. The terms
 * mirror the styles at the end and must change together with them.
 */
const ADAPTED_HEIGHT = isTablet
  ? 2 * ROW_HEIGHT + ARROW_SIZE + ITEM_SPACING
  : HEADING_HEIGHT + PORTRAIT_HEIGHT + ITEM_SPACING;

/**
 * Tests for deletion first, as the card does. A different order could reserve the wrong space for
 * a pair that is deleted and also has a toActivity.
 */
export function pairHeight({ toActivity, isFromDeleted }: AdaptPair): number {
  if (isFromDeleted) return ROW_HEIGHT + TODAY_FOOTER_KESTREL_HEIGHT;
  return toActivity ? ADAPTED_HEIGHT : ROW_HEIGHT;
}

/** A planned activity that stays, that would be removed, or that would become another. */
export const AdaptActivityCard = observer(function AdaptActivityCard({ pair }: { readonly pair: AdaptPair }) {
  // The choice to keep a removed workout lives in this view model and not in the card. As an
  // observer, the card is drawn again when the set read below changes.
  const viewModel = useContainer(PlanAdaptationViewModel);
  const { fromActivity, toActivity, isFromDeleted } = pair;
  if (isFromDeleted) {
    return (
      <ActivityCard
        plannedActivity={fromActivity}
        isDeleted
        keepToggle={viewModel.deletedWorkoutsToKeep.has(fromActivity.id)}
        onDeletedChanged={() => viewModel.toggleWorkoutToKeep(fromActivity.id)}
      />
    );
  }
  if (!toActivity) return <ActivityCard plannedActivity={fromActivity} isDimmed />;
  return (
    <View testID="adaptedActivity" style={!isTablet && styles.sideBySide}>
      <Version activity={fromActivity} heading={tStr('Original')} hint={tStr('Original workout details')} />
      <Icon
        name={isTablet ? 'arrow-tail-thick-down' : 'arrow-tail-thick-right'}
        size={ARROW_SIZE}
        color="red2"
        allowFontScaling={false}
        style={styles.arrow}
      />
      <Version activity={toActivity} heading={tStr('Adapted')} hint={tStr('Adapted workout details')} />
    </View>
  );
});

/**
 * A tablet draws no visible heading, so there the accessibility label alone tells the original
 * from the adapted version.
 */
function Version(props: { readonly activity: PlannedActivity; readonly heading: string; readonly hint: string }) {
  const { activity, heading, hint } = props;
  const card = {
    plannedActivity: activity,
    nameAccessibilityLabel: `${heading}, ${activity.name}`,
    accessibilityProps: { accessibilityHint: hint },
  };
  if (isTablet) return <ActivityCard {...card} />;
  return (
    <View style={styles.version}>
      <CapsLabel text={heading} level="small" color="grey9" allowFontScaling={false} style={styles.heading} />
      <ActivityCard {...card} orientation="portrait" style={styles.portrait} />
    </View>
  );
}

/**
 * Rest days go to a card of their own, which receives only the dimming, orientation and style. A
 * toggle or accessibility label passed for a rest day is therefore not used.
 */
function ActivityCard(props: PlannedActivityCardProps) {
  const { plannedActivity, orientation, isDimmed, style } = props;
  if (plannedActivity.type === ActivityType.Rest)
    return <RestDayCard isAdaptation isDimmed={isDimmed} orientation={orientation} style={style} />;
  // The props are spread first, so the fixed settings after them win over anything the caller
  // passes.
  return <PlannedActivityCard {...props} pictureSize={PICTURE} hideFooter hasDetailPress needsAdaptation={false} />;
}

/**
 * The fixed heights and the clipping in portrait keep a long name from growing past what
 * pairHeight reserved. Equal flex gives both versions the same width on either side of the arrow.
 */
const styles = StyleSheet.create({
  sideBySide: { flexDirection: 'row', columnGap: 2 },
  version: { flex: 1 },
  heading: { height: HEADING_HEIGHT, lineHeight: HEADING_HEIGHT },
  portrait: { height: PORTRAIT_HEIGHT, overflow: 'hidden' },
  arrow: { alignSelf: 'center', lineHeight: ARROW_SIZE, marginBottom: isTablet ? ITEM_SPACING : 0 },
});
