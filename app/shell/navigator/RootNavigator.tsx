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
import { useCallback, useEffect, useState } from 'react';
import { adaptNavigationContainer } from './adaptNavigationContainer';
import { RootStack } from './RootStack';

const theme: Theme = { ...DarkTheme, colors: { ...DarkTheme.colors, background: colors.grey1, card: colors.black } };

/** Holds every route, and hands the navigator to the navigation service. */
export function RootNavigator() {
  const navigation = useContainer(NavigationService);
  const [container, setContainer] = useState<NavigationContainerRef<ParamListBase> | null>(null);
  const [isReady, setIsReady] = useState(false);

  useEffect(() => {
    if (!container || !isReady) return;
    navigation.setTopLevelNavigator(adaptNavigationContainer(container));
    return () => navigation.setTopLevelNavigator(null);
  }, [navigation, container, isReady]);

  useEffect(() => {
    // This handles the Back presses that no layer or screen has consumed.
    const fallback = backPress.addListener(() => {
      navigation.goBack();
      return true;
    }, 'fallback');
    return () => fallback.remove();
  }, [navigation]);

  const onReady = useCallback(() => setIsReady(true), []);
  return (
    <NavigationContainer ref={setContainer} theme={theme} onReady={onReady} documentTitle={{ enabled: false }}>
      <RootStack />
    </NavigationContainer>
  );
}
