/*
 * Leads the rider through the catalogue in side panels: a phase first, then a discipline if the
 * phase is specialty, then the list of plans, and last the details of one plan. Each panel opens
 * the next through SidePanelService and passes the choice so far as its props. The plan itself is
 * not passed that way: the list selects it in TrainingPlansService, and the details panel reads it
 * from there. The selection therefore has to be set before the details open, and the list clears
 * it when it appears and when it goes.
 */
import { useSendScreenViewEvent } from '@app/components/analytics/screenViewEvents';
import { BannerService } from '@app/components/banners/BannerService';
import { BasicSidePanel } from '@app/components/side-panel/blocks/BasicSidePanel';
import type { FooterDescription } from '@app/components/side-panel/blocks/Footer';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useClosePanels } from '@app/components/side-panel/useClosePanels';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { logFailure } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import type { Plan } from '@app/domain/plans/catalogue/Plan';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { NavigationService } from '@app/navigation/NavigationService';
import { type CategoryType, ROUTES } from '@app/navigation/routes';
import { AddActivity } from '@app/slots/scheduling';
import { isTablet } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { Phase, type PhaseChoice } from './Phase';
import { BlueprintBox, PhaseBox } from './phaseBoxes';
import { Disciplines, PlanFamilies } from './phaseLists';
import { PHASES, phaseText, phaseTitle } from './phaseTexts';
import { CalendarPlanDetails, PLAN_DETAILS_KEY, useScheduleButton } from './selectedPlanDetails';

/** The first of the side panels in which the calendar shows the catalogue. */
export function CalendarTrainingPlans({ date }: { readonly date: DateTime }) {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('select_phase');
  const panels = useContainer(SidePanelService);
  const navigation = useContainer(NavigationService);
  // The blueprint box closes the side panels when it opens the wizard, so going back has to
  // rebuild them. The calendar route comes first, then the panel for adding an activity, then this
  // one, both with the date the rider started from. The activity panel gets a scrollToDate that
  // does nothing.
  const returnHere = () => {
    navigation.navigateToRootRoute(ROUTES.CALENDAR, { withoutFade: true, animationTypeForReplace: 'pop' });
    panels.openPrimary(AddActivity, { date, scrollToDate: () => {} });
    panels.openPrimary(CalendarTrainingPlans, { date });
  };
  return (
    <BasicSidePanel scroll title={tStr('Select Phase')} footer={{ type: 'back-only' }}>
      <View style={styles.boxes}>
        <BlueprintBox variant="secondary" date={date} handleNavigateBackFromBlueprint={returnHere} />
        <PhaseBoxes isMasters={false} />
        <PhaseBox
          name={tStr('Masters Training Phase')}
          text={tStr('Increase your fitness and get faster while prioritizing recovery.')}
          onPress={() => panels.openPrimary(CalendarMastersTrainingPlans)}
        />
      </View>
    </BasicSidePanel>
  );
}

/**
 * Shows the same three phase boxes as the first panel, but with the masters titles, and without
 * the blueprint box. From here on isMasters is true in what each box passes to the next panel.
 */
function CalendarMastersTrainingPlans() {
  useSubscribeToLanguageChanges();
  useSendScreenViewEvent('select_masters_phase');
  return (
    <BasicSidePanel scroll title={tStr('Select Phase')} footer={{ type: 'back-only' }}>
      <View style={styles.boxes}>
        <PhaseBoxes isMasters />
      </View>
    </BasicSidePanel>
  );
}

function PhaseBoxes({ isMasters }: { readonly isMasters: boolean }) {
  const panels = useContainer(SidePanelService);
  // Only the specialty phase is divided into disciplines, so it needs one more panel before the
  // plans. Pressing the masters build box, for example, opens the plans at once with categoryType
  // "build" and isMasters true.
  const open = (categoryType: CategoryType) =>
    categoryType === 'specialty'
      ? panels.openPrimary(CalendarSpecialtyPhase, { isMasters })
      : panels.openPrimary(CalendarPlansOverview, { categoryType, isMasters });
  return PHASES.map((phase) => (
    <PhaseBox
      key={phase}
      phase={phase}
      name={phaseTitle(phase, isMasters)}
      text={phaseText(phase)}
      onPress={() => open(phase)}
    />
  ));
}

function CalendarSpecialtyPhase({ isMasters }: { readonly isMasters: boolean }) {
  useSubscribeToLanguageChanges();
  // The choice that Disciplines reports already has the shape of the next panel's props, so it is
  // passed on unchanged.
  const panels = useContainer(SidePanelService);
  return (
    <BasicSidePanel scroll title={tStr('Select Plan')} footer={{ type: 'back-only' }}>
      <Phase categoryType="specialty" isMasters={isMasters}>
        <Disciplines variant="secondary" onChoose={(choice) => panels.openPrimary(CalendarPlansOverview, choice)} />
      </Phase>
    </BasicSidePanel>
  );
}

/** On a tablet the details of the selected plan stand beside this list, which then holds the "Schedule" button. */
const CalendarPlansOverview = observer(function CalendarPlansOverview(choice: PhaseChoice) {
  useSendScreenViewEvent('select_plan');
  const catalogue = useContainer(TrainingPlansService);
  const banners = useContainer(BannerService);
  // Needed only for the tablet footer below, but called on phones too, because hooks must run in
  // the same order on each render.
  const schedule = useScheduleButton('slideOut');
  const panels = useContainer(SidePanelService);
  const closePanels = useClosePanels();

  // Other screens leave their plan selected, which this list must not offer as the rider's choice.
  useLayoutEffect(() => {
    // A layout effect runs before the screen is painted, so a card left selected elsewhere is not
    // marked even for a moment.
    catalogue.setSelectedPlan(null);
    return () => catalogue.setSelectedPlan(null);
  }, [catalogue]);

  // The plan is selected first because getWorkoutsForPlan takes no argument and the details panel
  // renders nothing without a selected plan. The load is not awaited: the panel opens at once, and
  // its button shows as busy until the workouts are there.
  const open = (plan: Plan) => {
    catalogue.setSelectedPlan(plan);
    // The details panel turns its own loading off, so this call has to supply the workouts. Since
    // nobody awaits the promise, a failure must be handled here: it is logged, the panels close
    // and the calendar shows a banner.
    catalogue.getWorkoutsForPlan().catch((failure: unknown) => {
      logFailure('The workouts of a plan were not loaded', failure);
      closePanels();
      banners.calendar.show(tStr('Plans could not be loaded'), true);
    });
    panels.openSlideOver(CalendarPlanDetails, {}, PLAN_DETAILS_KEY);
  };
  // On a phone the details panel has its own "Schedule" button, so this footer only goes back. On
  // a tablet that panel has no footer, and "Back" here closes the slide-over.
  const footer: FooterDescription =
    isTablet && catalogue.selectedPlan
      ? { type: 'back-and-success', onBack: () => panels.closeSlideOver(), button2: schedule }
      : { type: 'back-only' };

  return (
    <BasicSidePanel scroll title={tStr('Select Plan')} footer={footer}>
      <Phase {...choice}>
        <PlanFamilies variant="secondary" onPressPlan={open} />
      </Phase>
    </BasicSidePanel>
  );
});

const styles = StyleSheet.create({
  boxes: { gap: 16 },
});
