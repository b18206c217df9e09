/*
 * Draws the band under the calendar header with the training plan on the left and FTP, weight and
 * W/kg on the right. TrainingContext turns the first visible date into the first day of its week,
 * gathers the stored records and lets headerContextAt choose what applied then. PlanLines shows
 * the chosen plan with its phase or volume and opens the plan's screens, while Line gives all
 * these texts one fixed height. Presses lead either to the plan actions or back to the view model,
 * which scrolls to the day of the FTP.
 */
import { BodyText, type BodyTextProps } from '@app/components/text/BodyText';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { dayIdOf, getStartOfWeek, parseDay } from '@app/core/dates/StoredDay';
import { tStr } from '@app/core/translation/tStr';
import { IAnnotationServiceType } from '@app/domain/calendar/AnnotationService';
import { MemberService } from '@app/domain/member/MemberService';
import {
  adHocPlanVolumeFromPlanName,
  type CustomPlan,
  isAdHocPlan,
  removeArchivedFromPhaseName,
  removeVolumeFromAdHocPlanName,
} from '@app/domain/plans/custom/CustomPlan';
import { usePlanActions } from '@app/widgets/plans/useCustomPlan';
import { computed } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import type { CalendarViewModel } from '../CalendarViewModel';
import { type HeaderContext, headerContextAt } from './headerContext';

/**
 * Serves both as the line height of the text and as the unit for the height of the plan's box, so
 * the two must change together.
 */
const LINE_HEIGHT = 20;

const inLanguage = (value: number) => tStr({ id: '{0,number}', values: { 0: value } });

/**
 * The plan, FTP and weight that applied in the week on screen. The height is the same in every week: if it changed while
 * the rider scrolls, the list would move under the finger.
 */
export const TrainingContext = observer(function TrainingContext({
  viewModel,
}: {
  /**
   * useMemo keeps one computed value per view model. It yields a day id, a string, so scrolling
   * from Tuesday to Wednesday gives an equal result and causes no render.
   */
  readonly viewModel: CalendarViewModel;
}) {
  // The component renders when this changes, once a week, and not for every day that scrolls by.
  const firstDayId = useMemo(
    () => computed(() => dayIdOf(getStartOfWeek(viewModel.firstVisibleDate))),
    [viewModel],
  ).get();
  const annotations = useContainer(IAnnotationServiceType).entityList;
  const member = useContainer(MemberService).current;
  // Without a member the units are metric.
  const isMetric = member?.isMetric ?? true;
  const { customPlans, store, todayId } = viewModel.calendar;
  const { customPlanPhases, fitnessThresholds, memberWeights } = store;
  // Looks at whether any FTP is known at all, not at the week on screen, so that the band doesn't
  // come and go during a scroll.
  const hasFtp = !!member?.ftp || fitnessThresholds.size > 0;
  // Any plan at all reserves two lines, 40 in height, even in weeks that no plan touches. With
  // only an FTP it is one line, 20, and with neither the band is left out.
  const lines = customPlans.length > 0 ? 2 : Number(hasFtp);
  if (lines === 0) return null;

  const records = { customPlans, customPlanPhases, annotations, fitnessThresholds, memberWeights, isMetric };
  // Day ids compare as text in order of time, so below a plan counts as ended from the day after
  // its last day; on the last day itself it is still open.
  const { customPlan, phase, ftp, weight, wattsKg } = headerContextAt(parseDay(firstDayId), records);
  return (
    <View testID="trainingContext" style={styles.band}>
      <View style={[styles.plan, { height: lines * LINE_HEIGHT }]}>
        {customPlan && <PlanLines plan={customPlan} phase={phase} hasEnded={dayIdOf(customPlan.end) < todayId} />}
      </View>
      {ftp && (
        <View style={styles.fitness}>
          <Line
            text={`${ftp.value} FTP`}
            color="grey14"
            weight="semibold"
            onPress={() => void viewModel.scrollToDate(parseDay(ftp.dayId))}
          />
          {weight !== null && (
            <Line text={`• ${inLanguage(weight)} ${isMetric ? 'kg' : 'lbs'} • ${inLanguage(wattsKg ?? 0)} W/kg`} />
          )}
        </View>
      )}
    </View>
  );
});

interface PlanLinesProps extends Pick<HeaderContext, 'phase'> {
  readonly plan: CustomPlan;
  readonly hasEnded: boolean;
}

/**
 * At most two lines come out, which is what the box has room for: headerContextAt gives no phase
 * for an ad hoc plan, and the volume is read for ad hoc plans only.
 */
function PlanLines({ plan, phase, hasEnded }: PlanLinesProps) {
  const actions = usePlanActions();
  const { id, plannedActivityGroupId, name } = plan;
  const isAdHoc = isAdHocPlan(plan);
  const volume = isAdHoc && adHocPlanVolumeFromPlanName(name);

  const openOverview = () => {
    // A plan that has ended, or one without a group of planned activities, has no overview to
    // open, so the press does nothing.
    if (hasEnded || !plannedActivityGroupId) return;
    if (isAdHoc) actions.handleAdHocPlanOverview(plannedActivityGroupId, plan.start, name, plan.adHocPlanId);
    else actions.handlePlanOverview(id, plannedActivityGroupId);
  };
  // The phase's start date tells the editor which block of the plan is meant.
  const editBlock = () => !hasEnded && phase && actions.handleEditBlock(plan, phase.date);
  return (
    <>
      <Line
        text={isAdHoc ? removeVolumeFromAdHocPlanName(name) : name}
        color="white"
        weight="bold"
        onPress={openOverview}
      />
      {phase && <Line text={removeArchivedFromPhaseName(phase.name)} onPress={editBlock} />}
      {volume ? <Line text={volume} /> : null}
    </>
  );
}

/**
 * The props are spread after the defaults, so a caller can change colour and weight, but style
 * comes last and stays fixed. Font scaling is off because larger text would outgrow the reserved
 * height. Without onPress the text is returned bare, so screen readers don't announce a button.
 */
function Line({ onPress, ...rest }: Omit<BodyTextProps, 'onPress'> & { readonly onPress?: () => void }) {
  const text = (
    <BodyText level="micro" color="grey10" numberOfLines={1} allowFontScaling={false} {...rest} style={styles.line} />
  );
  if (!onPress) return text;
  return (
    <TouchableOpacity accessibilityRole="button" activeOpacity={0.6} onPress={onPress}>
      {text}
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  band: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    columnGap: 16,
    paddingVertical: 5,
    paddingHorizontal: 16,
    borderTopWidth: 1,
    borderTopColor: colors.grey3,
  },
  plan: { flex: 1, alignItems: 'stretch' },
  fitness: { flexDirection: 'row', columnGap: 4 },
  line: { lineHeight: LINE_HEIGHT, fontVariant: ['tabular-nums'] },
});
