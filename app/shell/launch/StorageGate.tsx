/*
 * Chooses what the rider sees from the observable state of the storage claim, and draws again
 * whenever that state changes. Only "open" renders the application; the other states show a
 * loading, failure or take-over screen, whose buttons call back into the claim. The claim then
 * changes its state or reloads the page.
 */
import Button from '@app/components/buttons/Button';
import { AlertScreen } from '@app/components/failures/AlertScreen';
import { FailureScreen } from '@app/components/failures/FailureScreen';
import { Logo } from '@app/components/logo/Logo';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { tStr } from '@app/core/translation/tStr';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { LoadingScreen } from './LoadingScreen';
import type { StorageClaim } from './StorageClaim';

export interface StorageGateProps {
  readonly claim: StorageClaim;
  /**
   * A function, so that the application's elements are not even created before the state is
   * "open".
   */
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
      return <FailureScreen failure={claim.failure} onRetry={() => claim.tryAgain()} />;
    case 'taken':
    case 'lost':
      // Taking over from "taken" goes on through "opening" to "open" in this page, while from
      // "lost" it ends in a reload.
      return <OpenElsewhere wasHere={claim.state === 'lost'} onTakeOver={() => void claim.takeOver()} />;
  }
});

interface OpenElsewhereProps {
  readonly wasHere: boolean;
  readonly onTakeOver: () => void;
}

function OpenElsewhere({ wasHere, onTakeOver }: OpenElsewhereProps) {
  useSubscribeToLanguageChanges();
  return (
    <AlertScreen
      symbol={<Logo type="icon" size={80} />}
      title={wasHere ? tStr('Velantor was opened in another tab') : tStr('Velantor is already open')}
      text={tStr('It can be used in one tab at a time, so that no second of your rides gets lost.')}
    >
      <Button type="primary" text={tStr('Use Velantor here')} onPress={onTakeOver} />
    </AlertScreen>
  );
}
