/*
 * Shows a welcome with a single button. Pressing it completes the onboarding and then asks for the
 * initial route, which leads away from this screen. One state value drives both the button and the
 * error text.
 */
import Button from '@app/components/buttons/Button';
import { Logo } from '@app/components/logo/Logo';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { InitialRouteService } from '@app/domain/session/InitialRouteService';
import { OnboardingService } from '@app/domain/session/OnboardingService';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** Greets a rider who is new on this device, until the tour is there. */
export function OnboardingPlaceholder() {
  useSubscribeToLanguageChanges();
  const onboarding = useContainer(OnboardingService);
  const initialRoute = useContainer(InitialRouteService);
  // The button is disabled only while leaving, so a second press cannot start the steps twice.
  // After a failure it works again.
  const [state, setState] = useState<'waiting' | 'leaving' | 'failed'>('waiting');

  // The onboarding is completed before the route is chosen, and if that fails, no navigation is
  // tried. Another press repeats both steps, even when only the navigation had failed, so
  // completing has to bear being called again.
  const goOn = async () => {
    setState('leaving');
    try {
      await onboarding.completeOnboarding();
      await initialRoute.navigateToInitialRoute();
    } catch {
      // Failures of either step end here. After success the state stays at leaving, which keeps
      // the button disabled until the screen is gone.
      setState('failed');
    }
  };
  return (
    <View style={styles.screen}>
      <Logo type="icon" size={80} />
      <Heading level="3" text={tStr('Welcome to Velantor')} style={styles.text} />
      {state === 'failed' && <BodyText color="red3" text={tStr('Something went wrong, please try again.')} />}
      <Button
        type="primary"
        text={tStr('Continue')}
        isDisabled={state === 'leaving'}
        testID="onboardingContinue"
        onPress={() => void goOn()}
        style={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, gap: 24 },
  text: { textAlign: 'center' },
  button: { alignSelf: 'center' },
});
