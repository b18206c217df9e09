import { ModalService } from '@app/components/modal/ModalService';
import { useContainer } from '@app/core/container/useContainer';
import { BY_UTC, todayOf } from '@app/core/dates/StoredDay';
import { logFailureOf } from '@app/core/logging/failures';
import { tStr } from '@app/core/translation/tStr';
import { MemberSettingKey } from '@app/domain/settings/MemberSettingKey';
import { useMemberSetting } from '@app/domain/settings/useMemberSetting';
import { KestrelReminder } from '@app/slots/ftpDetection';
import moment from 'moment';
import { useEffect, useEffectEvent } from 'react';

export enum KestrelDelayOption {
  NextWorkout = 1,
  OneWeek = 2,
  TwoWeeks = 3,
}

/** The offer returns after every workout by itself, so the first choice stores no time. */
export const REMIND_ME_OPTIONS = [
  { value: KestrelDelayOption.NextWorkout, days: null, label: () => tStr('After my next workout') },
  { value: KestrelDelayOption.OneWeek, days: 7, label: () => tStr('In 1 Week') },
  { value: KestrelDelayOption.TwoWeeks, days: 14, label: () => tStr('In 2 Weeks') },
] as const;

/** Until when the rider has postponed FTP detection. */
export function useKestrelDelay() {
  const [stored, store] = useMemberSetting(MemberSettingKey.KestrelDelay);
  const kestrelDelay = stored ? moment.utc(stored) : null;
  const save = (value: string | null) => logFailureOf(store(value), 'The delay of FTP detection was not saved');
  return {
    kestrelDelay,
    shouldShowKestrelDelayPrompt: kestrelDelay !== null && !kestrelDelay.isAfter(),
    clearDelay: () => save(null),
    postpone(option: KestrelDelayOption): void {
      const days = REMIND_ME_OPTIONS.find(({ value }) => value === option)?.days;
      save(days ? todayOf(BY_UTC).add(days, 'days').toISOString() : null);
    },
  };
}

/** Opens the reminder once it is due and nothing blocks it. The calling component must be an observer. */
export function useShowRemindMeModal(blockers: readonly boolean[]): void {
  const modals = useContainer(ModalService);
  const { shouldShowKestrelDelayPrompt, clearDelay } = useKestrelDelay();
  const isDue = shouldShowKestrelDelayPrompt && !blockers.includes(true) && !modals.isOpen;
  const remind = useEffectEvent(() => {
    // The delay is cleared before the reminder opens, so that the reminder does not return however it is closed.
    clearDelay();
    const { close } = modals;
    modals.open({
      component: KestrelReminder,
      props: { title: tStr('Kestrel Detection'), close },
      config: { onPressOutside: close },
    });
  });
  useEffect(() => {
    if (isDue) remind();
  }, [isDue]);
}
