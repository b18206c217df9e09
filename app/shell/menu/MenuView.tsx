/*
 * Lays out the main menu as a fixed header over a scrolling list. The list takes its main entries
 * from useMenuEntries, already filtered, and puts the general links after them. Main entries
 * navigate by themselves, while Settings and Support close the menu and open a side panel. As an
 * observer, the view follows the MobX state that it reads from its services while rendering.
 */
import { FORUM_URL } from '@app/api/configuration';
import { AccessibilityService } from '@app/components/accessibility/AccessibilityService';
import { Analytics } from '@app/components/analytics/Analytics';
import { Logo } from '@app/components/logo/Logo';
import { HeaderContainer } from '@app/components/side-panel/blocks/HeaderContainer';
import { SidePanelService } from '@app/components/side-panel/SidePanelService';
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { textOf, tStr } from '@app/core/translation/tStr';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { SupportPanel } from '@app/slots/account';
import { SettingsPanel } from '@app/slots/settings';
import { useLogOut } from '@app/widgets/credentials/useLogOut';
import { isIOS } from '@platform/device/startFlags';
import { observer } from 'mobx-react-lite';
import type { ComponentType } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { MenuPrimaryLink } from './MenuPrimaryLink';
import { MenuPrimarySubLink } from './MenuPrimarySubLink';
import { MenuSecondaryLink } from './MenuSecondaryLink';
import { useMenuEntries } from './useMenuEntries';

/**
 * Only two values exist for the medium: whatever is not iOS counts as Android.
 */
const campaign = new URLSearchParams({ utm_medium: isIOS ? 'iOS' : 'Android', utm_campaign: 'Forum' });

/**
 * Inside the template the parameters turn into their encoded text, so on iOS the query ends in
 * "utm_medium=iOS&utm_campaign=Forum". The source is written into the template directly and
 * therefore carries its own %20.
 */
export const forumLink = `${FORUM_URL}/forum/?utm_source=Mobile%20App&${campaign}`;

/** The main menu: the sections at the top, and the application's general links at the bottom. */
export const MenuView = observer(function MenuView() {
  const navigation = useContainer(NavigationService);
  const analytics = useContainer(Analytics);
  const sidePanels = useContainer(SidePanelService);
  // While the menu does not have the focus, the whole view is inert, so nothing in it can be
  // pressed or reached by keyboard. The screen reader flag adds an entry that closes the menu.
  const { isMenuFocused, isScreenReaderEnabled } = useContainer(AccessibilityService);
  // The flag for ride sync matters only beneath the Account entry, and that entry shows its
  // children only while Account is the current section.
  const { entries, isRideSyncShown } = useMenuEntries();
  const logOut = useLogOut();
  // The top inset pads the whole menu, the bottom inset only the last links: with a bottom inset
  // of 34 they get 12 + 34 = 46 of padding.
  const { top, bottom } = useSafeAreaInsets();

  // Logs the click without waiting, closes the menu and then opens the panel. The panel receives
  // empty props, so a component passed here has to work without any.
  const openPanel = (click: string, panel: ComponentType) => {
    void analytics.logClickEvent(click);
    navigation.closeMainMenu();
    sidePanels.openPrimary(panel, {});
  };
  // The sub-link calls this after its onPress has logged the click. It uses navigate, where the
  // main entries use navigateToRootRoute.
  const openRideSync = () => navigation.navigate(ROUTES.RIDE_SYNC);
  return (
    <View
      role="navigation"
      aria-label={tStr('Main menu')}
      inert={!isMenuFocused}
      style={[styles.menu, { paddingTop: top }]}
    >
      <HeaderContainer style={styles.header}>
        <Logo type="wordmark" size={128} />
      </HeaderContainer>
      <ScrollView bounces={false} style={styles.scroller} contentContainerStyle={styles.links}>
        {entries.map(({ text, route }) => (
          <MenuPrimaryLink key={route} text={textOf(text)} route={route}>
            {route === ROUTES.ACCOUNT && isRideSyncShown && (
              <MenuPrimarySubLink
                text={tStr('Activity Sync')}
                isActive={false}
                onPress={() => void analytics.logClickEvent('activity_sync')}
                onNavigate={openRideSync}
              />
            )}
          </MenuPrimaryLink>
        ))}
        <View style={[styles.rest, { paddingBottom: 12 + bottom }]}>
          <MenuSecondaryLink
            icon="settings"
            text={tStr('Settings')}
            onPress={() => openPanel('settings', SettingsPanel)}
          />
          <MenuSecondaryLink icon="support" text={tStr('Support')} onPress={() => openPanel('support', SupportPanel)} />
          <MenuSecondaryLink
            icon="live-chat"
            text={tStr('Forum')}
            accessibilityLabel={tStr('Forum. Select to open the Velantor Forum. This link exits the application.')}
            webLink={forumLink}
            onPress={() => void analytics.logClickEvent('forum')}
          />
          <MenuSecondaryLink icon="arrow-tail-left" text={tStr('Log Out')} onPress={logOut} />
          {isScreenReaderEnabled && (
            <MenuSecondaryLink icon="close" text={tStr('Close Menu')} onPress={() => navigation.toggleMainMenu()} />
          )}
        </View>
      </ScrollView>
    </View>
  );
});

/**
 * The first background layer is painted on top, so the black cover has to stand before the glow.
 * It is fastened to the scrolled content and the glow to the box, which is why they meet only at
 * the end of the list. The auto margin of the last block works because the content grows to at
 * least the height of the scroller.
 */
const styles = StyleSheet.create({
  menu: { flex: 1 },
  header: { paddingHorizontal: 24, justifyContent: 'flex-start' },
  // A glow at the lower edge tells that there is more below. The end of the links brings a black cover for it along.
  scroller: {
    backgroundImage: `linear-gradient(${colors.black}, ${colors.black}), linear-gradient(transparent, ${colors.grey5})`,
    backgroundAttachment: 'local, scroll',
    backgroundPosition: 'bottom',
    backgroundRepeat: 'no-repeat',
    backgroundSize: '100% 20px',
  } as object,
  links: { flexGrow: 1 },
  // At the bottom of a high window, and below the sections in a low one, where all of it scrolls.
  rest: { marginTop: 'auto', paddingTop: 12 },
});
