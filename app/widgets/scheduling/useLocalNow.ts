import { useContainer } from '@app/core/container/useContainer';
import { type DateTime, getLocalNow } from '@app/core/dates/DateTime';
import { MemberService } from '@app/domain/member/MemberService';

/** The time of this render in the member's time zone. It does not tick. */
export function useLocalNow(): DateTime {
  return getLocalNow(useContainer(MemberService).timezoneId);
}
