import { CareerEndpoint } from '@app/api/endpoints/CareerEndpoint';
import { ProgressionDecayCheckEndpoint } from '@app/api/endpoints/ProgressionDecayCheckEndpoint';
import { OnlineService } from '@app/api/OnlineService';
import { BannerService } from '@app/components/banners/BannerService';
import type { Container } from '@app/core/container/Container';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { MessageBus } from '@app/core/messages/MessageBus';
import { MessageTypes } from '@app/core/messages/MessageTypes';
import { trackedAction } from '@app/core/messages/trackedAction';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { MemberService } from '@app/domain/member/MemberService';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { reaction } from 'mobx';
import { ApplicationStateService } from '../application-state/ApplicationStateService';

/** Ties together services that do not hold each other. Installed once, for the life of the process. */
export function setupGlobalReactions(container: Container): void {
  showConnectivity(container);
  const login = container.get(LoginService);
  const messageBus = container.get(MessageBus);
  messageBus.subscribe(MessageTypes.RequestLogout, () => login.logout());
  reaction(
    () => container.get(ApplicationStateService).isDormant,
    (isDormant) => {
      if (!isDormant) void messageBus.publish(trackedAction('AppWake'));
    },
  );
  messageBus.subscribe(MessageTypes.AppActivated, () => {
    if (login.isLoggedIn) void checkDecay(container);
  });
  messageBus.subscribe(MessageTypes.DidLogin, () => {
    void checkDecay(container);
    void noteInternalActivity(container);
  });
}

/** While a ride is loaded, or nobody is signed in, the banners stay as they are. */
function showConnectivity(container: Container): void {
  const login = container.get(LoginService);
  const systemInfo = container.get(SystemInfoProvider);
  const online = container.get(OnlineService);
  const { connectionError, serverUnavailable, offline } = container.get(BannerService);
  const chooseBanner = () => {
    if (!login.isLoggedIn || systemInfo.workoutInProgress) return null;
    if (!online.connectionOnline) return () => connectionError.show();
    if (!online.serverIsAvailable) return () => serverUnavailable.show();
    return online.isOnline ? () => offline.hide() : () => offline.show();
  };
  reaction(chooseBanner, (change) => change?.(), { fireImmediately: true });
}

/** Both questions are asked again at the next sign-in, so a failure changes nothing. */
async function quietly(container: Container, name: string, ask: () => Promise<void>): Promise<void> {
  await ask().catch((failure: unknown) => container.get(TaggedLogger, name).log('not answered:', String(failure)));
}

function checkDecay(container: Container): Promise<void> {
  return quietly(container, 'ProgressionDecayCheck', () => container.get(ProgressionDecayCheckEndpoint).check());
}

function noteInternalActivity(container: Container): Promise<void> {
  return quietly(container, 'HasInternalActivity', async () => {
    const settings = container.get(IMemberSettingServiceType);
    if (settings.value(MemberSettingKey.HasInternalActivity)) return;
    const memberId = container.get(MemberService).current?.id;
    const { any } = await container.get(CareerEndpoint).getHasInternalActivity();
    // Somebody else may have signed in before the answer came.
    if (any && memberId === container.get(MemberService).current?.id) {
      await settings.addOrUpdate(MemberSettingKey.HasInternalActivity, true);
    }
  });
}
