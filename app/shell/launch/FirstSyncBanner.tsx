import { OnlineService } from '@app/api/OnlineService';
import { bannerServiceCoreInstance } from '@app/components/banners/BannerStore';
import { OneItemBanner } from '@app/components/banners/OneItemBanner';
import type { Container } from '@app/core/container/Container';
import { useContainer } from '@app/core/container/useContainer';
import { tStr } from '@app/core/translation/tStr';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { ISyncServiceType, SyncState } from '@app/domain/sync/ISyncService';
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';

/** The queue is idle for a second between the prime and the full synchronisation, and the screen must not jump twice. */
const LINGER = 3000;

/** The tables that take long enough for a rider to read their names. */
const TABLE_NAMES: Partial<Record<string, () => string>> = {
  Workout: () => tStr('Workouts'),
  WorkoutRecord: () => tStr('Rides'),
  Activity: () => tStr('Activities'),
  PlannedActivity: () => tStr('Calendar'),
};

const FirstSyncBanner = observer(function FirstSyncBanner() {
  const { currentSyncMetadata, currentSyncPercentage, isFullSyncInProgress } = useContainer(ISyncServiceType);
  const name = currentSyncMetadata?.name ?? '';
  const table = TABLE_NAMES[name]?.();
  // A run that is tried again counts from nothing. To a rider that would look like lost work.
  const furthest = useRef<Record<string, number>>({}).current;
  // The short first run has only the weeks around today, and its figures say little.
  if (isFullSyncInProgress) furthest[name] = Math.max(furthest[name] ?? 0, currentSyncPercentage);
  return (
    <OneItemBanner
      testID="firstSyncBanner"
      // A screen reader would otherwise read out every step.
      aria-live="off"
      title={tStr('Downloading your training')}
      subtitle={table && name in furthest ? `${table} ${furthest[name]}%` : undefined}
    />
  );
});

/** Until a member's first full synchronisation on this device is over, a banner explains why screens are still filling. */
export function showFirstSyncProgress(container: Container): void {
  const login = container.get(LoginService);
  const sync = container.get(ISyncServiceType);
  const settings = container.get(IMemberSettingServiceType);
  const online = container.get(OnlineService);
  const banners = bannerServiceCoreInstance();
  const isWanted = () =>
    login.isLoggedIn &&
    !settings.value(MemberSettingKey.IsInitialFullSyncComplete) &&
    online.connectionOnline &&
    !sync.isRiding;
  const hide = () => banners.hide({ intent: 'sync' });

  let lingering: ReturnType<typeof setTimeout> | undefined;
  reaction(
    () => (isWanted() ? sync.state !== SyncState.Stopped : null),
    (isBusy) => {
      clearTimeout(lingering);
      if (isBusy === null) hide();
      else if (isBusy) banners.show({ intent: 'sync', component: FirstSyncBanner });
      else lingering = setTimeout(hide, LINGER);
    },
    // The setting reads as false for the moment in which a returning member's settings load.
    { delay: 300 },
  );
}
