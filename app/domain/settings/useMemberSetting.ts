/*
 * Mirrors one member setting into React state: a MobX reaction carries changes from the service
 * into the component, and the returned setter updates the screen before it hands the value to the
 * service.
 */
import { useContainer } from '@app/core/container/useContainer';
import type { DateTime } from '@app/core/dates/DateTime';
import { reaction } from 'mobx';
import { useEffect, useState } from 'react';
import { IMemberSettingServiceType } from './IMemberSettingService';
import type { MemberSettings } from './MemberSettings';

export type MemberSettingState<Value> = [value: Value, set: (value: Value) => Promise<void>, updated: DateTime | null];

/** A setting as a screen's state. The key, and the time of the last change, are those of the first render. */
export function useMemberSetting<Key extends keyof MemberSettings>(key: Key): MemberSettingState<MemberSettings[Key]> {
  const settings = useContainer(IMemberSettingServiceType);
  const [first] = useState(() => ({ key, updated: settings.updated(key) }));
  const [value, setValue] = useState(() => settings.value(key));
  // Firing at once catches a change made between the first render and this effect.
  useEffect(
    () =>
      reaction(
        () => settings.value(first.key),
        (changed) => setValue(() => changed),
        { fireImmediately: true },
      ),
    [settings, first],
  );
  const set = (changed: MemberSettings[Key]) => {
    // React calls a bare function passed here as an updater, so the value is wrapped.
    setValue(() => changed);
    return settings.addOrUpdate(first.key, changed, { sync: true });
  };
  return [value, set, first.updated];
}
