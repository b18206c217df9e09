/*
 * Mounts the navigation container with the stack of routes and connects it to the navigation
 * service once it is usable. Beside the stack sits a component without output that turns
 * unconsumed presses of Back into steps back.
 */
import { colors } from '@app/components/theme/colors';
import { useContainer } from '@app/core/container/useContainer';
import { NavigationService } from '@app/navigation/NavigationService';
import { backPress } from '@platform/back-press/BackPress';
import {
  DarkTheme,
  NavigationContainer,
  type NavigationContainerRef,
  type ParamListBase,
  type Theme,
} from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { adaptNavigationContainer } from './adaptNavigationContainer';
import { RootStack } from './RootStack';

/**
 * Only the background and the card colour differ from the library's dark theme.
 */
const theme: Theme = { ...DarkTheme, colors: { ...DarkTheme.colors, background: colors.grey1, card: colors.black } };

/**
 * Takes the presses of Back that no layer or screen has consumed. On the bottom screen it takes none, so that they leave
 * the application.
 */
const StackBack = observer(function StackBack() {
  const navigation = useContainer(NavigationService);
  // Read during rendering, so that the observer notices a change and the effect below adds or
  // removes the listener.
  const { canGoBack } = navigation;
  useEffect(() => {
    if (!canGoBack) return;
    const fallback = backPress.addListener(() => {
      navigation.goBack();
      // Returning true marks the press as consumed.
      return true;
    }, 'fallback');
    return () => fallback.remove();
  }, [navigation, canGoBack]);
  return null;
});

/** Holds every route, and hands the navigator to the navigation service. */
export function RootNavigator() {
  const navigation = useContainer(NavigationService);
  // Kept in state and not in a ref object, because the arrival of the container has to cause a
  // render for the effect to see it.
  const [container, setContainer] = useState<NavigationContainerRef<ParamListBase> | null>(null);
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    // The container and its readiness arrive separately, and the service gets the navigator only
    // when both are there. The cleanup takes it back with null, so the service does not keep an
    // unmounted one.
    if (!container || !isReady) return;
    navigation.setTopLevelNavigator(adaptNavigationContainer(container));
    return () => navigation.setTopLevelNavigator(null);
  }, [navigation, container, isReady]);

  const onReady = useCallback(() => setIsReady(true), []);
  return (
    <NavigationContainer ref={setContainer} theme={theme} onReady={onReady} documentTitle={{ enabled: false }}>
      <RootStack />
      <StackBack />
    </NavigationContainer>
  );
}
