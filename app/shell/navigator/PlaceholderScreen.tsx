/*
 * Shows a notice in place of a screen and can serve many routes, since it takes its name from the
 * route it is rendered for. While focused as the bottom screen of one of the listed sections, it
 * also subscribes a handler that turns Back into a move to the career view.
 */
import { Icon } from '@app/components/icons/Icon';
import { BodyText } from '@app/components/text/BodyText';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { BackHandlerService } from '@app/navigation/BackHandlerService';
import { NavigationService } from '@app/navigation/NavigationService';
import { ROUTES } from '@app/navigation/routes';
import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';

/** Sections from which "back" leads to the career view. */
const SECTIONS: readonly string[] = [ROUTES.WORKOUTS, ROUTES.TRAINING_PLANS, ROUTES.DEVICES, ROUTES.ACCOUNT];

/** Stands for every screen that is still to come. */
export function PlaceholderScreen() {
  useSubscribeToLanguageChanges();
  const { name } = useRoute();
  const navigation = useContainer(NavigationService);
  // The effect runs when the screen gains the focus, and its cleanup when the screen loses it or
  // unmounts. Without useCallback it would run again after every render.
  useFocusEffect(
    useCallback(() => {
      // With a screen beneath, Back is left to the usual handling. Devices at the bottom of the
      // stack gets a handler, but Calendar does not, as it is not in the list.
      if (!SECTIONS.includes(name) || navigation.canGoBack) return;
      const backHandlers = BackHandlerService.getInstance();
      // The route name is the key of the subscription, so the cleanup has to use the same one.
      backHandlers.subscribe(name, () => navigation.navigateToRootRoute(ROUTES.CAREER));
      return () => backHandlers.unsubscribe(name);
    }, [name, navigation]),
  );
  return (
    <View style={styles.screen} testID={`placeholder-${name}`}>
      <Icon name="bicycle" size={48} color="grey6" />
      <BodyText level="large" color="grey9" text={tStr('This screen is on its way.')} style={styles.text} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, gap: 16 },
  text: { textAlign: 'center' },
});
