/*
 * Shows the week of the selected catalogue plan in a side panel, where the rider drags workouts to
 * other weekdays. CustomizeDaysViewModel owns the week: the container draws its weekdays and sends
 * each action back to change, which replaces the week and, through observer, renders the panel
 * again. Next hands the arranged days to SchedulePlanView, together with the schedulePlanViewModel
 * that this panel only passes along. The isAdhocPlan flag is the one by which a ride's card shows
 * its duration as plain text.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { ConfigurableScrollView } from '@app/components/forms/ConfigurableScrollView';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { BodyText } from '@app/components/text/BodyText';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { useViewModel } from '@app/core/view-models/useViewModel';
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { SCHEDULE_PLAN_KEY, SchedulePlanView } from '../schedule/SchedulePlanView';
import type { SchedulePlanViewModel } from '../schedule/SchedulePlanViewModel';
import { CustomizeDaysViewModel } from './CustomizeDaysViewModel';
import { DragAndDropContainer } from './DragAndDropContainer';

export const CUSTOMIZE_DAYS_KEY = 'CustomizeDaysView';

export interface CustomizeDaysViewProps {
  readonly schedulePlanViewModel: SchedulePlanViewModel;
  /**
   * When true, the footer has just the Next button.
   */
  readonly hideBackButton?: boolean;
}

/** The first of the two panels that put a catalogue plan on the calendar. */
export const CustomizeDaysView = observer(function CustomizeDaysView(props: CustomizeDaysViewProps) {
  const { schedulePlanViewModel, hideBackButton = false } = props;
  useSendScreenViewEvent('plan_days');
  const panels = useContainer(SidePanelService);
  const { viewModel } = useViewModel(CustomizeDaysViewModel);
  // dayData is read when the button is pressed, not while rendering, so the next panel gets the
  // days as they stand at that moment.
  const next = () =>
    panels.openSlideOut(SchedulePlanView, { schedulePlanViewModel, dayData: viewModel.dayData }, SCHEDULE_PLAN_KEY);
  return (
    <BasicSidePanel
      fullSize
      title={tStr('Schedule Plan')}
      subtitle={tStr('Customize Days')}
      sidePanelKey={CUSTOMIZE_DAYS_KEY}
      loading={viewModel.isLoading}
      footer={{
        type: hideBackButton ? 'success-only' : 'back-and-success',
        button2: { text: tStr('Next'), onPress: next },
      }}
    >
      <ConfigurableScrollView contentContainerStyle={styles.content}>
        <BodyText
          level="small"
          color="grey9"
          text={tStr('Drag-and-drop your plan’s scheduled workouts to your preferred training days.')}
          style={styles.hint}
        />
        <DragAndDropContainer
          isAdhocPlan
          weekdays={viewModel.week.weekdays}
          onChange={(each) => viewModel.change(each)}
        />
      </ConfigurableScrollView>
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({
  content: { paddingVertical: 16, paddingHorizontal: 8, gap: 16 },
  hint: { paddingHorizontal: 16 },
});
