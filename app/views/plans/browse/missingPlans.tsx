/*
 * Stands in for the plans while the catalogue is not there yet. PlansAwaited shows a spinner as
 * long as a synchronisation may still bring them, and gives way to PlansUnavailable when the
 * device is offline or the synchronisation has stayed stopped. Its retry asks for a full
 * synchronisation, and the spinner returns once the state is no longer stopped.
 */
import { OnlineService } from '@app/api/OnlineService';
import { FailedState } from '@app/components/failures/loadFailures';
import Spinner from '@app/components/feedback/Spinner';
import { CenteredEmptyState } from '@app/components/layout/CenteredEmptyState';
import { useSubscribeToLanguageChanges } from '@app/components/translation/useSubscribeToLanguageChanges';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { ISyncServiceType, SyncState } from '@app/domain/sync/ISyncService';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** In milliseconds. The synchronisation stops for less than this between its first run and the full one. */
const REST = 5000;

/** The catalogue comes almost last in the first synchronisation, so a new rider can be here before it. */
export const PlansAwaited = observer(function PlansAwaited() {
  useSubscribeToLanguageChanges();
  const sync = useContainer(ISyncServiceType);
  const { connectionOnline } = useContainer(OnlineService);
  const isResting = sync.state === SyncState.Stopped;
  const [hasEnded, setHasEnded] = useState(false);
  // A stop counts as the end only if it lasts. If the next run starts after 3000 ms, the cleanup
  // cancels the timer and the spinner stays; after 5000 ms without a run, hasEnded becomes true.
  useEffect(() => {
    // Without this reset the failure would stay on screen after a new run has begun.
    setHasEnded(false);
    if (!isResting) return undefined;
    const timer = setTimeout(() => setHasEnded(true), REST);
    return () => clearTimeout(timer);
  }, [isResting]);
  // Being offline shows the failure at once, without waiting for the timer.
  if (!connectionOnline || hasEnded) return <PlansUnavailable onRetry={() => void sync.syncFull()} />;
  return (
    <CenteredEmptyState
      icon="calendar"
      heading={tStr('Plans are on their way')}
      text={tStr('Training plans appear here as soon as your data has been synced.')}
    >
      <View style={styles.below}>
        <Spinner size={24} />
      </View>
    </CenteredEmptyState>
  );
});

export function PlansUnavailable({ onRetry }: { readonly onRetry: () => void }) {
  useSubscribeToLanguageChanges();
  return (
    <FailedState
      heading={tStr('Plans could not be loaded')}
      text={tStr('Training plans arrive when your data is synced. Check your connection and try again.')}
      onRetry={onRetry}
    />
  );
}

const styles = StyleSheet.create({
  below: { marginTop: 16 },
});
