/*
 * Wraps the content of a header in a banner that reaches up behind the status bar, because the top
 * inset is added as padding inside the coloured view. The accessibility service decides whether it
 * can be focused, and the current route whether it has a line below.
 */
import { useContainer } from '@app/core/container/useContainer';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AccessibilityService } from '../accessibility/AccessibilityService';
import { colors } from '../theme/colors';

/** The black band of every header. Layers over the screen keep the keyboard and the screen reader away from it. */
export const HeaderWrapper = observer(function HeaderWrapper({ children }: { readonly children: ReactNode }) {
  const { isViewFocused } = useContainer(AccessibilityService);
  const { currentRoute } = useContainer(NavigationService);
  const { top } = useSafeAreaInsets();
  // False on other routes, which a style array ignores.
  const line = currentRoute === ROUTES.CAREER && styles.line;
  return (
    <View role="banner" inert={!isViewFocused} style={[styles.band, { paddingTop: top }, line]}>
      {children}
    </View>
  );
});

const styles = StyleSheet.create({
  band: { backgroundColor: colors.black },
  line: { borderBottomWidth: 1, borderBottomColor: colors.grey2 },
});
