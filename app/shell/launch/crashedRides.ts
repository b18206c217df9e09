import { BasicModal } from '@app/components/modal/BasicModal';
import { ModalService } from '@app/components/modal/ModalService';
import type { Container } from '@app/core/container/Container';
import { LoggingToMessageBus } from '@app/core/logging/LoggingToMessageBus';
import { TaggedLogger } from '@app/core/logging/TaggedLogger';
import { SystemInfoProvider } from '@app/core/system/SystemInfoProvider';
import { tStr } from '@app/core/translation/tStr';
import { WorkoutRecordRepository } from '@app/data/repositories/WorkoutRecordRepository';
import { MemberService } from '@app/domain/member/MemberService';
import { LoginService } from '@app/domain/session/LoginService';
import { IMemberSettingServiceType } from '@app/domain/settings/IMemberSettingService';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import type { MemberSettingKeyOf } from '@app/domain/settings/MemberSettings';
import { NavigationService } from '@app/navigation/NavigationService';
import { reaction } from 'mobx';

/** A rider who comes back so many hours after the repair begins another ride. */
const HOURS_TO_RESUME = 2;

/** A ride that cannot be repaired stays as it is and is tried again at the next start. */
export async function repairCrashedRidesForAllMembers(container: Container): Promise<void> {
  const logger = container.get(TaggedLogger, 'repairCrashedRidesForAllMembers');
  logger.logWithoutIndexing('Repairing crashed rides (if any)');
  const unstable = await container.get(WorkoutRecordRepository).unstableRidesForAllMembers();
  const crashed = unstable
    .filter(({ isOutside, isDeleted, workoutId }) => !isOutside && !isDeleted && workoutId)
    .sort((one, other) => one.updated.diff(other.updated));
  logger.logWithoutIndexing(`Found ${crashed.length} crashed rides`);
  for (const record of crashed) {
    logger.logWithoutIndexing(`Repairing crashed ride ${record.id}`);
    try {
      const { CrashedRideRepair } = await import('@app/player/CrashedRideRepair');
      if (await container.get(CrashedRideRepair).repair(record))
        logger.logWithoutIndexing(`Repaired ride ${record.id}`);
    } catch (error) {
      logger.logWithIndexing(`Could not repair crashed ride ${record.id} error`, error);
    }
    // Somebody else may sign in next.
    container.get(LoggingToMessageBus).startNewLogFile(record.memberId);
  }
  logger.logWithoutIndexing('Finished repairing crashed rides');
}

/** Offers a signed-in member to resume the crashed ride that their setting names. The returned function stops that. */
export function offerToResumeCrashedRide(container: Container): () => void {
  const settings = container.get(IMemberSettingServiceType);
  const modals = container.get(ModalService);
  const logger = container.get(TaggedLogger, 'offerToResumeCrashedRide');
  const login = container.get(LoginService);
  const members = container.get(MemberService);
  const systemInfo = container.get(SystemInfoProvider);
  const crashedRideId = () => (login.isLoggedIn ? settings.value(MemberSettingKey.CrashedRideId) : null);
  // The member service renews its time every minute, so the offer ends on a page that stays open, too.
  const isTooLate = () =>
    Number(members.utcToday?.diff(settings.updated(MemberSettingKey.CrashedRideId), 'hours')) >= HOURS_TO_RESUME;
  // This must not depend on the id. When clearing that fails, it comes back, and would be cleared again without end.
  const isOver = () => login.isLoggedIn && (!!systemInfo.workoutInProgress || isTooLate());
  // Clearing the setting can fail on a full disk, and the offer must close even then.
  const forget = (key: MemberSettingKeyOf<string | null> = MemberSettingKey.CrashedRideId) =>
    settings.addOrUpdate(key, null).catch((error: unknown) => logger.log('The crashed ride was not forgotten:', error));

  let offered: object | undefined;
  const withdraw = () => {
    if (modals.isOpen && modals.props === offered) modals.close();
  };
  const answer = async (rideToResume?: string) => {
    await forget();
    // A rider who lets the ride be, or begins another one, has accepted it as it is.
    if (!rideToResume) await forget(MemberSettingKey.UnsavedRideId);
    withdraw();
    if (rideToResume) container.get(NavigationService).navigateTo.workoutPlayer({ id: rideToResume });
  };
  const offer = async (id: string) => {
    const record = await container.get(WorkoutRecordRepository).find(id);
    if (crashedRideId() !== id) return;
    if (!record || record.isDeleted) return forget();
    modals.open({
      component: BasicModal,
      props: {
        title: tStr('Resume Workout?'),
        message: tStr('It looks like there was an issue. Would you like to pick up where you left off?'),
        primaryLabel: tStr('Resume'),
        secondaryLabel: tStr('Close'),
        onPrimary: () => void answer(id),
        onSecondary: () => void answer(),
      },
    });
    offered = modals.props;
  };

  return reaction(
    () => (isOver() ? undefined : crashedRideId()),
    (id) => {
      if (id) offer(id).catch((error: unknown) => logger.log('The ride was not offered:', error));
      else if (crashedRideId()) void answer();
      else withdraw();
    },
    { fireImmediately: true },
  );
}
