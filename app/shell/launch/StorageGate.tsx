import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import Button from '@app/components/buttons/Button';
import { Logo } from '@app/components/logo/Logo';
import { BodyText } from '@app/components/text/BodyText';
import { Heading } from '@app/components/text/Heading';
import { colors } from '@app/components/theme/colors';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { FailureScreen } from './FailureScreen';
import { LoadingScreen } from './LoadingScreen';
import type { StorageClaim } from './StorageClaim';

export interface StorageGateProps {
  readonly claim: StorageClaim;
  readonly children: () => ReactNode;
}

/** Lets the application begin when this tab has the rider's data for itself. */
export const StorageGate = observer(function StorageGate({ claim, children }: StorageGateProps) {
  switch (claim.state) {
    case 'open':
      return <>{children()}</>;
    case 'opening':
      return <LoadingScreen />;
    case 'failed':
      return <FailureScreen failure={claim.failure} onRetry={() => void claim.claim()} />;
    case 'taken':
    case 'lost':
      return <OpenElsewhere wasHere={claim.state === 'lost'} onTakeOver={() => void claim.takeOver()} />;
  }
});

interface OpenElsewhereProps {
  readonly wasHere: boolean;
  readonly onTakeOver: () => void;
}

function OpenElsewhere({ wasHere, onTakeOver }: OpenElsewhereProps) {
  useSubscribeToLanguageChanges();
  const title = wasHere ? tStr('Velantor was opened in another tab') : tStr('Velantor is already open');
  return (
    <View role="alert" style={styles.screen}>
      <Logo type="icon" size={80} />
      <Heading level="4" text={title} style={styles.text} />
      <BodyText
        level="large"
        text={tStr('It can be used in one tab at a time, so that no second of your rides gets lost.')}
        style={styles.text}
      />
      <Button type="primary" text={tStr('Use Velantor here')} onPress={onTakeOver} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 32, backgroundColor: colors.grey1 },
  text: { textAlign: 'center', maxWidth: 440 },
  button: { alignSelf: 'center' },
});
