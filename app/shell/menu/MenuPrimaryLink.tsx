/*
 * Draws one main entry of the menu and, beneath it, the children while the entry's route is the
 * current top-level one. A press first waits for the optional callback, then logs the click, and
 * last either closes the menu or moves to the route. The component is an observer, so it renders
 * again when MobX state that it reads from the navigation service changes.
 */
import { Analytics } from '@app/components/analytics/Analytics';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { boldFace, regularFontFamily } from '@app/components/theme/fonts';
import { useContainer } from '@app/core/container/useContainer';
import { NavigationService } from '@app/navigation/NavigationService';
import type { RouteName } from '@app/navigation/routes';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';

/**
 * The callback takes no press event and may return a promise. The remaining touchable props are
 * spread before style and onPress, so a caller can replace the label but neither of those two.
 */
export interface MenuPrimaryLinkProps extends Omit<TouchableOpacityProps, 'onPress' | 'children'> {
  readonly text: string;
  readonly route: RouteName;
  readonly onPress?: () => unknown;
  /** Shown while the entry's section is. */
  readonly children?: ReactNode;
}

/** Leads to a main section. */
export const MenuPrimaryLink = observer(function MenuPrimaryLink({
  text,
  route,
  onPress,
  children,
  ...rest
}: MenuPrimaryLinkProps) {
  const navigation = useContainer(NavigationService);
  const analytics = useContainer(Analytics);
  const isActive = navigation.currentTopLevelRouteName === route;

  // A promise from onPress holds the move back, and a rejection prevents both the log entry and
  // the move. Logging is not awaited, so it cannot delay the navigation.
  const open = async () => {
    await onPress?.();
    void analytics.logClickEvent(route);
    if (isActive) navigation.closeMainMenu();
    else navigation.navigateToRootRoute(route);
  };
  return (
    <>
      <TouchableOpacity
        accessibilityRole="link"
        accessibilityLabel={text}
        aria-current={isActive ? 'page' : undefined}
        {...rest}
        style={styles.row}
        onPress={() => void open()}
      >
        <View style={[styles.bar, isActive && styles.activeBar]} />
        <Heading
          level="7"
          role="presentation"
          color={isActive ? 'grey15' : 'grey12'}
          text={text}
          style={isActive ? boldFace : styles.inactive}
        />
      </TouchableOpacity>
      {isActive && children}
    </>
  );
});

const styles = StyleSheet.create({
  row: { minHeight: 48, flexDirection: 'row', alignItems: 'center', outlineOffset: -4 },
  bar: { width: 4, alignSelf: 'stretch', marginRight: 20 },
  activeBar: { backgroundColor: colors.red },
  inactive: { fontFamily: regularFontFamily, fontWeight: 'normal' },
});
