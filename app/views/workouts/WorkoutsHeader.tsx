import { Analytics } from '@app/components/analytics/Analytics';
import Button from '@app/components/buttons/Button';
import { BackOrMenuButton } from '@app/components/headers/BackOrMenuButton';
import { HeaderWrapper } from '@app/components/headers/HeaderWrapper';
import { Icon } from '@app/components/icons/Icon';
import { StyledTextInput } from '@app/components/inputs/StyledTextInput';
import { AnimateOpacity } from '@app/components/motion/AnimateOpacity';
import { HeaderContainer } from '@app/components/side-panel/blocks/HeaderContainer';
import { HeaderIconButton } from '@app/components/side-panel/blocks/HeaderIconButton';
import { colors } from '@app/components/theme/colors';
import { Token } from '@app/core/container/Token';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { NavigationService } from '@app/navigation/NavigationService';
import { WorkoutsNavigationStateService } from '@app/navigation/WorkoutsNavigationStateService';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';

/** What the header of the workout library needs of the library. Observable. */
export interface IWorkoutSearch {
  readonly query: string;
  readonly totalSelectedFilterOptions: number;
  readonly totalAvailableRecords: number;
  setQuery(text: string): void;
  openFilters(): void;
}

export const IWorkoutSearchType = Token.for<IWorkoutSearch>('WorkoutSearch');

/** Searches and filters the workout library. */
export const WorkoutsHeader = observer(function WorkoutsHeader() {
  const search = useContainer(IWorkoutSearchType);
  const analytics = useContainer(Analytics);
  const navigation = useContainer(NavigationService);
  const library = useContainer(WorkoutsNavigationStateService);
  const [isSearching, setIsSearching] = useState(false);
  const placeholder = tStr({ id: 'Search {0} Workouts', values: { 0: search.totalAvailableRecords } });

  const leaveScreen = navigation.canGoBack ? () => navigation.goBack() : null;
  const onBack = library.isTeamSelected ? () => library.setSelectedTeam(null) : leaveScreen;
  const clear = () => {
    void analytics.logClickEvent('close');
    Keyboard.dismiss();
    search.setQuery('');
  };
  const openFilters = () => {
    void analytics.logClickEvent('filters');
    Keyboard.dismiss();
    search.openFilters();
  };
  return (
    <HeaderWrapper>
      <Pressable accessible={false} focusable={false} onPress={Keyboard.dismiss}>
        <HeaderContainer>
          <BackOrMenuButton onBack={onBack} />
          <View style={[styles.field, isSearching && styles.focused]}>
            <StyledTextInput
              role="searchbox"
              accessibilityLabel={search.query || placeholder}
              autoCorrect={false}
              placeholder={placeholder}
              value={search.query}
              onFocus={() => setIsSearching(true)}
              onBlur={() => setIsSearching(false)}
              onChangeText={(text) => search.setQuery(text)}
            />
            {search.query !== '' && (
              <AnimateOpacity>
                <Button
                  type="basic"
                  size="small"
                  icon="close"
                  accessibilityLabel={tStr('Clear Search')}
                  onPress={clear}
                />
              </AnimateOpacity>
            )}
          </View>
          <HeaderIconButton accessibilityLabel={tStr('Filters')} onPress={openFilters}>
            <Icon name="filter" size={16} color={search.totalSelectedFilterOptions > 0 ? 'blue4' : 'grey9'} />
          </HeaderIconButton>
        </HeaderContainer>
      </Pressable>
    </HeaderWrapper>
  );
});

const styles = StyleSheet.create({
  field: {
    flex: 1,
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    borderWidth: 1,
    borderColor: colors.grey3,
    borderRadius: 6,
    backgroundColor: colors.grey3,
  },
  focused: { borderColor: colors.grey9 },
});
