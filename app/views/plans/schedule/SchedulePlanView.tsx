/*
 * Shows the plan that is about to be scheduled, lets the rider move either end of it, and hands
 * the result to the view model. Both date fields write one shared `dates` state, so the two ends
 * are replaced together and stay as many weeks apart as the plan's length requires. Submitting has
 * a fixed order: look for time off, ask about it if there is any, add the plan, close the panels.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { DateField } from '@app/components/date-time/DateField';
import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { TrainingDays } from '@app/domain/plans/custom/BlueprintInput';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PlanCard } from '../browse/PlanCard';
import { endingOn, startingOn } from './planDates';
import type { SchedulePlanViewModel } from './SchedulePlanViewModel';

export const SCHEDULE_PLAN_KEY = 'SchedulePlanView';

export interface SchedulePlanViewProps {
  readonly schedulePlanViewModel: SchedulePlanViewModel;
  /**
   * One list of activities for each weekday, where the index counts the days from the start of the
   * week.
   */
  readonly dayData: TrainingDays;
}

/** The last step of scheduling a plan: the rider picks the week in which it starts or ends. */
export function SchedulePlanView({ schedulePlanViewModel: viewModel, dayData }: SchedulePlanViewProps) {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('plan_dates');
  const modals = useContainer(ModalService);
  const closePanels = useClosePanels();
  // `selectedPlan` throws when nothing is selected, so the catalogue needs a selection before this
  // renders. The initialiser runs once, which keeps the same plan on show through later renders.
  const [plan] = useState(() => viewModel.selectedPlan);
  const [dates, setDates] = useState(() => viewModel.getInitialDates());
  const [isBusy, setIsBusy] = useState(false);
  const weeks = plan.weeks.length;

  /** Gives null when the rider dismisses the question. */
  const askToAdapt = () =>
    new Promise<boolean | null>((resolve) => {
      // Each way out of the question has to settle the promise, because `submit` waits for it with
      // `isBusy` set.
      const answer = (adapt: boolean | null) => () => {
        modals.close();
        resolve(adapt);
      };
      modals.open({
        component: BasicModal,
        config: { onBack: answer(null), onPressOutside: answer(null) },
        props: {
          title: tStr('Adapt Your Plan?'),
          message: tStr(
            "It looks like you've scheduled time off during this training phase. Would you like to adapt your training plan to accommodate this time off?",
          ),
          primaryLabel: tStr('Adapt'),
          onPrimary: answer(true),
          secondaryLabel: tStr("Don't Adapt"),
          onSecondary: answer(false),
        },
      });
    });

  const submit = async () => {
    setIsBusy(true);
    // Without the catch a failed read would reject `submit` and leave `isBusy` set, since nothing
    // after it would run.
    const meetsTimeOff = await viewModel
      .planOverlapsWithHiatus(dates, dayData)
      .catch((failure: unknown) => logFailure('The time off was not read', failure));
    const adapt = meetsTimeOff ? await askToAdapt() : false;
    // Only null stops here and frees the fields again. False means that the rider declined to
    // adapt, and the plan is still added, so the test has to be for null and not for a falsy
    // value.
    if (adapt === null) return setIsBusy(false);
    // `isBusy` stays set from here on, as the panels close next whatever the outcome.
    await viewModel.onAddToCalendar(dayData, dates.date, adapt);
    closePanels();
  };

  return (
    <BasicSidePanel
      scroll
      title={tStr('Schedule Plan')}
      subtitle={tStr('Date')}
      sidePanelKey={SCHEDULE_PLAN_KEY}
      footer={{
        type: 'back-and-success',
        button2: { text: tStr('Add to Calendar'), onPress: () => void submit(), props: { isBusy } },
      }}
    >
      <View style={styles.fields}>
        <PlanCard plan={plan} showFullTitle />
        <DateField
          testID="planStartPicker"
          label={tStr('Starts Week Of')}
          selectedDate={dates.date}
          disabled={isBusy}
          onSelectedDateChange={(day) => setDates(startingOn(day, weeks))}
        />
        <DateField
          testID="planEndPicker"
          label={tStr('Ends Week Of')}
          selectedDate={dates.endDate}
          disabled={isBusy}
          onSelectedDateChange={(day) => setDates(endingOn(day, weeks))}
        />
      </View>
    </BasicSidePanel>
  );
}

const styles = StyleSheet.create({
  fields: { gap: 24 },
});
