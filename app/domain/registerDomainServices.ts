/*
 * Ties tokens that other code asks for to the services of the domain. The aliases and the two
 * functions lead back to services that the container gives out, so one service can answer to
 * several tokens.
 */
import { IsAdministratorType } from '@app/api/environment/EndpointService';
import type { Container } from '@app/core/container/Container';
import { ICredentialServiceType } from '@app/core/session/ICredentialService';
import { ISignedInMemberType } from '@app/core/session/ISignedInMember';
import { IPlannedActivityServiceType } from './calendar/IPlannedActivityService';
import { PlannedActivityService } from './calendar/PlannedActivityService';
import { MemberService } from './member/MemberService';
import { WorkoutRecordService } from './rides/WorkoutRecordService';
import { MemberCacheType } from './session/MemberCache';
import { MobileCredentialService } from './session/MobileCredentialService';
import { IMemberSettingServiceType } from './settings/IMemberSettingService';
import { MemberSettingService } from './settings/MemberSettingService';
import { SurveyedRidesType } from './surveys/rideOutcomes';

/** The caller also binds the repositories, the HTTP client and `IRouteNavigatorType`. */
export function registerDomainServices(container: Container): void {
  container.bind(ISignedInMemberType).toAlias(MemberService);
  // The bound value is the function, not its result, so the role is looked up at each call and not
  // at registration.
  container.bind(IsAdministratorType).toConstant(() => container.get(MemberService).roles.isAdmin);

  container.bind(IMemberSettingServiceType).to(MemberSettingService).asSingleton();
  // Gives out the same object as the settings token, which is why that one must stay a singleton:
  // separate instances would not share their state.
  container.bind(MemberCacheType).toDynamic(() => container.get(IMemberSettingServiceType) as MemberSettingService);

  // The other entity services bind themselves, and load with the code that asks for them.
  container.bind(IPlannedActivityServiceType).toAlias(PlannedActivityService);
  container.bind(SurveyedRidesType).toAlias(WorkoutRecordService);

  container.bind(ICredentialServiceType).toAlias(MobileCredentialService);
}
