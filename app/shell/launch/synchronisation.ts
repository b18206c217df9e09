/*
 * Connects sign-in, app activation and bus messages to SyncService, and asks two follow-up
 * questions once its prime sync is complete. The decay check is asked at sign-in and at an
 * activation while logged in, the question about internal activity at sign-in. Both go through
 * afterPrime, which waits, checks that somebody is still authorised and logs a failure. A separate
 * reaction starts a full sync when the login state turns true.
 */
import { whenContentIsShown } from '@app/components/feedback/shownContent';
import type { Container } from '@app/core/container/Container';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { ProgressionDecayCheckEndpoint } from '@app/domain/levels/ProgressionDecayCheckEndpoint';
import { CareerEndpoint } from '@app/domain/member/CareerEndpoint';
import { checkHasInternalActivity } from '@app/domain/rides/internalActivity';
import { WorkoutRecordService } from '@app/domain/rides/WorkoutRecordService';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { SyncService } from '@app/sync/SyncService';
import { reaction, when } from 'mobx';

/** Starts the synchronisation service, and the checks that wait for its first run. */
export function startSynchronisation(container: Container): void {
  const sync = container.get(SyncService);
  const credentials = container.get(ICredentialServiceType);
  const messageBus = container.get(MessageBus);
  sync.init();
  // The effect runs when the id changes, not at the start. From null to 42 nothing is cancelled;
  // from 42 to null, or straight to 7, the running sync is.
  reaction(
    () => (credentials.isAuthorized ? credentials.memberId : null),
    (_, previous) => previous !== null && sync.cancel('not authorized'),
  );
  messageBus.subscribe(MessageTypes.SyncExecuteRidegradesRole, () => void sync.syncRidegradesRole());

  /** Both questions are asked again at the next sign-in, so a failure is only logged. */
  const afterPrime = (name: string, ask: () => Promise<void>) => {
    // Authorisation is read after the wait, since the rider may have signed out meanwhile; then
    // nothing is asked.
    when(() => sync.isPrimeSyncComplete)
      .then(() => (credentials.isAuthorized ? ask() : undefined))
      .catch((failure: unknown) => container.get(TaggedLogger, name).log('not answered:', String(failure)));
  };
  const checkDecay = () =>
    afterPrime('ProgressionDecayCheck', () => container.get(ProgressionDecayCheckEndpoint).check());

  messageBus.subscribe(MessageTypes.AppActivated, () => {
    if (container.get(LoginService).isLoggedIn) checkDecay();
  });
  messageBus.subscribe(MessageTypes.DidLogin, () => {
    checkDecay();
    afterPrime('HasInternalActivity', () => noteInternalActivity(container));
  });
}

/** At a later start, the device shows what it has before it asks for news. A rider who signs in waits for the data. */
export function syncAtEverySignIn(container: Container): void {
  const login = container.get(LoginService);
  const sync = () => container.get(SyncService).syncFull(login.autoLoggingIn ? whenContentIsShown() : undefined);
  // Firing immediately covers a rider who is already logged in when this is called.
  reaction(
    () => login.isLoggedIn,
    (isLoggedIn) => isLoggedIn && void sync(),
    { fireImmediately: true },
  );
}

/**
 * A found activity is stored as a setting, which ends the question early next time. A negative
 * answer is not stored, so the next sign-in asks again.
 */
async function noteInternalActivity(container: Container): Promise<void> {
  const settings = container.get(IMemberSettingServiceType);
  if (settings.value(MemberSettingKey.HasInternalActivity)) return;
  const credentials = container.get(ICredentialServiceType);
  // Taken before the awaits, to be compared with the id at the end.
  const { memberId } = credentials;
  const rides = container.get(WorkoutRecordService);
  await rides.load();
  // The loaded rides are checked first; the endpoint is asked only if they give no positive
  // answer.
  const hasAny =
    checkHasInternalActivity(rides.entityList, memberId ?? -1) ||
    (await container.get(CareerEndpoint).getHasInternalActivity()).any;
  // Somebody else may have signed in before the answer came.
  if (hasAny && memberId === credentials.memberId)
    await settings.addOrUpdate(MemberSettingKey.HasInternalActivity, true);
}
