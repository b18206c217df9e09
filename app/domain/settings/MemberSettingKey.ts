/*
 * Derives the key objects, the defaults and the synchronisation test from synchronizedSettings and
 * deviceSettings when the module loads. The table that holds a setting decides whether
 * isSynchronized accepts its id. MemberSettingService takes its fallback values from the Defaults
 * built here.
 */
import { deviceSettings, type MemberSettings, synchronizedSettings } from './MemberSettings';

/**
 * Turns { Name: { id: 'x' } } into { Name: 'x' }. The cast brings back the type of each id, which
 * Object.fromEntries loses.
 */
function idsOf<Settings extends Readonly<Record<string, { readonly id: string }>>>(settings: Settings) {
  const ids = Object.entries(settings).map(([name, { id }]) => [name, id]);
  return Object.fromEntries(ids) as { readonly [Name in keyof Settings]: Settings[Name]['id'] };
}

export const SynchronizedMemberSettingKeys = idsOf(synchronizedSettings);
export type SynchronizedMemberSettingKeys = (typeof synchronizedSettings)[keyof typeof synchronizedSettings]['id'];
export const UnsynchronizedMemberSettingKeys = idsOf(deviceSettings);

export const MemberSettingKey = { ...SynchronizedMemberSettingKeys, ...UnsynchronizedMemberSettingKeys };
export type MemberSettingKey = keyof MemberSettings;

/** The default of each setting, by its id. */
export const Defaults = Object.fromEntries(
  Object.values({ ...synchronizedSettings, ...deviceSettings }).map(({ id, initial }) => [id, initial]),
) as MemberSettings;

const synchronizedIds: readonly string[] = Object.values(SynchronizedMemberSettingKeys);

export function getMemberSettingSyncIds(): readonly string[] {
  return synchronizedIds;
}

export function isSynchronized(id: string): id is SynchronizedMemberSettingKeys {
  return synchronizedIds.includes(id);
}
