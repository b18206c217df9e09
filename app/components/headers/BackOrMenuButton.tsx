/*
 * Draws one header button, chosen by `onBack`: a function gives a back arrow that calls it, null
 * gives a menu button that toggles the main menu through the navigation service. The caller
 * decides whether there is anything to go back to.
 */
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { NavigationService } from '@app/navigation/NavigationService';
import { observer } from 'mobx-react-lite';
import { Icon } from '../icons/Icon';
import { HeaderIconButton } from '../side-panel/blocks/HeaderIconButton';

/** The back button, or the menu button where there is no screen to go back to. */
export const BackOrMenuButton = observer(function BackOrMenuButton({
  onBack,
}: {
  /**
   * Has no default, so a caller must pass null outright to get the menu button.
   */
  readonly onBack: (() => void) | null;
}) {
  const navigation = useContainer(NavigationService);
  return onBack ? (
    <HeaderIconButton accessibilityLabel={tStr('Back')} onPress={onBack}>
      <Icon name="arrow-left" size={16} color="grey9" />
    </HeaderIconButton>
  ) : (
    <HeaderIconButton accessibilityLabel={tStr('Open menu')} onPress={() => navigation.toggleMainMenu()}>
      <Icon name="hamburger" size={20} color="grey9" />
    </HeaderIconButton>
  );
});
