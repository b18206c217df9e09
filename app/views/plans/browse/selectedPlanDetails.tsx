import { useClick } from '@app/components/analytics/useClick';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import type { FooterButton } from '@app/components/side-panel/blocks/Footer';
import type { SidePanelVariant } from '@app/components/side-panel/ISidePanelService';
import { type SidePanelOptions, SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet } from 'react-native';
import { CUSTOMIZE_DAYS_KEY, CustomizeDaysView } from '../days/CustomizeDaysView';
import { SchedulePlanViewModel } from '../schedule/SchedulePlanViewModel';
import { PlanDetailsView } from './PlanDetailsView';

export const PLAN_DETAILS_KEY = 'CalendarPlanDetailsView';

/** The button that begins to schedule the selected plan. It waits for the workouts from which the days are built. */
export function useScheduleButton(
  stack: SidePanelVariant,
  hideBackButton = false,
  config?: SidePanelOptions,
): FooterButton {
  const { viewModel: schedulePlanViewModel } = useViewModel(SchedulePlanViewModel);
  const { isLoadingWorkoutsForPlan } = useContainer(TrainingPlansService);
  const panels = useContainer(SidePanelService);
  const click = useClick();
  const onPress = click('schedule', () => {
    const props = { schedulePlanViewModel, hideBackButton };
    panels.open(stack, { component: CustomizeDaysView, props, key: CUSTOMIZE_DAYS_KEY, config });
  });
  return { text: tStr('Schedule'), onPress, props: { icon: 'calendar', isBusy: isLoadingWorkoutsForPlan } };
}

/** The selected plan on a screen of its own. */
export const PlanDetailsScreen = observer(function PlanDetailsScreen() {
  const catalogue = useContainer(TrainingPlansService);
  const panels = useContainer(SidePanelService);
  const { onPress: customizeDays } = useScheduleButton('primary', isTablet, {
    onClose: () => isTablet && panels.closeSlideOver(),
  });
  if (!catalogue.selectedPlan) return null;

  const schedule = () => {
    // The panels cover the screen, so a tablet repeats the plan beside them.
    if (isTablet) panels.openSlideOver(CalendarPlanDetails, { hideHeaderTitle: true }, PLAN_DETAILS_KEY);
    customizeDays();
  };
  const switchTo = async (twinId: number) => {
    const twin = await catalogue.getPlanById(twinId);
    // A second press during the lookup must not switch back to the other version.
    if (!twin || catalogue.selectedPlan?.id === twinId) return;
    catalogue.setSelectedPlan(twin);
    await catalogue.updateMastersPlanCategory();
  };
  return (
    <ScrollView contentContainerStyle={styles.scrolled}>
      <PlanDetailsView
        planId={catalogue.selectedPlan.id}
        actions={{ onSchedule: schedule, onSwitchTo: (twinId) => void switchTo(twinId) }}
      />
    </ScrollView>
  );
});

/** The selected plan in a side panel. The caller has loaded the plan's workouts, or is loading them. */
export const CalendarPlanDetails = observer(function CalendarPlanDetails(props: { hideHeaderTitle?: boolean }) {
  const { selectedPlan } = useContainer(TrainingPlansService);
  const schedule = useScheduleButton('primary');
  if (!selectedPlan) return null;
  return (
    <BasicSidePanel
      scroll
      fullSize
      title={props.hideHeaderTitle ? '' : tStr('Training Plan')}
      sidePanelKey={PLAN_DETAILS_KEY}
      footer={isTablet ? undefined : { type: 'back-and-success', button2: schedule }}
    >
      <PlanDetailsView planId={selectedPlan.id} initWorkoutsForPlan={false} />
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({
  scrolled: { flexGrow: 1 },
});
