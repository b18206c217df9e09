/*
 * Draws the bar above the workout library: a back or menu button, the search field and a button
 * that opens the filter panel. It holds no state of its own. The selected team, the way back and
 * the count of ticked filters come from services in the container, and the search field takes no
 * props, so this component plays no part in passing on what is typed.
 */
import { useClick } from '@app/components/analytics/useClick';
import { BackOrMenuButton } from '@app/components/headers/BackOrMenuButton';
import { HeaderWrapper } from '@app/components/headers/HeaderWrapper';
import { Icon } from '@app/components/icons/Icon';
import { HeaderContainer } from '@app/components/side-panel/blocks/HeaderContainer';
import { HeaderIconButton } from '@app/components/side-panel/blocks/HeaderIconButton';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { openFilters } from './filters/FilterView';
import { LibrarySearchInput } from './LibrarySearchInput';
import { WorkoutsFilterService } from './query/WorkoutsFilterService';

/** Searches and filters the workout library. */
export const WorkoutsHeader = observer(function WorkoutsHeader() {
  // Read while rendering, so that the observer redraws the icon in its other colour when the count
  // leaves or returns to zero.
  const { totalSelectedFilterOptions } = useContainer(WorkoutsFilterService);
  const click = useClick();
  const navigation = useContainer(NavigationService);
  const panels = useContainer(SidePanelService);
  const library = useContainer(WorkoutsNavigationStateService);

  // With nothing to go back to, the button gets null instead of a handler that would do nothing.
  const leaveScreen = navigation.canGoBack ? () => navigation.goBack() : null;
  // Back works in two steps. While a team is selected, a press only clears the team and the rider
  // stays in the library. The next press uses leaveScreen.
  const onBack = library.isTeamSelected ? () => library.setSelectedTeam(null) : leaveScreen;
  return (
    <HeaderWrapper>
      <HeaderContainer>
        <BackOrMenuButton onBack={onBack} />
        {/* The search field stands where other screens have their title, which a screen reader still looks for. */}
        <View role="heading" aria-level={1} aria-label={tStr('Workouts')} style={styles.title} />
        <LibrarySearchInput />
        <HeaderIconButton accessibilityLabel={tStr('Filters')} onPress={click('filters', () => openFilters(panels))}>
          <Icon name="filter" size={16} color={totalSelectedFilterOptions > 0 ? 'blue4' : 'grey9'} />
        </HeaderIconButton>
      </HeaderContainer>
    </HeaderWrapper>
  );
});

/**
 * Absolute positioning takes the empty heading out of the row, so it takes no width from the
 * search field.
 */
const styles = StyleSheet.create({ title: { position: 'absolute' } });
