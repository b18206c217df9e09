/*
 * Shows the catalogue on full screens: the disciplines of the specialty phase, and the plans of a
 * phase or discipline. Each screen turns its route parameters into a choice and gives it to
 * PhaseScreen, which adds the title, the masters toggle and the description around the list. The
 * texts come from TrainingPlansService and may arrive later than the choice. A chosen discipline
 * travels on as route parameters, a chosen plan as the selection in the service.
 */
import { useSendScreenMainViewEvent } from '@app/components/analytics/screenViewEvents';
import { useContainer } from '@app/core/container/useContainer';
import type { Plan } from '@app/domain/plans/catalogue/Plan';
import { TrainingPlansService } from '@app/domain/plans/catalogue/TrainingPlansService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useRouteParams } from '@app/navigation/useRouteParams';
import { useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { BrowseColumn, Paragraphs } from './browseLayout';
import { MastersCatalogueToggle } from './MastersCatalogueToggle';
import { Phase, type PhaseChoice } from './Phase';
import { Disciplines, PlanFamilies } from './phaseLists';

const TRACKED_DISCIPLINES = ['road', 'triathlete', 'offroad', 'enthusiast'];

/**
 * For example, "road" with isMasters gives "masters_road_plans", and "base" without it gives
 * "base_plans".
 */
const screenName = (topic: string, isMasters?: boolean) => `${isMasters ? 'masters_' : ''}${topic}_plans`;

/** The plans of the base or the build phase, or of one discipline. */
export const PlansOverviewView = observer(function PlansOverviewView() {
  const choice = useRouteParams(ROUTES.PLANS_OVERVIEW);
  const catalogue = useContainer(TrainingPlansService);
  const navigation = useContainer(NavigationService);
  const { categoryType, subCategoryType, isMasters } = choice;
  // Base and build are their own topic. A specialty counts under its discipline, and one that is
  // not in the list has no topic.
  const topic =
    categoryType === 'specialty' ? TRACKED_DISCIPLINES.find((name) => name === subCategoryType) : categoryType;
  useSendScreenMainViewEvent(topic ? screenName(topic, isMasters) : '');

  // The selection must come first, because the details screen takes its plan from the service and
  // renders nothing without one.
  const open = (plan: Plan) => {
    catalogue.setSelectedPlan(plan);
    navigation.navigate(ROUTES.PLAN_DETAILS);
  };
  return (
    <PhaseScreen choice={choice} title={(catalogue.subCategory ?? catalogue.category)?.displayPhaseName}>
      <PlanFamilies variant="primary" onPressPlan={open} />
    </PhaseScreen>
  );
});

/** The disciplines of the specialty phase. */
export const SpecialtyPhaseView = observer(function SpecialtyPhaseView() {
  const { isMasters } = useRouteParams(ROUTES.SPECIALTY_PHASE);
  const { category } = useContainer(TrainingPlansService);
  const navigation = useContainer(NavigationService);
  useSendScreenMainViewEvent(screenName('specialty', isMasters));
  return (
    <PhaseScreen choice={{ categoryType: 'specialty', isMasters }} title={category?.displayPhaseName}>
      <Disciplines variant="primary" onChoose={(choice) => navigation.navigate(ROUTES.PLANS_OVERVIEW, choice)} />
    </PhaseScreen>
  );
});

interface PhaseScreenProps {
  readonly choice: PhaseChoice;
  /**
   * Undefined as long as the category is not known.
   */
  readonly title: string | undefined;
  readonly children: ReactNode;
}

const PhaseScreen = observer(function PhaseScreen({ choice, title, children }: PhaseScreenProps) {
  const catalogue = useContainer(TrainingPlansService);
  const screen = useNavigation();
  // The header keeps its earlier title until the category supplies one, and the effect runs again
  // when that title changes.
  useEffect(() => {
    if (title) screen.setOptions({ title });
  }, [screen, title]);

  // The toggle names the sport when a discipline is chosen, otherwise the phase. Its value comes
  // from the service and not from the choice, because switching does not alter the route
  // parameters.
  const sport = catalogue.isTriathlon ? 'triathlon' : 'cycling';
  return (
    <Phase {...choice}>
      <BrowseColumn>
        {catalogue.shouldShowMastersToggle && (
          <MastersCatalogueToggle
            value={catalogue.isMasters}
            subject={choice.subCategoryType ? sport : 'phase'}
            onValueChange={() => void catalogue.updateMastersPlanCategory()}
          />
        )}
        <Paragraphs html={catalogue.category?.displayDescription ?? ''} />
        {children}
      </BrowseColumn>
    </Phase>
  );
});
