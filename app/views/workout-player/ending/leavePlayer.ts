import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { ROUTES } from '@app/navigation/routes';
import { when } from 'mobx';
import type { PlayerServices } from '../model/PlayerServices';

/** Returns to where the rider came from, or else to the calendar. */
export function leavePlayer(services: PlayerServices): void {
  const { navigation, sync } = services;
  // Devices may have been paired from the player, and nothing is synchronised while a ride is loaded.
  const sendPairing = when(() => !sync.isRiding).then(() => sync.syncMemberSetting(MemberSettingKey.HasPairedDevices));
  services.logFailureOf(sendPairing, 'HasPairedDevices was not synchronised:');
  if (navigation.canGoBack) navigation.goBack();
  else navigation.navigateToRootRoute(ROUTES.CALENDAR, { hasInvalidBiometrics: false });
}
