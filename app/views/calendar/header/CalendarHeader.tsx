/*
 * Draws the calendar's top bar: the menu button, the month title, a sync button, a button that
 * scrolls to today, and the training context below them. The actions go to the view model, wrapped
 * by click under a short name. While the calendar is not loaded, the parts that take the view
 * model are not mounted at all.
 */
import { useClick } from '@app/components/analytics/useClick';
import Button from '@app/components/buttons/Button';
import { spokenName } from '@app/components/buttons/spokenName';
import Spinner from '@app/components/feedback/Spinner';
import { BackOrMenuButton } from '@app/components/headers/BackOrMenuButton';
import { HeaderWrapper } from '@app/components/headers/HeaderWrapper';
import { HeaderContainer } from '@app/components/side-panel/blocks/HeaderContainer';
import { colors } from '@app/components/theme/colors';
import { MAX_TEXT_SCALING_FACTOR_SMALL } from '@app/components/theme/layoutConstants';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { CalendarViewModel } from '../CalendarViewModel';
import { MonthTitle } from './MonthTitle';
import { TrainingContext } from './TrainingContext';

export interface CalendarHeaderProps {
  readonly viewModel: CalendarViewModel;
  /** Until then there is only the menu button, so that the rider can leave a calendar that fails to load. */
  readonly isLoaded: boolean;
}

export const CalendarHeader = observer(function CalendarHeader({ viewModel, isLoaded }: CalendarHeaderProps) {
  const click = useClick();
  // This one flag switches the icon, the spinner, the disabled state, the busy mark and the style,
  // so they change together in one render.
  const { isSyncing } = viewModel;
  // During a sync the icon is left out and the spinner takes its place as the button's child. The
  // button is disabled for as long, so pressing it again cannot start a second sync.
  return (
    <HeaderWrapper>
      <HeaderContainer>
        <BackOrMenuButton onBack={null} />
        {isLoaded && (
          <>
            <MonthTitle viewModel={viewModel} />
            <View style={styles.buttons}>
              <Button
                size="small"
                isSquare
                icon={isSyncing ? undefined : 'refresh'}
                isDisabled={isSyncing}
                aria-busy={isSyncing}
                accessibilityLabel={tStr('Sync data')}
                onPress={click('refresh', () => viewModel.sync())}
                style={[styles.sync, isSyncing && styles.busy]}
              >
                {isSyncing && <Spinner size={14} />}
              </Button>
              <Button
                size="small"
                text={tStr('Today')}
                accessibilityLabel={spokenName(tStr('Today'), tStr('Go to current date'))}
                maxFontSizeMultiplier={MAX_TEXT_SCALING_FACTOR_SMALL}
                onPress={click('today', () => viewModel.scrollToToday())}
              />
            </View>
          </>
        )}
      </HeaderContainer>
      {isLoaded && <TrainingContext viewModel={viewModel} />}
    </HeaderWrapper>
  );
});

/**
 * The fixed size of the sync button keeps the bar from shifting when the icon gives way to the
 * smaller spinner. The busy style comes later in the button's style list, so it wins over the
 * styles before it there.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', columnGap: 14, paddingRight: 16 },
  sync: { width: 32, height: 32 },
  // Dimmed like other disabled buttons, the spinner could hardly be seen.
  busy: { opacity: 1, borderColor: colors.grey6 },
});
