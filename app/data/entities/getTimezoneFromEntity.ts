import type { DomainEntity } from '../context/DomainEntity';

/** The zone in which the rider sees the entity's dates: the member's, or the device's while nobody is signed in. */
export function getTimezoneFromEntity(entity: DomainEntity): string {
  const { _memberService, _systemInfoProvider } = entity._dbSet.context;
  return _memberService.current?.tzdbIdentifier || _systemInfoProvider.timezone;
}
