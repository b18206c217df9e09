/*
 * Loads one plan by its id and lays it out as heading, weekly figures, description and weeks. The
 * result passes through failure, loading and absent states before anything of the plan is drawn.
 * Whether actions are given decides the rest of the layout: with them the view is a primary screen
 * with a schedule button and a masters toggle, without them a secondary one that only informs.
 * Each week is handed to PlanWeekDetails with the same variant, which there decides how its cards
 * open their details.
 */
import { UrlService } from '@app/api/UrlService';
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import Button from '@app/components/buttons/Button';
import LinkText from '@app/components/buttons/LinkText';
import { Loading } from '@app/components/feedback/Loading';
import { Icon } from '@app/components/icons/Icon';
import { MaxWidthLayout } from '@app/components/layout/MaxWidthLayout';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { LAYOUT_SPACING_MOBILE, LAYOUT_SPACING_TABLET } from '@app/components/theme/layoutConstants';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useLoaded } from '@app/core/view-models/useLoaded';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import type { PlanDetailsViewProps } from '@app/slots/plans';
import { ContentRenderer } from '@app/widgets/details/ContentRenderer';
import { DetailsDataGroup, WorkoutDetailsSubtitle } from '@app/widgets/details/detailsTexts';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { MastersCatalogueToggle } from './MastersCatalogueToggle';
import { PlansAwaited, PlansUnavailable } from './missingPlans';
import { familyName, volumeName } from './planNames';
import { PlanWeekDetails } from './PlanWeekDetails';
import { VolumeIcon } from './VolumeIcon';

/**
 * Callbacks of the hosting screen. This view neither schedules nor navigates by itself, and
 * passing the object at all switches it to the primary layout.
 */
interface PlanActions {
  readonly onSchedule: () => void;
  /** Receives the id of the plan's masters version, or of a masters plan's ordinary one. */
  readonly onSwitchTo: (planId: number) => void;
}

interface Props extends PlanDetailsViewProps {
  /**
   * Handed on to getAdaptedPlan as its second argument, and true when left out.
   */
  readonly initWorkoutsForPlan?: boolean;
  /** Only the screen offers these. Without them the view is laid out for a side panel. */
  readonly actions?: PlanActions;
}

/** A plan in full: as the web service adapts it to the member, or else as the catalogue has it. */
export const PlanDetailsView = observer(function PlanDetailsView(props: Props) {
  const { planId, timeRange, initWorkoutsForPlan = true, actions } = props;
  useSendScreenViewEvent('plan_preview');
  const catalogue = useContainer(TrainingPlansService);
  const urls = useContainer(UrlService);
  // The plan is wrapped in an object to tell two cases apart: no value means that loading goes on,
  // while a value with a null plan means that loading ended without finding one.
  const { value, hasFailed, retry } = useLoaded(planId, async (id) => ({
    plan: await catalogue.getAdaptedPlan(id, initWorkoutsForPlan),
  }));
  // On a new device the calendar shows a scheduled plan before the catalogue has been synchronised.
  const hasArrived = value?.plan === null && catalogue.isCached(planId);
  // Without a dependency list this runs after every render, so the condition alone limits it. It
  // holds only while the loaded plan is null and the catalogue has the id cached, and it turns
  // false once a reload delivers the plan.
  useEffect(() => {
    if (hasArrived) retry();
  });
  // These returns have to stay below the hooks above, since React needs the same hooks to run in
  // the same order on each render. Failure is tested first because a failed load may have no value
  // either, and would otherwise look like loading.
  if (hasFailed) return <PlansUnavailable onRetry={retry} />;
  if (!value) return <Loading />;
  const { plan } = value;
  if (!plan) return <PlansAwaited />;

  const variant = actions ? 'primary' : 'secondary';
  // A tablet alone is not enough: in a side panel the view keeps the narrow layout there too.
  const isWide = isTablet && variant === 'primary';
  const inset = isWide ? styles.wideInset : styles.inset;
  // The id of the same plan in the other catalogue. A masters plan points to its ordinary version,
  // and an ordinary plan to its masters version.
  const twinId = plan.isMasters ? plan.originalEquivalentId : plan.mastersEquivalentId;
  // Undefined without actions, which React draws as nothing. The button is built once and placed
  // in one of two spots: beside the volume in the narrow layout, or at the end of the figures in
  // the wide one.
  const scheduleButton = actions && (
    <Button type="primary" size="small" icon="calendar" text={tStr('Schedule')} onPress={actions.onSchedule} />
  );
  // String keys keep the order in which they are written, and the narrow grid relies on it. It
  // cuts the list after two entries, so Weeks and Hrs/Wk form the first row, TSS/Wk and Rides/Wk
  // the second. Moving an entry here moves it on the screen.
  const figures = Object.entries({
    Weeks: plan.weeks.length,
    'Hrs/Wk': plan.hoursPerWeek,
    'TSS/Wk': plan.tssPerWeek,
    'Rides/Wk': plan.ridesPerWeek,
  }).map(([label, metric]) => (
    <DetailsDataGroup key={label} label={label} metric={metric} variant={variant} style={isWide && styles.wideFigure} />
  ));

  // The masters toggle is offered for an ordinary plan only if it has a twin. A masters plan shows
  // it regardless, and a press without a twin calls nothing.
  return (
    <View testID="planDetails">
      <Column isWide={isWide} style={[inset, styles.top]}>
        <Heading level={isWide ? '2' : actions ? '4' : '5'} text={familyName(plan)} />
        {timeRange && <WorkoutDetailsSubtitle text={`${timeRange.startDate}–${timeRange.endDate}`} />}
        <View style={styles.volume}>
          <VolumeIcon volume={plan.volume} size={14} />
          <BodyText weight="semibold" style={styles.fill}>
            {plan.part > 0 ? `${volumeName(plan)} — Part ${plan.part}` : volumeName(plan)}
          </BodyText>
          {!isWide && scheduleButton}
        </View>
      </Column>
      {isWide ? (
        <Column isWide style={[inset, styles.band]}>
          <View style={styles.row}>
            {figures}
            {scheduleButton}
          </View>
        </Column>
      ) : (
        <View style={styles.grid}>
          <View style={styles.row}>{figures.slice(0, 2)}</View>
          <View style={styles.row}>{figures.slice(2)}</View>
        </View>
      )}
      {actions && (plan.isMasters || twinId) ? (
        <Column isWide={isWide} style={[inset, styles.band, styles.masters]}>
          <MastersCatalogueToggle
            value={plan.isMasters}
            subject={plan.isTriathlonPlan ? 'triathlon' : 'cycling'}
            onValueChange={() => twinId && actions.onSwitchTo(twinId)}
          />
        </Column>
      ) : null}
      <Column isWide={isWide} style={[inset, styles.body]}>
        <ContentRenderer name={tStr('Description')} content={plan.displayDescription} />
        {plan.isTriathlonPlan && (
          <LinkText
            url={urls.swimDrillsRPETableUrl()}
            accessibilityLabel={tStr('Click here for Swim Drills and RPE Table')}
          >
            <View style={styles.link}>
              <BodyText level="small" text={tStr('Swim Drills and RPE Table')} style={styles.underlined} />
              <Icon name="web-link" size={14} />
            </View>
          </LinkText>
        )}
        {plan.weeks.map((week) => (
          <PlanWeekDetails key={week.sortOrder} week={week} variant={variant} />
        ))}
      </Column>
    </View>
  );
});

/** A band across the screen, whose content lines up with that of the other bands. */
function Column({ isWide, style, children }: { isWide: boolean; style: StyleProp<ViewStyle>; children: ReactNode }) {
  // The style goes on the outer View, so that a background spans the full width while only the
  // content is held to the maximum width.
  return <View style={style}>{isWide ? <MaxWidthLayout>{children}</MaxWidthLayout> : children}</View>;
}

/**
 * The masters band lists its own style after the shared band style, so its vertical padding of 12
 * replaces the 8.
 */
const styles = StyleSheet.create({
  inset: { paddingHorizontal: LAYOUT_SPACING_MOBILE },
  wideInset: { paddingHorizontal: LAYOUT_SPACING_TABLET },
  top: { paddingTop: 24, paddingBottom: 20 },
  volume: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 8 },
  fill: { flex: 1 },
  grid: { gap: 1 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 1 },
  band: { paddingVertical: 8, backgroundColor: colors.black },
  wideFigure: { flex: 1, paddingLeft: 0 },
  masters: { marginTop: 1, paddingVertical: 12 },
  body: { paddingTop: 24 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 24 },
  underlined: { textDecorationLine: 'underline' },
});
